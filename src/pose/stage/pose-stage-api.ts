import type { QualityProfile, QualityTier } from '../composer/quality/quality-profiles'
import type { FreePose, FreeStance } from '../engine/actions/free-pose'
import type { Both, PersonId, Side } from '../engine/figures/person'
import type { Triple } from '../engine/geometry/triple'
import type { PropId } from '../engine/props/prop-ids'
import type { measureOfficialKiss } from '../engine/measures/measure-official-kiss'
import type { EditGroup } from './handles/handle-table'
import type { ArmWorld } from './reports/arm-world'
import type { ExactOrbit, ExactOrbitOptions } from './reports/exact-orbit'
import type { HeightTagReport } from './reports/height-tag-report'
import type { StagePerformance } from './reports/performance-report'
import type { SelfieReport } from './reports/selfie-report'
import type { StageSnapshot } from './stage-snapshot'

export type StageView = 'orbit' | 'selfie'
/** `fit` keeps the direction, `reset` looks from the front, `action` as the action wants it. */
export type OrbitReset = 'fit' | 'reset' | 'action'
/** What a hand may hold; "none" gives back what the action itself puts there. */
export type PropChoice = PropId | 'none' | null

export interface EditFilter {
  persons?: readonly PersonId[]
  group?: EditGroup
}

/** A refused step says why and leaves the pose as it was. */
export interface FreeStep {
  ok: boolean
  reason: string | null
  pose: FreePose
}

export type HandsOf<Value> = Both<Record<Side, Value>>

/** The stage without posing. Every change asks for a new picture by itself. */
export interface StageApi {
  getState(): StageSnapshot
  setHeights(heightA: number, heightB: number): void
  setColors(colorA: string, colorB: string): void

  setView(view: StageView, options?: { animate?: boolean }): void
  setHeightLabelsVisible(isVisible: boolean): void
  setNameLabelsVisible(isVisible: boolean): void
  setOrbitEnabled(isEnabled: boolean): void
  resetOrbitCamera(mode?: OrbitReset): void
  /** Pins the orbit camera until `resetOrbitCamera`. */
  setOrbitCamera(position: Triple, target: Triple, fov?: number): void
  /** The new state; always false where there is no night. */
  setDezazNight(isNight: boolean, options?: { animate?: boolean }): boolean
  /** Call it when the page's controls changed their height. */
  refreshFilmView(): void

  setPersonHighlight(person: PersonId | null): void
  setHandMarker(owner: PersonId | null, side?: Side | null): void
  clearHighlights(): void
  /** Ask for a picture afterwards. */
  paintHeadMasks(isOn: boolean): void

  /** The picture as a PNG of 1080 × 1920. */
  exportBlob(): Promise<Blob>

  getQuality(): QualityProfile & { forced: boolean }
  setQualityTier(tier: QualityTier, source?: string): QualityProfile
  requestRender(): void
  dispose(): void

  /** For the developer's hook and for tests. */
  getPerf(): StagePerformance
  getArmWorld(): ArmWorld
  captureExactOrbit(options: ExactOrbitOptions): ExactOrbit
  measureOfficialSelfiePort(): SelfieReport
  measureOfficialKiss(): ReturnType<typeof measureOfficialKiss>
  measureHeightTags(): HeightTagReport
}

export interface PosingApi {
  /** False when the action is unknown or doesn't fit; the pose before it stays. */
  setPosePreset(actionId: string, options?: { keepCamera?: boolean }): boolean
  resetEditor(): void
  setEditMode(isOn: boolean): void
  setEditFilter(filter: EditFilter): void
  /** Points on the screen, in the page's pixels. */
  getEditorAnchors(): Record<string, unknown> | null

  isFreeMode(): boolean
  getFreePose(): FreePose
  startFreeMode(stance?: FreeStance): FreeStep
  setFreeStance(person: PersonId, stance: FreeStance): FreeStep
  nudgeFreeLift(person: PersonId, step: number): FreeStep
  resetFreeMode(): FreeStep

  setHandProp(owner: PersonId, side: Side, prop: PropChoice): boolean | 'blocked'
  getOccupiedHands(): HandsOf<string | null>
  getBlockedHandProps(): HandsOf<string | null>
  probeHandPropAvailability(owner: PersonId, side: Side): Record<string, boolean>
  clearUserHandProps(): void

  measureHandPropContact(owner: PersonId, side: Side): Record<string, unknown> | null
  measureUmbrellaClearance(owner: PersonId, side: Side): Record<string, unknown> | null
  measureFreeContact(): { pair: number; floor: Both<number> } | null
  measureBikeKissContact(): Record<string, unknown> | null
}

/** Through this the composer drives the stage. */
export type PoseStageApi = StageApi & PosingApi

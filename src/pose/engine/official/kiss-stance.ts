import { PERSON_PRESETS } from '../figures/person-presets'
import { type Both, type PersonId, partnerOf } from '../figures/person'
import { torsoDimensions } from '../figures/torso'
import type { KissRecord } from '../layout/kiss-record'
import { pairDistance } from '../layout/pair-distance'
import { LAYOUT_YAW_BIAS } from '../layout/place-pair'
import { type ManualBody, neutralBody, neutralPose, type Offsets } from '../layout/pose-rig'
import type { PoseState } from '../layout/pose-state'
import { KISS_CAMERA } from './kiss-camera'
import { type KissInitiatorMode, type KissRoles, resolveKissRoles } from './kiss-roles'
import { DEFAULT_KISS, type KissVariant } from './kiss-variants'

/** Radians by which somebody leans away from the other's chest. */
const BACK_LEAN = 0.2
const FIRST_STEP_LEAN = 0.08
const TOGETHER_LEAN = 0.12
const EQUAL_HEIGHT = 0.005
/** Metres between the chests. */
const SPAN_ALLOWANCE = 0.002
const DEPTH_OFFSET = 0.005

/** How much straighter the shorter one stands who begins. Heights in metres. */
export const shorterInitiatorEase = (hSelf: number, hOther: number): number =>
  hSelf - hOther > EQUAL_HEIGHT ? 0 : Math.max(0, 0.12 - 0.16 * Math.max(0, hOther - hSelf))

export function kissBackLean(
  { taller, initiator }: KissRoles,
  person: PersonId,
  heights: Both<number>,
): number {
  if (person === taller) return 0
  if (taller) {
    if (person !== initiator) return BACK_LEAN
    return Math.max(0.03, BACK_LEAN - shorterInitiatorEase(heights[person], heights[partnerOf(person)]))
  }
  if (!initiator) return TOGETHER_LEAN
  return person === initiator ? FIRST_STEP_LEAN : BACK_LEAN
}

/** From the spine to the front of the chest, as a fraction of the height. */
export const chestHalfDepth = (person: PersonId): number => torsoDimensions(PERSON_PRESETS[person]).depth / 2

/** How much further forward a bend brings the chest, taken off the room between the two. */
export const leanSpanChange = (height: number, bend: number): number => -height * 0.08 * Math.sin(bend)

const kissBodyEdit = (torsoPitch: number, rotationY: number): ManualBody => ({
  ...neutralBody(),
  torsoPitch,
  rotationY,
})

export interface KissStance extends KissRoles {
  readonly bendA: number
  readonly bendB: number
  /** Metres between the two. */
  readonly span: number
  readonly offsets: Offsets
  readonly manualBody: Both<ManualBody>
}

/** Face to face, chest to chest: where the search for the kiss begins. Heights in metres. */
export function solveKissStance(hA: number, hB: number, initiator: KissInitiatorMode = 'taller'): KissStance {
  const roles = resolveKissRoles(hA, hB, initiator)
  const heights = { A: hA, B: hB }
  const bendA = -kissBackLean(roles, 'A', heights)
  const bendB = -kissBackLean(roles, 'B', heights)
  const span =
    chestHalfDepth('A') * hA +
    chestHalfDepth('B') * hB +
    leanSpanChange(hA, bendA) +
    leanSpanChange(hB, bendB) +
    SPAN_ALLOWANCE
  const closer = (pairDistance(hA, hB) - span) / 2
  return {
    ...roles,
    bendA,
    bendB,
    span,
    offsets: { A: { x: closer, z: DEPTH_OFFSET }, B: { x: -closer, z: -DEPTH_OFFSET } },
    manualBody: {
      A: kissBodyEdit(bendA, Math.PI / 2 - LAYOUT_YAW_BIAS.A),
      B: kissBodyEdit(bendB, -Math.PI / 2 - LAYOUT_YAW_BIAS.B),
    },
  }
}

/** Stands the two up for a kiss. What they hold stays in their hands. */
export function applyKissStance(
  { rig, heightA, heightB }: Pick<PoseState, 'rig' | 'heightA' | 'heightB'>,
  { id, variant, initiator }: KissVariant = DEFAULT_KISS,
): KissRecord {
  const { offsets, manualBody, ...stance } = solveKissStance(heightA, heightB, initiator)
  const officialKiss: KissRecord = { ...stance, poseId: id, variant, armsLive: false }
  Object.assign(rig, neutralPose(), {
    offsets,
    manualBody,
    officialKiss,
    posePresetId: id,
    actionId: id,
    manualOverlap: true,
    collisionPolicy: { body: 'measure', clearance: 0 },
    minimumPairDistanceOverride: 0,
    skipCrossArmClearance: true,
    actionSupports: [
      { person: 'A', kind: 'floor' },
      { person: 'B', kind: 'floor' },
    ],
    actionCamera: KISS_CAMERA,
  } satisfies Partial<PoseState['rig']>)
  return officialKiss
}

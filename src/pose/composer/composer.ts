import type { Both, PersonId, Side } from '../engine/figures/person'
import type { PhotoFlow } from '../photos/flow/photo-flow-types'
import type { PoseStageApi, StageView } from '../stage/pose-stage-api'
import type { ShotMeta } from './mount-types'

export const SHEET_NAMES = ['people', 'camera', 'props', 'edit', 'poses', 'labels'] as const
export type SheetName = (typeof SHEET_NAMES)[number]
export type PanelName = 'camera' | 'action' | 'prop'

export interface Hand {
  readonly owner: PersonId
  readonly side: Side
}

export interface ComposerState {
  heightA: number
  heightB: number
  colorA: string
  colorB: string
  genderA: string
  genderB: string
  view: StageView
  editMode: boolean
  heightLabelsVisible: boolean
  nameLabelsVisible: boolean
}

export interface LastShot {
  readonly blob: Blob
  readonly meta: ShotMeta
  readonly url: string
}

/** One mounted composer. Its files are plain functions that take it first. */
export interface Composer {
  readonly root: HTMLElement
  readonly app: PoseStageApi
  /** Sheets over a dock; otherwise a row of buttons with panels. */
  readonly isDock: boolean
  readonly shotFromScreen: boolean
  readonly names: Both<string>
  readonly state: ComposerState
  photoFlow: PhotoFlow | null
  /** The hand that takes what is picked. */
  selectedHand: Hand
  sheet: SheetName | null
  /** Panels that open meanwhile open no sheet of their own. */
  isSwitchingSheet: boolean
  isCollapsed: boolean
  peoplePerson: PersonId
  freePerson: PersonId
  poseMode: 'preset' | 'free'
  poseChip: string
  /** The selfie view came with an action, and goes with it. */
  autoSelfie: boolean
  lastShot: LastShot | null
  isDisposed: boolean
  readonly cleanUps: (() => void)[]

  find<T extends HTMLElement = HTMLElement>(selector: string): T | null
  findAll<T extends HTMLElement = HTMLElement>(selector: string): T[]
  showToast(text: string): void
  /** Poses are picked in panels that the picking closes: the circle ends here. */
  pickAction(id: string): boolean
}

export const otherHandOf = ({ owner, side }: Hand): Hand => ({
  owner,
  side: side === 'left' ? 'right' : 'left',
})

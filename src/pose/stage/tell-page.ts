import type { PersonId, Side } from '../engine/figures/person'
import type { Stage } from './stage'

interface StageEvents {
  /** A hand can't go there, or an elbow. */
  'arm-blocked': undefined
  'contact-blocked': undefined
  /** In free mode two bodies, or a body and the floor, would meet. */
  'free-blocked': undefined
  'hand-prop-tap': {
    readonly owner: PersonId
    readonly side: Side
    readonly clientX: number
    readonly clientY: number
  }
}

/** An event on the stage's element, for the page around it. */
export function tellPage<Name extends keyof StageEvents>(
  { root }: Stage,
  name: Name,
  ...[detail]: StageEvents[Name] extends undefined ? [] : [StageEvents[Name]]
): void {
  root.dispatchEvent(new CustomEvent(name, { detail }))
}

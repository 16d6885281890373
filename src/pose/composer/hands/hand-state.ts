import type { Composer, Hand } from '../composer'

export interface HandState {
  /** The action's own prop: nothing else fits into this hand. */
  readonly occupied: string | null
  /** What the user put there and the pose refuses. */
  readonly blocked: string | null
  readonly own: string | null
}

export function readHand({ app }: Composer, { owner, side }: Hand): HandState {
  const { occupiedHands, blockedHandProps, userHandProps } = app.getState()
  return {
    occupied: occupiedHands[owner][side],
    blocked: blockedHandProps[owner][side],
    own: userHandProps[owner][side],
  }
}

export const isOccupied = ({ app }: Composer, { owner, side }: Hand): boolean =>
  Boolean(app.getOccupiedHands()[owner][side])

export type Availability = Readonly<Record<string, boolean>> | null

/** Asking what fits may pose the couple once a prop, so one answer is kept. */
const answers = new WeakMap<Composer, { readonly key: string; readonly answer: Availability }>()

export function probePropAvailability(composer: Composer, { owner, side }: Hand): Availability {
  const { actionId, posePresetId, heightA, heightB } = composer.app.getState()
  const key = [actionId, posePresetId, heightA, heightB, owner, side].join('|')
  const known = answers.get(composer)
  if (known?.key === key) return known.answer
  const answer = composer.app.probeHandPropAvailability(owner, side)
  answers.set(composer, { key, answer })
  return answer
}

export const forgetAvailability = (composer: Composer): void => void answers.delete(composer)

import { partnerOf, type PersonId } from '../figures/person'

/** Who takes the first step: the taller one, or the shorter one on tiptoe. */
export type KissInitiatorMode = 'taller' | 'shorter'

export interface KissRoles {
  /** None of the two when they are about equally tall. */
  readonly taller: PersonId | null
  readonly shorter: PersonId | null
  readonly initiator: PersonId | null
  readonly receiver: PersonId | null
  readonly initiatorMode: KissInitiatorMode
}

/** Metres up to which two people count as equally tall. */
const EQUAL_HEIGHT = 0.005
const MAX_LEAN = 1.2

/** Heights in metres. */
export function resolveKissRoles(hA: number, hB: number, mode: KissInitiatorMode = 'taller'): KissRoles {
  const difference = hA - hB
  const taller = difference > EQUAL_HEIGHT ? 'A' : difference < -EQUAL_HEIGHT ? 'B' : null
  const shorter = taller && partnerOf(taller)
  if (mode === 'taller') return { taller, shorter, initiator: taller, receiver: shorter, initiatorMode: mode }
  const initiator = shorter ?? 'A'
  return { taller, shorter, initiator, receiver: partnerOf(initiator), initiatorMode: mode }
}

/** How far the taller one bends forward to bring the face down to the other's, in radians. */
export function kissLean(hTaller: number, hOther: number): number {
  const difference = hTaller - hOther
  if (difference <= EQUAL_HEIGHT) return 0
  return Math.min(Math.asin(Math.min(difference / (0.5 * hTaller), 0.95)), MAX_LEAN)
}

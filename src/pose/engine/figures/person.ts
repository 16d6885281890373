/** A is the user's side of the couple, B the partner's. */
export type PersonId = 'A' | 'B'
/** The person's own side: somebody who faces +z has the left hand at +x. */
export type Side = 'left' | 'right'
export type LimbKey = 'aLeft' | 'aRight' | 'bLeft' | 'bRight'
export type ArmKey = LimbKey
export type LegKey = LimbKey

export type Both<T> = Record<PersonId, T>

export const PERSON_IDS: readonly PersonId[] = ['A', 'B']
export const SIDES: readonly Side[] = ['left', 'right']
export const LIMB_KEYS: readonly LimbKey[] = ['aLeft', 'aRight', 'bLeft', 'bRight']

export const limbKey = (person: PersonId, side: Side): LimbKey =>
  `${person === 'A' ? 'a' : 'b'}${side === 'left' ? 'Left' : 'Right'}`

export const partnerOf = (person: PersonId): PersonId => (person === 'A' ? 'B' : 'A')
export const otherSide = (side: Side): Side => (side === 'left' ? 'right' : 'left')
/** +1 for left, -1 for right: the side's own direction along x. */
export const sideSign = (side: Side): 1 | -1 => (side === 'left' ? 1 : -1)

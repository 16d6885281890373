/*
 * Lists the handles for posing the couple and decides which of them a filter lets through. The
 * list is built by kind, then person, then side, from two helpers: one for parts that come in
 * pairs, one for those that a person has once. The keys are put together from the same three
 * values.
 */
import {
  limbKey,
  PERSON_IDS,
  type LimbKey,
  type PersonId,
  type Side,
  SIDES,
} from '../../engine/figures/person'

export type HandleKind = 'hand' | 'shoulder' | 'foot' | 'hip' | 'knee' | 'chest' | 'head' | 'turn' | 'move'
export type EditGroup = 'all' | 'arms' | 'legs' | 'body' | 'head'

export interface HandleDescriptor {
  readonly key: string
  readonly kind: HandleKind
  readonly owner: PersonId
  readonly side?: Side
  /** The arm or leg that it moves. */
  readonly limb?: LimbKey
}

export interface EditFilterState {
  persons: ReadonlySet<PersonId>
  group: EditGroup
}

/** Which kinds a group lets through; `all` lets through any. */
export const EDIT_GROUPS: Readonly<Record<EditGroup, readonly HandleKind[] | null>> = {
  all: null,
  head: ['head'],
  arms: ['hand', 'shoulder'],
  body: ['chest', 'hip', 'turn', 'move'],
  legs: ['foot', 'knee'],
}

const capital = (word: string): string => word[0].toUpperCase() + word.slice(1)

function limbHandles(kind: HandleKind): HandleDescriptor[] {
  return PERSON_IDS.flatMap((owner) =>
    SIDES.map((side) => {
      const limb = limbKey(owner, side)
      // A hand goes by the bare limb key; other kinds add their name, so foot, A and left become
      // aFootLeft.
      const key = kind === 'hand' ? limb : `${owner.toLowerCase()}${capital(kind)}${capital(side)}`
      return { key, kind, owner, side, limb }
    }),
  )
}

/**
 * These have neither side nor limb, so code that reads a descriptor must allow for both being
 * absent.
 */
const bodyHandles = (kind: HandleKind): HandleDescriptor[] =>
  PERSON_IDS.map((owner) => ({ key: `${owner.toLowerCase()}${capital(kind)}`, kind, owner }))

/** 26 handles: `aLeft` is A's left hand, then `aShoulderLeft`, `aFootLeft`, `aHip` and so on. */
export const HANDLES: readonly HandleDescriptor[] = [
  ...(['hand', 'shoulder', 'foot'] as const).flatMap(limbHandles),
  ...bodyHandles('hip'),
  ...limbHandles('knee'),
  ...(['chest', 'head', 'turn', 'move'] as const).flatMap(bodyHandles),
]

export function passesFilter(
  { kind, owner }: HandleDescriptor,
  { persons, group }: EditFilterState,
): boolean {
  // Both conditions must hold. The null of `all` skips includes and ends in true, while `arms`
  // turns a knee away.
  return persons.has(owner) && (EDIT_GROUPS[group]?.includes(kind) ?? true)
}

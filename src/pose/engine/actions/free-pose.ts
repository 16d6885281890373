import { isOneOf } from './checks'
import { PERSON_IDS, type PersonId } from '../figures/person'

export const FREE_STANCES = ['stand', 'sit', 'kneel', 'lie'] as const
export type FreeStance = (typeof FREE_STANCES)[number]

/** Where a person's hip is over the floor, in metres, and where they look. */
export interface FreePerson {
  stance: FreeStance
  x: number
  z: number
  yaw: number
}

export type FreePose = Record<PersonId, FreePerson>

export const FREE_POSE_DEFAULTS: Readonly<Record<PersonId, Readonly<FreePerson>>> = Object.freeze({
  A: Object.freeze({ stance: 'stand', x: -0.36, z: 0, yaw: 0 }),
  B: Object.freeze({ stance: 'stand', x: 0.36, z: 0, yaw: 0 }),
})

const copyOf = (pose: typeof FREE_POSE_DEFAULTS): FreePose => ({ A: { ...pose.A }, B: { ...pose.B } })

/** One for the engine: it outlives a stage. */
let freePose = copyOf(FREE_POSE_DEFAULTS)

export const getFreePose = (): FreePose => copyOf(freePose)

/** Changes what the patch gives, or nothing at all when a part of it is wrong. */
export function setFreePose(person: PersonId, patch: Partial<FreePerson>): void {
  if (!isOneOf(PERSON_IDS, person)) throw new Error(`unknown free-mode person ${person}`)
  const current = freePose[person]
  const { stance = current.stance, x = current.x, z = current.z, yaw = current.yaw } = patch
  if (!isOneOf(FREE_STANCES, stance)) throw new Error(`unknown free-mode stance ${stance}`)
  for (const [key, value] of Object.entries({ x, z, yaw }))
    if (!Number.isFinite(value)) throw new Error(`free-mode ${key} must be finite`)
  freePose[person] = { stance, x, z, yaw }
}

export function resetFreePose(): void {
  freePose = copyOf(FREE_POSE_DEFAULTS)
}

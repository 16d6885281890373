import type { PersonId } from '../figures/person'
import { kissLean, resolveKissRoles } from '../official/kiss-roles'
import type { ActionParts } from './action-types'
import { FACING, perPerson, standingFrame } from './pose-records'

const WEDDING_SPACING = 0.22239056377380856
const WEDDING_TIPTOE = 0.95
/** What a figure rises by on tiptoe. */
const WEDDING_LIFT = 0.06454200043305586
const WEDDING_HEADS = Object.freeze({
  A: Object.freeze({ yaw: -0.04011081768922, pitch: -0.32965916576229265, roll: 0 }),
  B: Object.freeze({ yaw: -0.04011081768922039, pitch: 0.1917218251714688, roll: 0 }),
})

/** Face to face for a kiss: the taller one bends down, the shorter one stands on tiptoe. */
export function weddingStance(hA: number, hB: number): ActionParts {
  const { taller, shorter } = resolveKissRoles(hA, hB)
  const lean = taller === 'B' ? kissLean(hB, hA) : kissLean(hA, hB)
  const body = (person: PersonId) => ({
    torsoPitch: person === taller ? lean : 0,
    torsoRoll: 0,
    anklePitch: person === shorter ? WEDDING_TIPTOE : 0,
  })
  const lift = (person: PersonId) => ({ y: person === shorter ? WEDDING_LIFT : 0 })
  return {
    placement: perPerson(
      standingFrame('A', hA, -WEDDING_SPACING, 0, FACING.right).placement(lift('A')),
      standingFrame('B', hB, WEDDING_SPACING, 0, FACING.left).placement(lift('B')),
    ),
    body: perPerson(body('A'), body('B')),
    head: WEDDING_HEADS,
    lookAt: perPerson(null, null),
  }
}

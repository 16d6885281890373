/*
 * Checks the action list as a whole and a few poses in detail. Most tests go through compose,
 * which finds an action by id and composes it for two heights. The last one changes the free pose,
 * which is shared module state, and resets it at its end.
 */
import { expect, it } from 'vitest'
import type { PersonId } from '../figures/person'
import { LAYOUT_YAW_BIAS } from '../layout/place-pair'
import { BodyFrame } from './body-frame'
import { CATEGORY_GROUPS } from './category-groups'
import { composeAction } from './compose-action'
import { FREE_POSE_DEFAULTS, getFreePose, resetFreePose, setFreePose } from './free-pose'
import { ACTION_CHIP, chipOfAction, POSE_CHIPS } from './pose-chips'
import { findAction, POSE_ACTIONS } from './pose-actions'

it('shows every action in one group, and nearly all as a card', () => {
  const ids = POSE_ACTIONS.map((action) => action.id)
  expect(ids).toHaveLength(46)
  // Comparing sorted lists instead of sets also catches an action that sits in two groups.
  expect(CATEGORY_GROUPS.flatMap((group) => group.actions).sort()).toEqual([...ids].sort())
  expect(ids.filter((id) => !chipOfAction(id))).toEqual(['scene-color-mat-cover', 'scene-free'])
  expect(Object.keys(ACTION_CHIP).every((id) => findAction(id))).toBe(true)
  // Fails for a chip without actions as well as for one missing from POSE_CHIPS.
  expect(new Set(Object.values(ACTION_CHIP))).toEqual(new Set(POSE_CHIPS))
  expect(findAction('scene-nothing')).toBeNull()
})

const compose = (id: string, hA: number, hB: number) => composeAction(findAction(id)!, hA, hB)

/**
 * Collects the numbers at any depth of arrays and objects, so a NaN deep in a target is found too.
 */
const numbersIn = (value: unknown): number[] =>
  typeof value === 'number' ? [value] : value instanceof Object ? Object.values(value).flatMap(numbersIn) : []

// One pair of moderate heights, then a wide gap both ways round, where square roots and reach
// limits are strained most.
it.each([
  [1.65, 1.85],
  [2, 1.4],
  [1.4, 2],
])('composes every action for %d and %d', (hA, hB) => {
  for (const { id } of POSE_ACTIONS) {
    const action = compose(id, hA, hB)
    expect(numbersIn(action).every(Number.isFinite), id).toBe(true)
    // A second run must give the same result, which fails if composing alters data that it shares
    // between calls.
    expect(compose(id, hA, hB), id).toEqual(action)
  }
})

it('puts the back on the wall and the palm beside the head', () => {
  const { placement, armTargets } = compose('scene-kabedon', 1.65, 1.85)
  expect(placement.A?.z).toBeCloseTo(-0.116)
  expect(armTargets[0]).toMatchObject({
    owner: 'B',
    side: 'right',
    point: [expect.anything(), expect.closeTo(1.741, 3), -0.23],
  })
})

it('lets the heads lie where they lie, however tall', () => {
  for (const id of ['official-lying-side', 'official-lying-hug', 'scene-cuddle-back']) {
    const headsAt = (hA: number, hB: number) => {
      const { A, B } = compose(id, hA, hB).placement
      // The bodies lie towards negative z, so the head is 0.953 of the height before the
      // placement's z. From 1.65 to 2 m, A's z must grow by about 0.334 to keep it there.
      return [A!.z! - 0.953 * hA, B!.z! - 0.953 * hB]
    }
    const [headA, headB] = headsAt(1.65, 1.85)
    expect(headsAt(2, 1.4), id).toEqual([expect.closeTo(headA!), expect.closeTo(headB!)])
  }
})

it('follows the free pose', () => {
  const hip = (id: PersonId) => {
    const { A, B } = compose('scene-free', 1.65, 1.65).placement
    const { x = 0, y = 0, z = 0, yaw = 0, pitch } = (id === 'A' ? A : B) ?? {}
    // Placements are stored with the layout's yaw bias taken off, so it is added back before the
    // hip is located.
    return new BodyFrame(id, 1.65, { yaw: yaw + LAYOUT_YAW_BIAS[id], pitch })
      .at(x, y, z)
      .world(0, 0.52, 0.006)
  }
  setFreePose('A', { stance: 'sit', x: -0.5, yaw: 1 })
  setFreePose('B', { stance: 'lie', z: 0.2 })
  // The sitting hip is 0.075 of the height above the floor: 0.075 * 1.65 = 0.12375.
  expect(hip('A').toArray()).toEqual([expect.closeTo(-0.5), expect.closeTo(0.12375), expect.closeTo(0)])
  expect(hip('B').toArray()).toEqual([expect.closeTo(0.36), expect.closeTo(0.098, 2), expect.closeTo(0.2)])

  expect(() => setFreePose('C' as PersonId, {})).toThrow('unknown free-mode person C')
  expect(() => setFreePose('A', { stance: 'fly' as 'lie' })).toThrow('unknown free-mode stance fly')
  // The valid yaw in this rejected call must not stick either; the check on A below still expects
  // yaw 1.
  expect(() => setFreePose('A', { yaw: 2, x: NaN })).toThrow('free-mode x must be finite')
  // Writing to the returned object must leave the stored pose alone.
  getFreePose().A.yaw = 3
  expect(getFreePose().A).toEqual({ stance: 'sit', x: -0.5, z: 0, yaw: 1 })
  resetFreePose()
  expect(getFreePose()).toEqual(FREE_POSE_DEFAULTS)
})

/*
 * Checks the official kisses on whole solved states: how close the faces come over many pairs of
 * heights, who leans or stands on tiptoe, where the arms go, and whether a return to earlier
 * heights returns the earlier pose. Distances are measured on the solved figures. Solved stances
 * are kept in a map for the whole module, so a test may get one that an earlier test has searched.
 */
import { Vector3 } from 'three'
import { afterEach, expect, it, vi } from 'vitest'
import { createFigureMaterials } from '../figures/figure-materials'
import { DEFAULT_POSE_SETTINGS, FIGURE_PROPORTIONS } from '../figures/proportions'
import type { PoseState } from '../layout/pose-state'
import { headSphereMesh } from '../measures/head-sphere'
import { measureOfficialKiss } from '../measures/measure-official-kiss'
import { OFFICIAL_KISS_VARIANTS } from '../official/kiss-variants'
import { applyOfficialKissPose, setKissHeights } from './solve-kiss'
import { createPoseState } from './solve-pose'

const materials = createFigureMaterials(DEFAULT_POSE_SETTINGS)
const newState = (heightA = 165, heightB = 185) => createPoseState({ heightA, heightB }, materials)
/**
 * Heights left out arrive as undefined, so the 165 and 185 of newState apply. An id that is not in
 * the table falls back to DEFAULT_KISS in the same way, without an error.
 */
const kissing = (id: string, heightA?: number, heightB?: number) => {
  const state = newState(heightA, heightB)
  applyOfficialKissPose(state, OFFICIAL_KISS_VARIANTS[id])
  return state
}

// Puts console.warn back, so a spy set in one test does not count or silence warnings in the next.
afterEach(() => vi.restoreAllMocks())

/** How near A's skin comes to the middle of B's head, where 1 is B's skin. */
function nearestSkin({ personA, personB }: PoseState): number {
  const [a, b] = [headSphereMesh(personA)!, headSphereMesh(personB)!]
  const skin = a.geometry.getAttribute('position')
  const point = new Vector3()
  let nearest = Infinity
  for (let i = 0; i < skin.count; i++) {
    // Goes from A's head through the world into B's, where the centre is the origin and the length
    // is the distance. Both calls write into the one vector, which is filled anew in each round.
    // B's scale drops out on the way, which is why the plain head radius serves as the measure.
    b.worldToLocal(a.localToWorld(point.fromBufferAttribute(skin, i)))
    nearest = Math.min(nearest, point.length())
  }
  return nearest / FIGURE_PROPORTIONS.headRadius
}

it.each(Object.keys(OFFICIAL_KISS_VARIANTS))(
  '%s brings any two together, and nobody into the other',
  (id) => {
    const warn = vi.spyOn(console, 'warn')
    const state = kissing(id)
    // Five heights each, 140, 155, 170, 185 and 200, make 25 pairs. One state goes through them
    // all, so each stance also has to follow from the one before.
    for (let a = 140; a <= 200; a += 15) {
      for (let b = 140; b <= 200; b += 15) {
        setKissHeights(state, a, b)
        const kiss = measureOfficialKiss(state)!
        const pair = `${a} and ${b}`
        expect(state.rig.officialKiss?.stanceStatus?.ok, pair).toBe(true)
        // Three digits allow 0.0005 either way, so the gap lies between 0.001 and 0.002.
        expect(kiss.headGapM, pair).toBeCloseTo(0.0015, 3)
        expect(nearestSkin(state), pair).toBeGreaterThan(1)
        expect(Math.max(kiss.faceAimDegA, kiss.faceAimDegB), pair).toBeLessThan(12)
        expect(kiss.chestGapM, pair).toBeGreaterThan(0.0019)
        expect(kiss.maxArmLengthError, pair).toBeLessThan(1e-9)
        const arms = Object.values(kiss.wrapArms!)
        expect(arms, pair).toHaveLength(4)
        for (const { palmToPartnerSurfaceM: palm, minArmArmGapM } of arms) {
          expect(minArmArmGapM, pair).toBeGreaterThanOrEqual(0.003)
          // Lets the palm lie from 0 to 0.006 off the partner's surface, but not inside it. A hand
          // without such a distance gives null and is passed over.
          if (palm !== null) expect(Math.abs(palm - 0.003), pair).toBeLessThanOrEqual(0.003)
        }
      }
    }
    // prepareKissArms turns an error into a warning and carries on, so this silence shows that it
    // gave up on none of the pairs.
    expect(warn).not.toHaveBeenCalled()
  },
)

it('lets the taller one come down while the shorter one stands on tiptoe', () => {
  const state = kissing('official-kiss')
  const { pairDistance, leanDegB, tiptoeA, tiptoeB, lowerGapM } = measureOfficialKiss(state)!
  expect(pairDistance).toBeCloseTo(0.35, 3)
  expect(lowerGapM).toBeCloseTo(0.122, 3)
  expect(leanDegB).toBeCloseTo(12.49, 2)
  // A is 165 and B 185 here: the shorter one rises and the taller one stays flat on the ground, at
  // exactly 0.
  expect([tiptoeA, tiptoeB]).toEqual([expect.closeTo(0.0645, 4), 0])
  expect(state.rig.officialKiss).toMatchObject({ taller: 'B', initiator: 'B', receiver: 'A' })
})

it('has two of one height stand close, and A begin only where somebody has to', () => {
  const even = kissing('official-kiss', 170, 170)
  expect(measureOfficialKiss(even)?.pairDistance).toBeCloseTo(0.195, 3)
  // Equal heights leave this variant without an initiator, while the short one below names A.
  expect(even.rig.officialKiss).toMatchObject({ initiator: null, headAimBlend: 0.12 })
  expect(kissing('official-kiss-short', 170, 170).rig.officialKiss?.initiator).toBe('A')
})

it('holds the waist with the arms of the taller one, and the neck in an embrace', () => {
  const bands = (id: string, a: number, b: number) =>
    Object.fromEntries(
      Object.entries(kissing(id, a, b).rig.officialKiss!.wrapArms!).map(([key, { band }]) => [key, band]),
    )
  const waist = { aLeft: 'hang', aRight: 'hang', bLeft: 'waist', bRight: 'waist' }
  expect(bands('official-kiss-waist', 165, 185)).toEqual(waist)
  // On a tie B keeps the part of the taller one, so the bands are the same as at 165 and 185.
  expect(bands('official-kiss-waist', 170, 170)).toEqual(waist)
  const reachingUp = { aLeft: 'neck', aRight: 'neck', bLeft: 'hang', bRight: 'hang' }
  expect(bands('official-kiss-short', 165, 185)).toEqual(reachingUp)
  // The heights are swapped here, so A is the taller one and takes the waist.
  expect(bands('official-kiss-embrace', 185, 165)).toEqual({
    aLeft: 'waist',
    aRight: 'waist',
    bLeft: 'neck',
    bRight: 'neck',
  })
})

it('goes on while the heights change, with the same flowers and, back at a height, the same pose', () => {
  const state = kissing('official-kiss-embrace')
  // A clone, because a later solve may write into these same objects and would change the values
  // to compare with.
  const first = structuredClone([state.rig.manualBody, state.rig.offsets, state.rig.headEdits])
  // Set after the kiss was applied, since applying it empties the hands; changing the heights does
  // not.
  state.rig.handProps.A.left = 'bouquet'
  setKissHeights(state, 170, 180)
  expect([state.rig.manualBody, state.rig.offsets, state.rig.headEdits]).not.toEqual(first)
  setKissHeights(state, 165, 185)
  expect([state.rig.manualBody, state.rig.offsets, state.rig.headEdits]).toEqual(first)
  expect(state.rig.actionId).toBe('official-kiss-embrace')
  expect(state.propObjects.aLeft).toBeDefined()
})

it('lets the arms hang when there is no way to place them', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const state = newState()
  // Takes away the sphere that the arms of the kiss are laid around, which makes their solver
  // throw.
  state.personA.userData.head.clear()
  applyOfficialKissPose(state)
  // Hanging arms are solved and drawn like others, so there are still four states.
  expect(Object.keys(state.armStates)).toHaveLength(4)
  expect(warn).toHaveBeenCalledWith(
    expect.any(String),
    expect.objectContaining({ message: 'official kiss: A has no head sphere' }),
  )
})

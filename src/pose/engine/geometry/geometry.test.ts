/*
 * Checks the geometry helpers on small cases that can be worked out by hand: gaps and pushes
 * between boxes, distances between segments, and elbow positions for an arm of two equal bones.
 * The box cases move copies of one unit cube, and the arm cases share one shoulder.
 */
import { Box3, Vector3 } from 'three'
import { describe, expect, it } from 'vitest'
import { boxGap, boxOverlapPush } from './boxes'
import { segmentDistance } from './segment-distance'
import { chooseElbow, elbowRing, twoBoneElbowCandidates } from './two-bone-reach'

const v = (x: number, y: number, z: number) => new Vector3(x, y, z)
const box = (min: Vector3, max: Vector3) => new Box3(min, max)
const cube = box(v(0, 0, 0), v(1, 1, 1))

describe('boxes', () => {
  it('measures the gap between boxes', () => {
    // Gaps of 0.03 in x and 0.04 in z combine to 0.05.
    expect(boxGap(cube, box(v(1.03, 0, 1.04), v(2, 1, 2)))).toBeCloseTo(0.05)
    expect(boxGap(cube, cube.clone().translate(v(0.5, 0, 0)))).toBe(0)
    // A new `Box3` is empty, which has to give null and not 0.
    expect(boxGap(cube, new Box3())).toBeNull()
  })

  // In the tie both overlaps are 0.04, so x wins and the clearance makes it 0.05. In the last case
  // a centre offset of 1e-7 counts as level, so the direction is +1, and the negative clearance
  // counts as 0.
  it.each([
    ['met only in height', v(0.9, 0.9999999, 0.9), 0.01, null],
    ['a tie', v(0.96, 0, 0.96), 0.01, { axis: 'x', direction: 1, distance: 0.05 }],
    ['behind', v(0.1, 0, -0.9), 0.01, { axis: 'z', direction: -1, distance: 0.11 }],
    ['as good as level', v(-1e-7, 0, 0), -0.02, { axis: 'x', direction: 1, distance: 1 }],
  ])('pushes boxes apart: %s', (_, move, clearance, push) => {
    const found = boxOverlapPush(cube, cube.clone().translate(move), clearance)
    if (!push) expect(found).toBeNull()
    else expect(found).toMatchObject({ ...push, distance: expect.closeTo(push.distance, 5) })
  })
})

// Equal end points stand for a point, so the degenerate inputs are covered in either position. The
// parallel pair don't overlap along x: their nearest ends differ by 1 in x and z.
it.each([
  ['crossing', v(-1, 0, 0), v(1, 0, 0), v(0, 0.3, -1), v(0, 0.3, 1), 0.3],
  ['parallel', v(0, 0, 0), v(1, 0, 0), v(2, 0, 1), v(3, 0, 1), Math.SQRT2],
  ['a point beside a segment', v(0, 0, 0), v(1, 0, 0), v(0.5, 0.2, 0), v(0.5, 0.2, 0), 0.2],
  ['a segment beyond a point', v(2, 0, 0), v(2, 0, 0), v(0, 0, 0), v(1, 0, 0), 1],
  ['two points', v(0, 0, 0), v(0, 0, 0), v(0, 2, 0), v(0, 2, 0), 2],
])('finds the distance between segments: %s', (_, p1, q1, p2, q2, distance) => {
  expect(segmentDistance(p1, q1, p2, q2)).toBeCloseTo(distance)
})

describe('reaching with two bones', () => {
  const shoulder = v(0, 1, 0)

  it('ends just short of a straight arm, and no nearer than a fifth of it', () => {
    const far = twoBoneElbowCandidates(shoulder, v(0, 0, -1), v(0, 1, 5), 0.5)
    expect(far.wrist.z).toBeCloseTo(0.498)
    // Half the reach is 0.249 against a bone of 0.25, which leaves a bend of about 0.022.
    expect(far.bend).toBeCloseTo(Math.sqrt(0.5 * 0.001), 3)
    // The target is the shoulder itself, so there is no direction to it; the wrist is still
    // expected at a fifth of 0.5, along +z.
    const near = twoBoneElbowCandidates(shoulder, v(0, 0, -1), shoulder, 0.5)
    expect(near.wrist.toArray()).toEqual([0, 1, 0.1])
  })

  it('prefers an elbow on the side of the hint, and takes the first of equals', () => {
    // At a distance of 0.3 the bend is the root of 0.25² - 0.15², so 0.2, which leaves room for
    // the limit of -0.1 below.
    const reach = { shoulder, elbowHint: v(0, 1, -1), target: v(0.3, 1, 0), maxReach: 0.5 }
    expect(chooseElbow({ ...reach, scoreElbow: () => 0 }).elbow.z).toBeLessThan(-0.1)
    // Scores that differ by 1000 across z = 0.01 must not move the elbow off the hint's side.
    const { elbow } = chooseElbow({ ...reach, scoreElbow: ({ z }) => (z < 0.01 ? 1000 : 0) })
    expect(elbow.z).toBeLessThan(0.01)
  })

  it('spreads a ring of elbows at bone length from both ends', () => {
    const { elbows, wrist } = elbowRing(shoulder, v(0.2, 0.8, 0.1), 0.5)
    expect(elbows).toHaveLength(24)
    for (const elbow of elbows) {
      expect(elbow.distanceTo(shoulder)).toBeCloseTo(0.25)
      // Measured to the returned wrist, not to the target that was passed in.
      expect(elbow.distanceTo(wrist)).toBeCloseTo(0.25)
    }
  })
})

/*
 * Checks the pure outline functions on a unit square, from hull through slab clipping to depth
 * span, comparing hull and band without regard to point order.
 */
import { expect, it } from 'vitest'
import { clipSlab, convexHull, profileSpanAt, type ProfilePoint } from './torso-profile'

const square: ProfilePoint[] = [
  [0, 0],
  [1, 0],
  [1, 1],
  [0, 1],
]

it('outlines a body, cuts it at two heights and says how far it reaches', () => {
  // The inner point and the two on edges must vanish, leaving the four corners.
  const hull = convexHull([...square, [0.5, 0.5], [0.5, 0], [1, 0.5]])
  expect(hull.toSorted()).toEqual(square.toSorted())
  const band = clipSlab(hull, 0.25, 0.5)
  expect(band).toHaveLength(4)
  expect(band).toEqual(
    expect.arrayContaining([
      [0.25, 0],
      [0.25, 1],
      [0.5, 0],
      [0.5, 1],
    ]),
  )
  expect(clipSlab(hull, 2, 3)).toEqual([])
  expect(profileSpanAt(hull, 0.3)).toEqual([0, 1])
  expect(profileSpanAt(hull, 1)).toEqual([0, 1])
  expect(profileSpanAt(hull, 1.1)).toBeNull()
})

/*
 * Runs the hole calculation on a 400 by 800 window, with boxes written as short tuples to keep the
 * table readable. The rows cover the middle, the clipped edges and both sides of the size limits.
 */
import { expect, test } from 'vitest'
import { lensIntroSpotlightRect } from './lens-intro-spotlight-rect'

type Box = [top: number, left: number, width: number, height: number]
const spotlight = ([top, left, width, height]: Box, viewport = { width: 400, height: 800 }) => {
  const hole = lensIntroSpotlightRect({ top, left, width, height }, viewport)
  return hole && [hole.top, hole.left, hole.width, hole.height]
}

// Partly above: rows -30 to 70 leave 0 to 70 visible, and the margin makes the height 78. Mostly
// above: only 40 remain, less than the required 48, so there is no hole.
test.each<[string, Box, Box | null]>([
  ['in the middle', [200, 50, 100, 100], [192, 42, 116, 116]],
  ['in the corner, without a margin there', [0, 0, 100, 100], [0, 0, 108, 108]],
  ['partly above the window', [-30, 50, 100, 100], [0, 42, 116, 78]],
  ['mostly above the window', [-60, 50, 100, 100], null],
  ['wider than the window', [200, -20, 440, 100], [192, 0, 400, 116]],
  ['just large enough', [200, 50, 32, 48], [192, 42, 48, 64]],
  ['a little too narrow', [200, 50, 31.5, 48], null],
  ['a little too low', [200, 50, 32, 47.5], null],
  ['below the window', [900, 50, 100, 100], null],
  ['with fractions', [10.25, 50, 100, 60.5], [2.25, 42, 116, 76.5]],
])('a target %s', (_name, target, hole) => {
  expect(spotlight(target)).toEqual(hole)
})

test('no hole without a target or a window', () => {
  expect(lensIntroSpotlightRect(null, { width: 400, height: 800 })).toBeNull()
  expect(spotlight([0, 0, 100, 100], { width: 0, height: 0 })).toBeNull()
  // NaN fails every comparison, so a window of unknown size must count as none.
  expect(spotlight([0, 0, 100, 100], { width: NaN, height: 800 })).toBeNull()
})

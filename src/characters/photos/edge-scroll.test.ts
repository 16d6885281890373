/*
 * Checks the scroll speed near both edges: 24 px into a 48 px band gives half of 320, and a page
 * of 96 px, just two bands high, stands still.
 */
import { expect, test } from 'vitest'
import { edgeScrollSpeed } from './edge-scroll'

test.each([
  [300, 0],
  [124, -160],
  [20, -320],
  [576, 160],
  [900, 320],
])('at %i px of a page from 100 to 600 it scrolls at %i px a second', (pointerY, speed) => {
  expect(edgeScrollSpeed(pointerY, { top: 100, bottom: 600 })).toBe(speed)
  expect(edgeScrollSpeed(pointerY, { top: 100, bottom: 196 })).toBe(0)
})

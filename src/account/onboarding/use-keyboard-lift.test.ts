/*
 * Checks the lift in a window 800 high: none for a small overlap, rounded up beyond that, and 480
 * at most.
 */
import { expect, test } from 'vitest'
import { keyboardLift } from './use-keyboard-lift'

test.each([
  ['clear of the keyboard', 400, 500, 0],
  ['hardly covered', 475.5, 500, 0],
  ['covered', 476.5, 500, -9],
  ['far below', 1500, 400, -480],
])('a field that is %s', (_name, bottom, visible, lift) => {
  expect(keyboardLift(bottom, visible, 800)).toBe(lift)
})

/*
 * Checks in two tables how duration texts are read and how a panel's height is limited.
 */
import { expect, test } from 'vitest'
import { parseCssDurationMs } from './accessory-timing'
import { composerPanelHeight } from './panel-heights'

test.each([
  ['340ms', 340],
  ['0.34s', 340],
  ['2', 2000],
  ['250', 250],
  ['', 99],
  ['fast', 99],
])('the duration "%s"', (text, ms) => expect(parseCssDurationMs(text, 99)).toBe(ms))

// In the fourth row 844 - 300 - 230 - 60 - 4 leaves 250; in the last 150 is left, which the
// minimum raises to 228.
test.each([
  [150, 0, 228],
  [310.2, 0, 311],
  [340, 0, 320],
  [300, 300, 250],
  [300, 400, 228],
])('a panel of %s px above a keyboard of %s px', (measuredContentPx, keyboardInsetPx, height) => {
  const place = { viewportHeightPx: 844, composerTopPx: 230, composerBaseAboveAccessoryPx: 60 }
  expect(composerPanelHeight({ measuredContentPx, keyboardInsetPx, ...place })).toBe(height)
})

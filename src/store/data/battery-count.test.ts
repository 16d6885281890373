/*
 * Pins how raw server values become counts, shortened texts and levels, mostly at the boundaries
 * where the result changes.
 */
import { expect, test } from 'vitest'
import {
  batteryLevelOf,
  formatBatteryCount,
  formatPositiveBatteryCount,
  parseBatteryCount,
} from './battery-count'

// 109,999 rounds down to 10万 and never up to 11万, so a balance is not overstated.
test.each([
  ['1,234', 1234, '1234'],
  [12.9, 12, '12'],
  [0, 0, '0'],
  ['-5', null, null],
  [' ', null, null],
  [Infinity, null, null],
  [99_999, 99_999, '99999'],
  [109_999, 109_999, '10万'],
  ['345678901', 345_678_901, '3亿'],
])('%s batteries', (value, count, text) => {
  expect([parseBatteryCount(value), formatBatteryCount(value)]).toEqual([count, text])
})

test('a level for every count', () => {
  expect([0, 99, 100, 1999, 2000].map(batteryLevelOf)).toEqual(['empty', 'low', 'medium', 'high', 'full'])
  expect(formatPositiveBatteryCount(0)).toBeNull()
})

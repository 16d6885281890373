/*
 * Pins down how stored and typed numbers are read: which units are accepted, what counts as no
 * number, and how the slider's range and the typing limit treat edge values.
 */
import { expect, it } from 'vitest'
import {
  formatNumberWithSuffix,
  isOutsideNumberRange,
  parseNumberWithUnit,
  sanitizeCustomNumber,
} from './number-text'

it.each([
  ['175cm', 175],
  ['175 厘米', 175],
  [175, 175],
  ['24岁', 24],
  ['175cM', null],
  ['0', null],
  ['-3', null],
  ['1.5', null],
  [1.5, null],
  ['99999999999999999999', null],
])('reads %s as %s', (stored, number) => {
  expect(parseNumberWithUnit(stored)).toBe(number)
})

it('shows a stored number with the unit of its field', () => {
  expect(formatNumberWithSuffix('175厘米', ' cm ')).toBe('175cm')
  expect(formatNumberWithSuffix(' 很高 ', 'cm')).toBe('很高')
})

it('leaves to typing what the slider cannot reach', () => {
  // 100 lies below the minimum of 140, which only the 'outside' mode reports.
  expect(isOutsideNumberRange(100, 140, 220, 'above-max')).toBe(false)
  expect(isOutsideNumberRange(100, 140, 220, 'outside')).toBe(true)
  expect(sanitizeCustomNumber('0042米', 999)).toEqual({ value: '42', clamped: false })
  // Leading zeros go, but the last digit stays, so zeros alone still leave '0'.
  expect(sanitizeCustomNumber('000', 999)).toEqual({ value: '0', clamped: false })
  expect(sanitizeCustomNumber('1000', 999)).toEqual({ value: '999', clamped: true })
})

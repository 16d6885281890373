/*
 * Checks how readoutLines groups rows into lines and which half of a shared line is given more
 * room.
 */
import { expect, test } from 'vitest'
import { readoutLines } from './readout-lines'

const row = (key: string, value = '', wide = false) => ({ key, label: key, value, wide })

test.each([
  [
    'short rows pair up, a wide one stands alone',
    ['gender', 'age', 'past', 'mbti'],
    ['gender+age', 'past', 'mbti'],
  ],
  ['a third short row begins a new line', ['gender', 'age', 'mbti'], ['gender+age', 'mbti']],
])('%s', (_, keys, lines) => {
  expect(readoutLines(keys.map((key) => row(key))).map(({ key }) => key)).toEqual(lines)
})

// Both rows count as narrow, so they pair although the first is marked wide. 12 exceeds 1.25 × 2,
// 7 is under the minimum of 8, and 11 exceeds 1.25 × 8.
test.each([
  [2, 12, 'end'],
  [8, 7, 'even'],
  [11, 8, 'start'],
])('values of %i and %i characters share a line: %s', (first, second, share) => {
  const rows = [row('年龄', '字'.repeat(first), true), row('mbti', '字'.repeat(second))]
  expect(readoutLines(rows)[0]?.share).toBe(share)
})

import { expect, test } from 'vitest'
import { formingHeadline } from './forming-headline'

test.each([
  [0, '世界听见了愿望', 2000],
  [3500, '宿命已经锁定', 500],
  [4000, '职业：花艺师', 120],
  [4000 + 120 * 300 + 40, '职业：花艺师', 80],
])('after %i ms stands "%s"', (elapsed, text, lasts) => {
  expect(formingHeadline(elapsed)).toEqual({ text, lasts })
})

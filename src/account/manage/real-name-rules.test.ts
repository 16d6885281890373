/*
 * Runs identity numbers through the validation and the age rule. Each expected message belongs to
 * the first rule that the number breaks.
 */
import { expect, it, vi } from 'vitest'
import { isAdultByIdNumber, validateRealNameInput } from './real-name-rules'

const messageOf = (idNumber: string, realName = '林小满') => {
  const check = validateRealNameInput({ realName, idNumber })
  return check.ok ? 'ok' : check.message
}

// Blanks and a small x are put right first. 1900 is the earliest year allowed, but it was no leap
// year, so its 29 February fails.
it.each([
  ['11010519491231002X', 'ok'],
  [' 110105 19491231 002x ', 'ok'],
  ['11010519491231002', '请输入 18 位证件号码'],
  ['110105194912310021', '证件号码校验位不正确'],
  ['110105190002290017', '证件号码中的出生日期无效'],
  ['110105189912310015', '证件号码中的出生日期无效'],
  ['11010519000101001X', 'ok'],
  ['810000199001010019', '证件号码与居民身份证不一致，请检查'],
  ['810101199001010010', 'ok'],
])('an identity number %s: %s', (idNumber, message) => {
  expect(messageOf(idNumber)).toBe(message)
})

it('asks for the name first, and turns minors away', () => {
  expect(messageOf('', '林')).toBe('请输入正确的姓名')
  // On this day somebody born on 2008-03-10 is 11.
  vi.useFakeTimers({ now: new Date('2020-01-01T00:00:00+08:00') })
  expect(messageOf('110105200803100013')).toBe('根据法规，未成年人无法使用Velmora')
  vi.useRealTimers()
})

// The birthday on 10 March begins at 16:00 UTC on the 9th. Whoever was born on 29 February comes
// of age on 1 March, as 2026 has no such day.
it.each([
  // The day begins in Shanghai, wherever the phone is.
  ['110105200803100013', '2026-03-09T15:59:59Z', false],
  ['110105200803100013', '2026-03-09T16:00:00Z', true],
  ['110105200802290010', '2026-02-28T12:00:00+08:00', false],
  ['110105200802290010', '2026-03-01T00:00:00+08:00', true],
])('%s at %s is of age: %s', (idNumber, now, isAdult) => {
  expect(isAdultByIdNumber(idNumber, new Date(now))).toBe(isAdult)
})

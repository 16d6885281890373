/*
 * Exercises the real-name composable with a stubbed `fetch`, fake timers and a mocked session.
 * Before each test the record of user `u1` is set to unverified, and `start` fills in a form that
 * passes validation, so `submit` gets as far as the request. The answer then decides the phase and
 * the general error that are checked.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { setAuthSession } from '@/platform/auth-session'
import { applyMeFromLoginResponse, clearMeUser } from '@/platform/me-record'
import { useRealNameVerification } from './use-real-name-verification'

const me = (realNameVerified: boolean) => ({ user: { id: 'u1', realNameVerified } })
// The record module is the real one, so what this `refreshMe` writes shows up in `user`. It
// reports a verified user, which is what lets the 409 case end in `readonly`.
vi.mock('@/core/root/session-lifecycle', async () => {
  const record = await import('@/platform/me-record')
  const refreshMe = async () => record.applyMeFromLoginResponse(me(true), 'u1')
  return { useMe: () => ({ user: record.meUser }), refreshMe }
})

const scope = effectScope()
const onVerified = vi.fn()
function start() {
  const page = scope.run(() => useRealNameVerification(onVerified))!
  page.form.realName = '欧阳 安娜'
  page.form.idNumber = '11010519491231002x'
  return page
}

beforeEach(() => {
  vi.useFakeTimers()
  setAuthSession({ accessToken: 'token', userId: 'u1' })
  applyMeFromLoginResponse(me(false), 'u1')
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  clearMeUser()
})

it('is seen to check for a moment, then carries on', async () => {
  vi.stubGlobal('fetch', async () => Response.json(me(true)))
  const { phase, form, submit } = start()
  void submit()
  // A good answer is held back until 1500 ms have passed: at 1499 the page still says `verifying`,
  // one millisecond later `success`.
  await vi.advanceTimersByTimeAsync(1499)
  expect(phase.value).toBe('verifying')
  await vi.advanceTimersByTimeAsync(1)
  expect([phase.value, form.idNumber]).toEqual(['success', ''])
  expect(onVerified).toHaveBeenCalledOnce()
})

it.each([
  [422, { error: 'real_name_mismatch', message: '姓名与证件号码不一致' }, 'form', '姓名与证件号码不一致'],
  [500, {}, 'form', '提交失败，请稍后重试'],
  [200, me(false), 'form', '认证结果异常，请稍后重试'],
  [409, { error: 'real_name_already_verified' }, 'readonly', ''],
])('an answer %i %o leads to %s', async (status, answer, phase, message) => {
  vi.stubGlobal('fetch', async () => Response.json(answer, { status }))
  const page = start()
  void page.submit()
  // Failed requests show at once, so advancing by 0 only lets pending promises settle. A 200
  // answer sits out the 1500 ms even when it turns out to be unusable.
  await vi.advanceTimersByTimeAsync(status === 200 ? 1500 : 0)
  expect([page.phase.value, page.errors.general]).toEqual([phase, message])
})

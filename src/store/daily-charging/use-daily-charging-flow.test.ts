/*
 * Runs the charging flow against a stubbed `fetch` and fake timers. A test sets what the claim
 * answers and what a later look at the reward says, then moves the clock past the animation. It
 * then compares the toast, the settled result, the phase and the requests that were made. The
 * cases cover the possible outcomes, the tip on day one and leaving early.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { globalToast } from '@/ui/toast/global-toast'
import { useDailyChargingFlow } from './use-daily-charging-flow'

vi.mock('@/core/session/access', () => ({ getAccessToken: () => 'token', getSessionUserId: () => 'anna' }))

/**
 * Day 2 gets past the tip, which only day 1 brings up, so it serves as the default in `start`.
 */
const day = (dayIndex: number) => ({
  reward: { enabled: true },
  todayAmount: 5,
  cycle: { dayIndex },
  triggerDate: '2026-12-22',
})
let scope: EffectScope
let claim: () => Promise<unknown>
/**
 * The last path segment of each request, in order, which shows whether and how often 'claim' was
 * called.
 */
let asked: string[]
/** What the server says when it is asked again. */
let isGiven: boolean

function start(initialData = day(2)) {
  scope = effectScope()
  const settled: string[] = []
  const flow = scope.run(() => useDailyChargingFlow({ initialData, onSettled: (how) => settled.push(how) }))!
  return { flow, settled }
}

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  asked = []
  isGiven = false
  // 'claim' gets the answer of the running test, and anything else counts as a look at the reward,
  // claimed or not by `isGiven`.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url) => {
    const name = String(url).split('/').pop()!
    asked.push(name)
    return Response.json(name === 'claim' ? await claim() : { ...day(2), claimed: isGiven })
  })
  // Vitest runs the returned function after each test. Stopping the scope also ends a charge that
  // is still waiting.
  return () => {
    scope.stop()
    vi.useRealTimers()
  }
})

// The last two cases differ only in `isGiven`: the claim fails in both, and the silent look
// afterwards decides between 'failed' and 'claimed'.
test.each([
  ['comes at once', { claimed: true }, '奖励已到账', 'claimed', 'done'],
  ['is on its way', { status: 'PENDING' }, '奖励发放中，请稍后查看', 'pending', 'idle'],
  ['was refused', { status: 'FAILED' }, '领取失败，请稍后重试', 'failed', 'idle'],
  ['never arrived', null, '领取失败，请稍后重试', 'failed', 'idle'],
  ['came without its answer', null, '奖励已到账', 'claimed', 'done'],
])('a reward that %s', async (_, answer, toast, how, phase) => {
  isGiven = how === 'claimed'
  claim = async () => {
    if (answer) return { ...day(2), ...answer }
    throw new TypeError('Failed to fetch')
  }
  const { flow, settled } = start()
  const charged = flow.charge()
  // The second press comes while the first is plugging in and must do nothing; the single 'claim'
  // at the end proves it.
  void flow.charge()
  expect([flow.plugPhase, flow.actionLine, flow.chargeDisabled]).toEqual(['plugging', '...', true])
  // Longer than both pauses together, 380 + 200 = 580 ms, so the charge runs to its end.
  await vi.advanceTimersByTimeAsync(1000)
  await charged
  expect([globalToast.message, settled, flow.plugPhase, flow.claiming]).toEqual([toast, [how], phase, false])
  expect(asked.filter((name) => name === 'claim')).toHaveLength(1)
})

test('the first day of a week begins with the tip, once', async () => {
  claim = async () => ({ ...day(1), claimed: true })
  const { flow } = start(day(1))
  await flow.charge()
  // The first press only opens the tip; no request has gone out yet.
  expect([flow.limitedTipOpen, asked]).toEqual([true, []])
  flow.acknowledgeLimitedTip()
  void flow.charge()
  await vi.advanceTimersByTimeAsync(1000)
  expect([flow.limitedTipOpen, flow.actionLine]).toEqual([false, '充电成功，次日0点刷新'])
})

test('whoever leaves before the cable is in claims nothing', async () => {
  const { flow, settled } = start()
  void flow.charge()
  // Falls into the 380 ms of plugging, before the claim is sent, so neither a request nor a result
  // may follow.
  flow.resetSession()
  await vi.advanceTimersByTimeAsync(1000)
  expect([asked, settled, flow.plugPhase]).toEqual([[], [], 'idle'])
})

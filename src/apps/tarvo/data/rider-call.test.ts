/*
 * Drives the rider calls with a fake clock and a replaceable view of the shell. Each test loads
 * the module afresh, since its entries and timers live at module level, and registers a provider
 * whose answers a test overrides through `facts`. Advancing the clock makes calls due, and the
 * ringing id shows the outcome.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { RiderCallContext } from './rider-call'

/**
 * Hoisted, because vi.mock is moved above the imports and its factory needs the spy by then.
 */
const playHaptic = vi.hoisted(() => vi.fn())
vi.mock('@/platform/haptics', () => ({ playHaptic }))

let calls: typeof import('./rider-call')
let facts: Partial<RiderCallContext>

const order = (id: string, more = {}) => ({
  id,
  status: 'paid',
  paidAt: new Date().toISOString(),
  etaMinutes: 3,
  ...more,
})
const pass = (minutes: number) => vi.advanceTimersByTime(minutes * 60_000)
const ringing = () => calls.ringingRiderOrderId.value
function hide(hidden: boolean) {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
  document.dispatchEvent(new Event('visibilitychange'))
}

beforeEach(async () => {
  // The clock is faked before the import, as the module reads the time while loading.
  vi.useFakeTimers()
  vi.resetModules()
  playHaptic.mockClear()
  facts = {}
  calls = await import('./rider-call')
  calls.registerRiderCallContext((orderId, _, alreadyShowing) => ({
    onThisDetail: false,
    hidden: document.hidden,
    alreadyShowing,
    maskMatches: true,
    wechatCallBanner: false,
    slotBusy: ringing() !== null && ringing() !== orderId,
    ...facts,
  }))
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

test('orders ring one after the other, in the order in which they were armed', () => {
  calls.armRiderCall(order('first'), 'mask')
  calls.armRiderCall(order('second', { etaMinutes: 4, arrivalCaption: ' 到啦 ' }), 'mask')
  // The first is due after 3 minutes and rings; the second, due after 4, finds the slot busy and
  // is held.
  pass(4)
  expect(ringing()).toBe('first')
  calls.dismissRiderCall('first')
  expect(ringing()).toBe('second')
  expect(calls.riderCallCaption('second')).toBe('到啦')
  expect(calls.riderCallCaption('first')).toBe(calls.DEFAULT_ARRIVAL_CAPTION)
})

test.each([
  ['a gift', { giftRecipientName: '林夏' }],
  ['no promised time', { etaMinutes: 1.5 }],
  ['a cancelled order', { status: 'cancelled' }],
  ['an arrival that has passed', { paidAt: '2020-01-01T00:00:00Z' }],
])('nobody calls for %s', (_, more) => {
  calls.armRiderCall(order('one', more), 'mask')
  pass(9)
  expect(ringing()).toBeNull()
})

test('another persona or a voice call holds the banner back, and it buzzes once in all', () => {
  calls.armRiderCall(order('one'), 'mask')
  pass(3)
  expect(ringing()).toBe('one')
  facts = { maskMatches: false }
  calls.reevaluateRiderCalls()
  // The call is only held, not removed, which is why it can ring again below.
  expect(ringing()).toBeNull()
  facts = {}
  calls.reevaluateRiderCalls()
  expect(ringing()).toBe('one')
  expect(playHaptic).toHaveBeenCalledTimes(1)
})

test('whoever was away, or looks at the order anyway, is not called', () => {
  calls.armRiderCall(order('away'), 'mask')
  hide(true)
  // The call falls due while the page is hidden and is removed, so nothing is left to ring on
  // return.
  pass(3)
  hide(false)
  expect(ringing()).toBeNull()
  facts = { onThisDetail: true }
  calls.armRiderCall(order('seen'), 'mask')
  pass(3)
  facts = {}
  calls.reevaluateRiderCalls()
  expect(ringing()).toBeNull()
})

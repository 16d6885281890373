/*
 * Checks the pure classification and progress functions first, then runs the composable inside an
 * effect scope with mocked requests. Fake timers control both Date and setTimeout, so minutes of
 * countdown pass at once and the test can tell exactly when the clock value changes.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { classifyLivingNextTick, proactiveTickProgress } from './proactive-tick'
import { useProactiveTick } from './use-proactive-tick'

/**
 * vi.mock calls are moved above the imports, so the mocks they use must be hoisted as well.
 */
const rest = vi.hoisted(() => ({ getLivingNextTick: vi.fn() }))
const isEnabled = vi.hoisted(() => vi.fn())
vi.mock('@/core/root/use-characters-rest', () => ({ useCharactersRest: () => rest }))
vi.mock('@/core/root/character-proactive-behavior', () => ({
  getCharacterProactiveBehaviorEnabled: isEnabled,
}))

const MINUTE = 60_000
const tickIn = (minutes: number, more: object = {}) => ({
  nextTickAt: new Date(Date.now() + minutes * MINUTE).toISOString(),
  status: 'enabled',
  proactiveChannelPaused: false,
  proactiveBatteryPaused: false,
  ...more,
})

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test('what stands in the way of a countdown', () => {
  const kindOf = (more: object) => classifyLivingNextTick(tickIn(1, more)).kind
  expect(classifyLivingNextTick(null).kind).toBe('unscheduled')
  expect(kindOf({ proactiveBatteryPaused: true })).toBe('paused')
  // An inactive status wins over the pause flag.
  expect(kindOf({ status: 'inactive', proactiveChannelPaused: true })).toBe('unscheduled')
  expect(kindOf({ status: 'lost' })).toBe('unavailable')
})

// The window is 15 minutes, so 7.5 minutes give 1 - 7.5 / 15 = 0.5. The outer rows check the
// clamping to 0 and 1.
test.each([
  [20, 0, '满心时会自主行动'],
  [7.5, 0.5, '产生联系的念头'],
  [3, 0.8, '也许应该行动'],
  [-1, 1, '此时此刻'],
])('%f minutes before', (minutes, progress, subtitle) => {
  expect(proactiveTickProgress(minutes * MINUTE, 0)).toEqual({ progress, subtitle })
})

test('it sleeps until the last quarter of an hour, and asks once more when the time has come', async () => {
  isEnabled.mockResolvedValue(true)
  const tick = tickIn(20)
  rest.getLivingNextTick.mockResolvedValue(tick)
  const active = ref(true)
  const scope = effectScope()
  const countdown = scope.run(() =>
    useProactiveTick(
      () => 'npc',
      () => active.value,
    ),
  )!
  await vi.advanceTimersByTimeAsync(0)
  const startedAt = countdown.now.value
  // A tick 20 minutes away sleeps for 5 minutes, so one millisecond earlier the clock must not
  // have moved.
  await vi.advanceTimersByTimeAsync(5 * MINUTE - 1)
  expect(countdown.now.value).toBe(startedAt)
  await vi.advanceTimersByTimeAsync(60 * MINUTE)
  // One call on opening and one when due. The second answer names the same moment, so no third
  // call follows.
  expect(rest.getLivingNextTick).toHaveBeenCalledTimes(2)
  expect(isEnabled).toHaveBeenCalledTimes(1)
  expect(countdown.dueMark.value).toBe(Date.parse(tick.nextTickAt))
  active.value = false
  await vi.advanceTimersByTimeAsync(0)
  expect(vi.getTimerCount()).toBe(0)
  scope.stop()
})

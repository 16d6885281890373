/*
 * Checks the tap counter that unlocks the developer button, with a faked clock and a stubbed build
 * setting, and the text of a keyboard log line.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { formatImeDebugLine } from './android-ime-log'
import { createDebugUnlockTapCounter, debugFabUnlocked } from './debug-tools'

beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

test('only quick taps in a build with debug tools show the developer button', () => {
  const tap = createDebugUnlockTapCounter({ hits: 3, gapMs: 500 })
  const taps = (...gaps: number[]): boolean => {
    for (const gap of gaps) {
      vi.advanceTimersByTime(gap)
      tap()
    }
    return debugFabUnlocked.value
  }
  // Without debug tools a tap returns before it is counted, so these leave nothing behind for the
  // next round.
  expect(taps(1000, 100, 100), 'a release').toBe(false)
  vi.stubEnv('VITE_DEBUG_TOOLS', '1')
  expect(taps(1000, 100, 501), 'too slow').toBe(false)
  // The gap of 501 ms restarted the count at 1, so two more quick taps make 3.
  expect(taps(100, 100)).toBe(true)
  expect(localStorage.getItem('cw_debug_fab_unlocked_v1')).toBe('1')
})

test('a line of the keyboard log holds what is known', () => {
  const fields = { phase: 'open', focused: false, ih: 0, extra: { kb: 336, why: '', none: null } }
  expect(formatImeDebugLine('cap:didShow', fields)).toBe('cap:didShow ph=open ih=0 f=0 kb=336')
})

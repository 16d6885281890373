/*
 * Plays haptic kinds on a fake Android phone under a fake clock and compares the recorded plugin
 * calls, in order and with their options. Each test imports the module anew, so a switched-off
 * state or a recent pulse doesn't carry over.
 */
import { beforeEach, expect, test, vi } from 'vitest'

const phone = await vi.hoisted(async () => new (await import('./fake-phone')).FakePhone())
vi.mock('./bridge', () => phone.bridge)

const felt: unknown[] = []
const feel = (effect: string) => async (options?: unknown) => void felt.push([effect, options])

beforeEach(() => {
  vi.resetModules()
  vi.useFakeTimers()
  felt.length = 0
  phone.become('android', {
    Haptics: { impact: feel('impact'), notification: feel('notification'), vibrate: feel('vibrate') },
  })
  // Vitest runs a function returned from `beforeEach` after the test, which brings the real clock
  // back.
  return () => void vi.useRealTimers()
})

test('one kind repeats after 100 ms at the earliest; another kind at once', async () => {
  const { playHaptic } = await import('./haptics')
  // The selections come at 0, 60 and 120 ms. The second is dropped; the third plays because 120 ms
  // have passed since the first, so a dropped one doesn't restart the wait. 'voice-start' follows
  // at the same moment and still plays.
  for (const [kind, then] of [
    ['selection', 60],
    ['selection', 60],
    ['selection', 0],
    ['voice-start', 0],
    ['voice-cancel', 0],
  ] as const) {
    await playHaptic(kind)
    vi.advanceTimersByTime(then)
  }
  expect(felt).toEqual([
    ['impact', { style: 'LIGHT' }],
    ['impact', { style: 'LIGHT' }],
    ['impact', { style: 'MEDIUM' }],
    ['notification', { type: 'WARNING' }],
  ])
})

test('switching feedback off also ends a notice under way', async () => {
  const { playHaptic, setHapticsEnabled } = await import('./haptics')
  const notice = playHaptic('notice')
  // At 100 ms the notice has vibrated once, for 80 ms. Running all timers after the switch shows
  // that nothing more comes, and the later selection is silent too.
  await vi.advanceTimersByTimeAsync(100)
  setHapticsEnabled(false)
  await vi.runAllTimersAsync()
  await notice
  await playHaptic('selection')
  expect(felt).toEqual([['vibrate', { duration: 80 }]])
})

test('only an explicit choice switches feedback off', async () => {
  const { readHapticsEnabledFromUiPrefs } = await import('./haptics')
  // Only the boolean false counts: 0, a text or a missing setting leaves feedback on.
  const cases = [null, {}, { haptics: 'no' }, { haptics: { enabled: 0 } }, { haptics: { enabled: false } }]
  expect(cases.map(readHapticsEnabledFromUiPrefs)).toEqual([true, true, true, true, false])
})

/*
 * Follows the picture through its phases: drop, rest, retract, done. Animation ends are triggered
 * by hand and time by fake timers, so each change can be pinned to the millisecond. The phase is
 * read from the component's second class.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import CwHangFromTopFx from './CwHangFromTopFx.vue'

beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function play(hangMs?: number) {
  const fx = mount(CwHangFromTopFx, { props: { src: '/a.png', playId: 1, hangMs } })
  const endAnimation = () => fx.get('.cw-hang-from-top__stage').trigger('animationend')
  return { fx, endAnimation, phase: () => /--(\w+)/.exec(fx.classes()[1]!)![1] }
}

// The time is held between 400 and 2500 ms; a missing or unusable number gives 1000.
test.each([
  [undefined, 1000],
  [5000, 2500],
  [100, 400],
  [NaN, 1000],
])('asked for %s ms, the picture hangs %i ms', async (hangMs, rest) => {
  const { fx, endAnimation, phase } = play(hangMs)
  expect(phase()).toBe('drop')
  await endAnimation()
  expect(phase()).toBe('rest')
  // The async variant lets Vue update the class before it is read.
  await vi.advanceTimersByTimeAsync(rest - 1)
  expect(phase()).toBe('rest')
  await vi.advanceTimersByTimeAsync(1)
  expect(phase()).toBe('retract')
  await endAnimation()
  // Runs whatever timers are left, to show that none of them reports the end a second time.
  vi.runAllTimers()
  expect(fx.emitted('done')).toHaveLength(1)
  fx.unmount()
})

test('a new play starts again and ends once, even when no animation tells of its end', async () => {
  const { fx } = play()
  vi.advanceTimersByTime(2900)
  await fx.setProps({ playId: 2 })
  // 5819 ms have passed since the first play began without a done, so the new play must have
  // restarted the clock.
  vi.advanceTimersByTime(2919)
  expect(fx.emitted('done')).toBeUndefined()
  vi.advanceTimersByTime(5000)
  expect(fx.emitted('done')).toHaveLength(1)
  fx.unmount()
})

test('with reduced motion the picture only fades', () => {
  // Claims that the query for reduced motion matches; the empty listener methods are there for
  // code that subscribes to changes.
  vi.stubGlobal('matchMedia', () => ({ matches: true, addEventListener() {}, removeEventListener() {} }))
  const { fx, phase } = play()
  expect(phase()).toBe('reduced')
  vi.advanceTimersByTime(280)
  expect(fx.emitted('done')).toHaveLength(1)
  fx.unmount()
})

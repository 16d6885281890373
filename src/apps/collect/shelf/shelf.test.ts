/*
 * Checks the timing of the cover's opening motion and of the long press on it, with fake timers in
 * place of waiting. Each test gets its own effect scope, and stopping that scope runs the cleanup
 * that the press handler registered.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { openNotebookTransition } from './notebook-transition'
import { useCoverPress } from './use-cover-press'

let scope: EffectScope
beforeEach(() => {
  vi.useFakeTimers()
  scope = effectScope()
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function open() {
  const navigate = vi.fn()
  const source = document.createElement('div')
  // This promise never settles, so the transition can end only by its own timer or by being
  // cancelled.
  const animation = { finished: new Promise(() => undefined), cancel: vi.fn() }
  source.animate = () => animation as unknown as Animation
  return { navigate, transition: openNotebookTransition({ folderId: 'f', source, target: source, navigate }) }
}

test('a notebook opens in the middle of its lift, even when that never ends', async () => {
  const { navigate, transition } = open()
  // The page changes at 105 ms, so 104 is the last moment before it.
  vi.advanceTimersByTime(104)
  expect(navigate).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(navigate).toHaveBeenCalledTimes(1)
  // That makes 305 ms in all, past the 220 of the motion and the 80 of grace.
  vi.advanceTimersByTime(200)
  await transition.finished
  expect(navigate).toHaveBeenCalledTimes(1)
})

test('a lift that is called off opens nothing, and so does the one before another', async () => {
  const first = open()
  vi.advanceTimersByTime(50)
  const second = open()
  // Opening the second cancels the first, which settles it; otherwise this would wait forever.
  await first.transition.finished
  second.transition.cancel()
  vi.runAllTimers()
  expect([first.navigate, second.navigate].flatMap(({ mock }) => mock.calls)).toEqual([])
})

test('who asked for less motion is there at once', () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  expect(open().navigate).toHaveBeenCalled()
})

// The tolerance is 8 px and reaching it ends the press, so 7 still counts as resting.
test.each([
  ['rests', 7, true],
  ['moves away', 8, false],
])('a finger that %s opens the menu or not', (_what, distance, isOpened) => {
  const onLongPress = vi.fn()
  const covers = scope.run(() => useCoverPress(onLongPress))!
  const at = (type: string, clientX: number) => new PointerEvent(type, { clientX, pointerId: 1, button: 0 })
  covers.press(at('pointerdown', 0), 'f', true)
  window.dispatchEvent(at('pointermove', distance))
  vi.advanceTimersByTime(460)
  expect(onLongPress.mock.calls).toEqual(isOpened ? [['f']] : [])
  expect(covers.areTapsIgnored()).toBe(isOpened)
  // Taps are ignored for 650 ms after the long press, so 700 is past that.
  vi.advanceTimersByTime(700)
  expect(covers.areTapsIgnored()).toBe(false)
})

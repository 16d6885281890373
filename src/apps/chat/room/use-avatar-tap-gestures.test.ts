/*
 * Plays touches, clicks and double clicks against the gestures under fake timers and compares how
 * often each callback ran, written as [double, single].
 */
import { effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { useAvatarTapGestures } from './use-avatar-tap-gestures'

const onDouble = vi.fn()
const onSingle = vi.fn()
const fired = () => [onDouble.mock.calls.length, onSingle.mock.calls.length]

beforeEach(() => {
  vi.useFakeTimers()
  onDouble.mockReset()
  onSingle.mockReset()
  // Vitest runs a function returned from `beforeEach` as cleanup after the test.
  return () => vi.useRealTimers()
})

function open(slideCancelPx?: number) {
  const scope = effectScope()
  const gestures = scope.run(() => useAvatarTapGestures(onDouble, onSingle, { slideCancelPx }))!
  // A plain event is enough, because the code reads just the touch lists of anything that isn't a
  // mouse event.
  const touch = (type: string, clientX = 0) =>
    Object.assign(new Event(type, { cancelable: true }), {
      changedTouches: [{ clientX, clientY: 0 }],
    }) as unknown as TouchEvent
  const tap = (side: 'user' | 'npc' | 'system' = 'npc', slide = 0) => {
    gestures.onAvatarTouchStart(touch('touchstart'), 'b', 'ann', side)
    if (slide) window.dispatchEvent(touch('touchmove', slide))
    // The release goes to the window first and then to the avatar's handler, the order in which a
    // capturing window listener sees it.
    window.dispatchEvent(touch('touchend', slide))
    gestures.onAvatarTouchEnd(touch('touchend', slide), 'b', 'ann', side)
  }
  const click = (detail: number) =>
    gestures.onAvatarClick(new MouseEvent('click', { detail }), 'b', 'ann', 'npc')
  return { ...gestures, scope, tap, click }
}

// The limit is 300 ms. After 350 the first single tap has already fired; on the own avatar the
// second tap restarts the timer, which leaves one.
test.each([
  ['two quick taps', 'npc', 250, [1, 0]],
  ['two slow taps', 'npc', 350, [0, 2]],
  ['two quick taps on the own avatar', 'user', 250, [0, 1]],
  ['taps on a system avatar', 'system', 250, [0, 0]],
] as const)('%s', (_name, side, pause, expected) => {
  const { tap } = open()
  tap(side)
  vi.advanceTimersByTime(pause)
  tap(side)
  vi.advanceTimersByTime(300)
  expect(fired()).toEqual(expected)
})

// 20 px is beyond the default limit of 12 but within 28.
test.each([
  [undefined, [0, 0]],
  [28, [0, 1]],
])('a finger that slides 20 px with the limit %s', (limit, expected) => {
  open(limit).tap('npc', 20)
  vi.advanceTimersByTime(300)
  expect(fired()).toEqual(expected)
})

test("the browser's own clicks after a touch add nothing, and a mouse double click counts once", () => {
  const { tap, click, onAvatarDblClick } = open()
  tap()
  vi.advanceTimersByTime(100)
  // Comes 100 ms after the touch ended, within the 700 ms in which clicks are ignored.
  click(1)
  vi.advanceTimersByTime(1000)
  expect(fired()).toEqual([0, 1])

  click(1)
  vi.advanceTimersByTime(150)
  // A click with detail 2 is passed over, and the double click cancels the single tap still
  // waiting from the first. The one single in the result stems from the touch above.
  click(2)
  onAvatarDblClick(new MouseEvent('dblclick'), 'b', 'ann', 'npc')
  vi.advanceTimersByTime(1000)
  expect(fired()).toEqual([1, 1])
})

test('a tap just before the room is left opens nothing', () => {
  const { tap, scope } = open()
  tap()
  scope.stop()
  vi.advanceTimersByTime(1000)
  expect(fired()).toEqual([0, 0])
})

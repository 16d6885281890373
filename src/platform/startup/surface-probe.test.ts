/*
 * Checks what counts as a presentable surface, and at which moments the watch looks for one. Fake
 * timers move the clock, so the times of the looks are exact.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { isPresentableSurface, watchForPresentableSurface } from './surface-probe'

function surface(height: number, ...children: (Node | string)[]): HTMLElement {
  const element = document.createElement('div')
  element.append(...children)
  // The element is never laid out, so its size is given by hand.
  element.getBoundingClientRect = () => new DOMRect(0, 0, 390, height)
  return element
}

it('counts what can be seen or used, not room or white space', () => {
  expect(isPresentableSurface(null)).toBe(false)
  expect(isPresentableSurface(surface(0, document.createElement('button')))).toBe(false)
  expect(isPresentableSurface(surface(844, ' \n '))).toBe(false)
  expect(isPresentableSurface(surface(844, '登录'))).toBe(true)
  expect(isPresentableSurface(surface(844, document.createElement('img')))).toBe(true)
})

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('answers at once when the surface is there', () => {
  const presented = vi.fn()
  watchForPresentableSurface(() => true, presented)
  expect(presented).toHaveBeenCalledWith({ attempts: 1, waitedMs: 0 })
})

it('looks ever less often, complains once and gives up', () => {
  const looks: number[] = []
  const began = performance.now()
  const onTimeout = vi.fn()
  watchForPresentableSurface(() => (looks.push(performance.now() - began), false), vi.fn(), {
    timeoutMs: 2000,
    stopAfterMs: 4000,
    onTimeout,
  })
  vi.advanceTimersByTime(20_000)
  // The first look is immediate and the second comes with the frame at 16 ms, replacing the 200 ms
  // timer. The pauses are then 400, 800 and 1000 from there on; 4216 is the first look past 4000,
  // and the last.
  expect(looks).toEqual([0, 16, 416, 1216, 2216, 3216, 4216])
  expect(onTimeout).toHaveBeenCalledOnce()
  // Time is checked only when looking, so the limit of 2000 is noticed at 2216, on the fifth look.
  expect(onTimeout).toHaveBeenCalledWith({ attempts: 5, waitedMs: 2216 })
})

it('reports a late surface once, and looks no more when cancelled', () => {
  let there = false
  const presented = vi.fn()
  const look = vi.fn(() => there)
  watchForPresentableSurface(look, presented)
  const cancelled = vi.fn(() => false)
  watchForPresentableSurface(cancelled, vi.fn()).cancel()
  vi.advanceTimersByTime(100)
  there = true
  vi.advanceTimersByTime(5000)
  expect(presented).toHaveBeenCalledOnce()
  // Looks at 0 and 16 ms fail; the one at 416 passes and ends the watch.
  expect(look).toHaveBeenCalledTimes(3)
  // The one call is the immediate look, made before there was anything to cancel.
  expect(cancelled).toHaveBeenCalledOnce()
})

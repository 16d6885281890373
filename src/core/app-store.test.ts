/*
 * Pins down how the store notifies: also on nested and empty updates, with the current state, and
 * without touching the initial object.
 */
import { expect, test, vi } from 'vitest'
import { createAppStore } from './app-store'

test('an update replaces the state and tells subscribers the state that is current', () => {
  const initial = { count: 0, label: 'a' as string | undefined }
  const store = createAppStore('demo', initial)
  const seenLast: number[] = []
  store.subscribe((state) => {
    if (state.count === 1) store.update({ count: 2 })
  })
  store.subscribe((state) => seenLast.push(state.count))

  const before = store.getState()
  store.update({ count: 1, label: undefined })

  // The nested update tells this listener 2 first; the outer loop then goes on and reads the state
  // anew, so it passes 2 again and not 1.
  expect(seenLast).toEqual([2, 2])
  expect(store.getState()).toEqual({ count: 2, label: undefined })
  expect(store.getState()).toBe(store.getState())
  expect(before).toEqual(initial)
})

test('an empty update still notifies, an unsubscribed listener hears nothing', () => {
  const store = createAppStore('demo', { count: 0 })
  const kept = vi.fn()
  const left = vi.fn()
  store.subscribe(kept)
  // Subscribes and unsubscribes at once.
  store.subscribe(left)()
  store.update({})
  expect(kept).toHaveBeenCalledWith({ count: 0 })
  expect(left).not.toHaveBeenCalled()
})

/*
 * Checks with fake timers that the autosave waits for a pause in the changes and folds whatever is
 * asked for during a save into one more.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createAutosave } from './autosave'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('many changes make one save, those during a save one more', async () => {
  let finish = (): void => undefined
  const save = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)))
  const autosave = createAutosave(save, 100)
  for (let i = 0; i < 5; i++) {
    autosave.schedule()
    // Each change restarts the wait of 100 ms after only 60, so 300 ms pass without a save.
    vi.advanceTimersByTime(60)
  }
  expect(save).not.toHaveBeenCalled()
  vi.advanceTimersByTime(100)
  expect(save).toHaveBeenCalledTimes(1)
  const done = Promise.all([autosave.saveNow(), autosave.saveNow()])
  finish()
  // Lets the promise callbacks run, so that the second save starts and `finish` belongs to it.
  await vi.advanceTimersByTimeAsync(0)
  expect(save).toHaveBeenCalledTimes(2)
  finish()
  await done
  expect(save).toHaveBeenCalledTimes(2)
  expect(autosave.isPending()).toBe(false)
})

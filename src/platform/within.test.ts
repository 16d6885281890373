/*
 * Checks that waiting ends on time, that work which answers first keeps its own result or error,
 * and that no timer is left behind.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { rejectAfter, settleWithin } from './within'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test('waiting has an end', async () => {
  const never = new Promise<string>(() => {})
  const settled = settleWithin(never, 1000)
  // The expectation is attached before the clock moves, so the rejection at 500 ms finds a
  // handler.
  const rejected = expect(rejectAfter(never, 500, 'too_late')).rejects.toMatchObject({ code: 'too_late' })
  await vi.advanceTimersByTimeAsync(1000)
  await Promise.all([settled, rejected])
  await settleWithin(Promise.reject(new Error('ignored')), 1000)
  await expect(rejectAfter(Promise.reject(new Error('own')), 1000, 'late')).rejects.toThrow('own')
  await expect(rejectAfter(Promise.resolve('own'), 1000, 'late')).resolves.toBe('own')
  expect(vi.getTimerCount()).toBe(0)
})

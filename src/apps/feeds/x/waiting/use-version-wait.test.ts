/*
 * Drives the wait with a counter moved by hand and a fake clock, and collects what it tells in one
 * list of strings, so that order and repetition both show.
 */
import { effectScope, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useVersionWait } from './use-version-wait'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function setUp() {
  const counter = ref(0)
  const told: string[] = []
  const scope = effectScope()
  // The scope stands in for a page: stopping it runs the same clean-up as leaving.
  const wait = scope.run(() => useVersionWait(counter, { onNews: () => told.push('news') }))!
  const start = (name: string) =>
    wait.start({
      onArrived: () => told.push(`${name} arrived`),
      onTimeout: () => told.push(`${name} late`),
    })
  return { counter, told, scope, wait, start }
}

test('tells the latest who waits, once, and others of news', async () => {
  const { counter, told, wait, start } = setUp()
  start('first')
  start('second')
  // Two steps before the next tick make one run of the watcher. The second start has replaced the
  // first, whose callbacks are dropped.
  counter.value += 2
  await nextTick()
  expect([wait.isWaiting.value, told]).toEqual([false, ['second arrived']])
  counter.value++
  await nextTick()
  start('third')
  // Exactly the default timeout, as setUp passes none.
  vi.advanceTimersByTime(30_000)
  expect(told).toEqual(['second arrived', 'news', 'third late'])
})

test('a page that was left hears nothing more, also of a wait that begins afterwards', () => {
  const { told, scope, wait, start } = setUp()
  start('before')
  scope.stop()
  start('after')
  vi.advanceTimersByTime(60_000)
  expect([wait.isWaiting.value, told]).toEqual([false, []])
})

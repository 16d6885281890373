/*
 * Drives the prewarmer with a hand-run idle queue, so the test decides when a planned load starts
 * and can change the user in between.
 */
import { expect, test, vi } from 'vitest'
import { createPrewarmer } from './page-prewarm'

test("an app is prewarmed once a user, a failure counts for nothing, a former user's turn is dropped", async () => {
  const idle: (() => void)[] = []
  const run = () => idle.splice(0).forEach((task) => task())
  const load = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue(undefined)
  const { prewarm, resetForUser } = createPrewarmer({ jianmian: load }, (task) => void idle.push(task))

  resetForUser('a')
  prewarm('jianmian')
  run()
  // The rejection reaches the catch handler in a microtask; until then the key still counts as
  // started and the next prewarm would be ignored.
  await Promise.resolve()
  await Promise.resolve()
  prewarm('jianmian')
  run()
  prewarm('jianmian')
  run()
  expect(load).toHaveBeenCalledTimes(2)

  resetForUser('b')
  prewarm('jianmian')
  resetForUser('c')
  run()
  expect(load).toHaveBeenCalledTimes(2)
})

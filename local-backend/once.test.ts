// @vitest-environment node
import { expect, test, vi } from 'vitest'
import { Once } from './once'

test('an event that comes twice at the same moment happens once', async () => {
  const once = new Once({ slice: () => ({ answers: {} }), changed: () => undefined } as never)
  const work = vi.fn(async () => 'done')
  // Neither call is awaited before the other starts, so the second must find the first among the
  // running ones, not among remembered answers.
  const twice = await Promise.all([once.run('a', work), once.run('a', work)])
  expect(twice.map(({ isRepeat }) => isRepeat)).toEqual([false, true])
  expect(work).toHaveBeenCalledTimes(1)
})

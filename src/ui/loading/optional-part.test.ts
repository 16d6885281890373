/*
 * Checks that a page renders while one of its parts can't be fetched. `loader` fails twice and
 * then delivers; fake timers move the pauses between tries along, and `Suspense` would show
 * `waiting` if the part held up the page.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, Suspense } from 'vue'
import { optionalPart, type PartLoader } from './optional-part'
import { viewPart } from './view-part'

const Part = defineComponent({ render: () => 'the part' })
const loader = vi.fn<PartLoader<typeof Part>>()
const pageWith = (part: typeof Part) =>
  mount({ render: () => h(Suspense, null, { default: h('main', ['page ', h(part)]), fallback: 'waiting' }) })

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockReturnValue()
  loader.mockReset().mockRejectedValueOnce(new Error('no line')).mockRejectedValueOnce(new Error('no line'))
  loader.mockResolvedValue(Part)
})
afterEach(() => void vi.useRealTimers())

test('a page stands without its part, which comes when it can be had', async () => {
  const page = pageWith(optionalPart(loader))
  await vi.advanceTimersByTimeAsync(0)
  expect(page.text()).toBe('page')
  await vi.advanceTimersByTimeAsync(2000)
  expect(loader).toHaveBeenCalledTimes(2)
  // The pauses grow, but not beyond the return of the line.
  await vi.advanceTimersByTimeAsync(2000)
  // The second pause is 4000 ms, twice the first, and only 2000 of it have passed.
  expect(loader).toHaveBeenCalledTimes(2)
  window.dispatchEvent(new Event('online'))
  // Longer than the rest of the pause: a timer still running after `online` would show up as a
  // fourth call.
  await vi.advanceTimersByTimeAsync(60_000)
  expect([page.text(), loader.mock.calls.length]).toEqual(['page the part', 3])
})

test('a view on its way says so, and can be asked for again', async () => {
  const page = pageWith(viewPart(loader))
  await vi.advanceTimersByTimeAsync(200)
  expect(page.text()).toContain('网络错误，请重试')
  await page.get('button').trigger('click')
  await vi.advanceTimersByTimeAsync(0)
  // The first click met the loader's second failure. The clock stands still between the clicks, so
  // it is they that fetch, not the end of a pause.
  await page.get('button').trigger('click')
  await vi.advanceTimersByTimeAsync(0)
  expect(page.text()).toBe('page the part')
})

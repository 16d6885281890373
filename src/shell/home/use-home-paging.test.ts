/*
 * Drives `useHomePaging` with a fake scroller 390 wide and fake timers, to see where a glide to
 * the second screen ends when something interrupts it.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, ref } from 'vue'
import { useHomePaging } from './use-home-paging'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each([
  { name: 'a glide that stops early still gets to the screen whose dot was tapped', stop: 60, end: [1, 390] },
  { name: 'a glide that stops late gets there too', stop: 250, end: [1, 390] },
  { name: 'a finger stops the glide where it likes', press: true, stop: 60, end: [0, 60] },
])('$name', async ({ press, stop, end }) => {
  const element = {
    clientWidth: 390,
    scrollLeft: 0,
    children: [],
    // Only an instant jump moves this scroller, so the test itself decides where a glide stops.
    scrollTo({ left, behavior }: { left: number; behavior: string }) {
      if (behavior === 'instant') element.scrollLeft = left
    },
  }
  let paging!: ReturnType<typeof useHomePaging>
  mount(
    defineComponent(() => {
      const options = { pageCount: () => 2, savedIndex: () => 0, save: () => undefined }
      paging = useHomePaging(ref(element as never), options)
      return () => null
    }),
  )
  // The realignment after mounting must be over before the tap, as it clears the target that
  // `goToPage` sets.
  await vi.runAllTimersAsync()
  paging.goToPage(1)
  element.scrollLeft = stop
  if (press) paging.onPress()
  // Without a press the target is still set, and the timer started here jumps to 1 * 390. After a
  // press it is gone, and 60 / 390 rounds to page 0.
  paging.onScroll()
  await vi.runAllTimersAsync()
  expect([paging.pageIndex.value, element.scrollLeft]).toEqual(end)
})

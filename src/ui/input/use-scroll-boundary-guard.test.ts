/*
 * Checks which moves of a drag the scroll guard cancels. `showList` mounts a page with a text
 * field and an inner area, `tall` fakes the scroll geometry, and `drag` takes touch points and
 * yields one boolean per point after the first, true for a cancelled move.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, test } from 'vitest'
import { defineComponent, h, nextTick, ref } from 'vue'
import { drag } from './test-touch'
import { useScrollBoundaryGuard } from './use-scroll-boundary-guard'

let page: ReturnType<typeof mount>
afterEach(() => page.unmount())

function tall(element: Element, scrollTop: number, scrollHeight = 1000): void {
  for (const [name, value] of Object.entries({ scrollTop, scrollHeight, clientHeight: 400 })) {
    // Own properties hide the inherited ones, so the numbers hold without layout; `configurable`
    // lets a later call on the same element replace them.
    Object.defineProperty(element, name, { value, configurable: true })
  }
}

async function showList(): Promise<HTMLElement> {
  const Page = defineComponent(() => {
    const list = ref<HTMLElement | null>(null)
    useScrollBoundaryGuard(list, { nestedScrollSelector: '.inner' })
    return () => h('main', { ref: list }, [h('textarea'), h('div', { class: 'inner' }, [h('p')])])
  })
  page = mount(Page, { attachTo: document.body })
  await nextTick()
  return page.element as HTMLElement
}

test('a push past the edge passes for 24 px and is then held; turning back renews the allowance', async () => {
  const list = await showList()
  tall(list, 0)
  // Travel runs 15, 24, 30 (held), then 0 as the finger turns back by 2, then 22 and 28 (held).
  // Exactly 24 still passes.
  const pulls = [100, 115, 124, 130, 128, 150, 156].map((y): [number, number] => [50, y])
  expect(drag(list, pulls)).toEqual([false, false, true, false, false, true])
  // 600 + 400 reaches the bottom, where upward steps of 20 and 10 add up to 30.
  tall(list, 600)
  expect(
    drag(list, [
      [50, 300],
      [50, 280],
      [50, 270],
    ]),
  ).toEqual([false, true])
  tall(list, 300)
  expect(
    drag(list, [
      [50, 300],
      [50, 200],
    ]),
  ).toEqual([false])
})

test('a list that fits holds every vertical drag and no horizontal one', async () => {
  const list = await showList()
  tall(list, 0, 400)
  expect(
    drag(list, [
      [50, 100],
      [50, 101],
      [70, 105],
    ]),
  ).toEqual([true, false])
})

test('fields are left alone, and an inner scroll area is judged by its own position', async () => {
  const list = await showList()
  tall(list, 0)
  expect(
    drag(list.querySelector('textarea')!, [
      [50, 100],
      [50, 300],
    ]),
  ).toEqual([false])
  const inner = list.querySelector('.inner')!
  // The list stands at its top and would hold a pull of 200 px; the inner area still has 200 px
  // above it.
  tall(inner, 200)
  expect(
    drag(inner.querySelector('p')!, [
      [50, 100],
      [50, 300],
    ]),
  ).toEqual([false])
})

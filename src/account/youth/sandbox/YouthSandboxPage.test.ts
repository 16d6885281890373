/*
 * Walks through the small desk by tapping buttons, as a reader would, and checks titles, bubble
 * counts and the back event. Taps run one after another, since each button may only appear after
 * the previous view has changed.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import type { YouthSandboxBrand } from '../youth-sandbox-brand'
import YouthSandboxPage from './YouthSandboxPage.vue'

enableAutoUnmount(afterEach)

function open(brand: YouthSandboxBrand) {
  const page = mount(YouthSandboxPage, { props: { brand } })
  const tap = async (...names: string[]) => {
    for (const name of names) {
      // An aria-label wins over the text, and a part of it is enough, so the first button
      // containing the name is tapped.
      const button = page
        .findAll('button')
        .find((each) => (each.attributes('aria-label') ?? each.text()).includes(name))
      if (!button) throw new Error(`no button "${name}"`)
      await button.trigger('click')
    }
  }
  const title = () => page.get('h1').text()
  const bubbles = () => page.findAll('.bubble').length
  return { page, tap, title, bubbles }
}

test('a story can be heard again; a thread that is opened again starts afresh', async () => {
  const { page, tap, title, bubbles } = open('xiaomi')
  await tap('今日日课', '去听完整的', '磨刀石', '磨刀石')
  // One greeting plus two tellings of four lines each, the title and three bubbles, makes 1 + 2 ×
  // 4 = 9.
  expect([title(), bubbles()]).toEqual(['励志小屋', 9])
  await tap('返回')
  expect(title()).toBe('今日日课')
  await tap('返回', '故事会')
  // The list shows the story last heard after the name, although the thread itself was dropped.
  expect(page.text()).toContain('励志小屋磨刀石')
  await tap('励志小屋')
  expect(bubbles()).toBe(1)
})

test('each step back leads to where one came from, the last one out', async () => {
  const { page, tap, title } = open('xiaomi')
  await tap('关于', '打开信箱')
  expect(page.text()).not.toContain('审核员')
  // Three steps lead from note to mailbox to about to desk, without leaving the sandbox.
  await tap('春天已在路上', '返回', '返回', '返回')
  expect([title(), page.emitted('back')]).toEqual(['适龄小桌面', undefined])
  await tap('返回')
  expect(page.emitted('back')).toHaveLength(1)
})

test('only one maker finds a letter, and others nothing at all', async () => {
  const { page, tap } = open('oppo')
  await tap('信箱', '审核员')
  await vi.waitFor(() => expect(page.find('a[href^="mailto:"]').exists()).toBe(true))
  const elsewhere = open('other')
  await flushPromises()
  // For another maker the page renders nothing and asks to go back by itself.
  expect([elsewhere.page.emitted('back')?.length, elsewhere.page.text()]).toEqual([1, ''])
})

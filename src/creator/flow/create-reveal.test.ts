/*
 * Mounts the preview page on a flow that is already filled in and finished, opens its ending with
 * the footer button, and returns with the header button, which must also set the flow's finished
 * flag back to false.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { mountOnPage, testFlow } from '../stages/archive/test-flow'
import TuijianV2PreviewDezazPage from './TuijianV2PreviewDezazPage.vue'

test('the older flow ends with the character stepping forward, and leads back', async () => {
  const rp = testFlow([], { gender: '男', age: '27', occupation: '医生' })
  rp.displayName = '周屿'
  rp.finished = true
  const page = mountOnPage(TuijianV2PreviewDezazPage, { rewardPreview: rp })
  // The page's text may appear late, so the wait runs for up to ten seconds before the test
  // presses anything.
  await vi.waitFor(() => expect(page.text()).toContain('27岁 · 医生'), 10_000)
  await page.get('footer button').trigger('click')
  expect(page.get('footer button').text()).toBe('通过他的好友申请')
  await page.get('header button').trigger('click')
  await flushPromises()
  expect([rp.finished, page.find('.reveal').exists()]).toEqual([false, false])
  page.unmount()
})

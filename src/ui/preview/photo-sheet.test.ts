/*
 * Tests the photo sheet with its menu, from outside: events are emitted on the viewer inside it,
 * and buttons are pressed by their text anywhere in the document. Saving is mocked, and a
 * hand-made collector stands in for the real one. The sheet hands that collector its `reports`
 * callbacks, which a test then calls itself. Each test gets a newly mounted sheet, but `collect`
 * keeps its calls from test to test.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { computed, nextTick, ref, shallowRef } from 'vue'
import { setAuthSession } from '@/platform/auth-session'
import { saveImageToAlbum } from '@/ui/share/save-image-to-album'
import { globalToast } from '@/ui/toast/global-toast'
import CwFullscreenPhotoPreview from './CwFullscreenPhotoPreview.vue'
import type { CollectReports } from './use-photo-actions'
import WechatImagePreviewSheet from './WechatImagePreviewSheet.vue'

vi.mock('@/ui/share/save-image-to-album')
const save = vi.mocked(saveImageToAlbum)

/**
 * Assigned after `open` returns; the update handler in there reads it only when an event comes.
 */
let sheet: ReturnType<typeof open>
let reports: CollectReports
const collectBarVisible = ref(false)
/**
 * Success shows the bar, and `beforeEach` hides it again.
 */
const collect = vi.fn(async () => void (collectBarVisible.value = true))

function open() {
  return mount(WechatImagePreviewSheet, {
    props: {
      items: ['a', 'b'].map((id) => ({ id, src: `/${id}.jpg` })),
      currentId: 'a',
      'onUpdate:currentId': (currentId: string) => sheet.setProps({ currentId }),
      canCollect: true,
      explicitAi: true,
      createCollector(given: CollectReports) {
        reports = given
        return {
          collectBarVisible,
          collectBarFolderName: computed(() => ''),
          collect,
          hideCollectBar: () => void (collectBarVisible.value = false),
          openCollectFolderPicker: vi.fn(),
          collectFolders: computed(() => []),
          collectFolderSheetOpen: ref(false),
          collectFolderSheetError: ref(''),
          collectCurrentFolderId: shallowRef(null),
          onCollectFolderSelect: vi.fn(),
        }
      },
    },
    attachTo: document.body,
  })
}

beforeEach(() => {
  // Saved photos are remembered per user and photo, so a flag left by one test would make the next
  // one ask.
  localStorage.clear()
  setAuthSession({ accessToken: 't', userId: 'u' })
  collectBarVisible.value = false
  // Resetting also drops answers queued with `Once` that a test hasn't used up.
  save.mockReset().mockResolvedValue('album')
  sheet = open()
  // Vitest runs the returned function after the test.
  return () => {
    sheet.unmount()
    setAuthSession(null)
  }
})

const text = () => document.body.textContent ?? ''
/** Vue takes no click in the same millisecond in which it drew the button. */
const settled = () => new Promise((resolve) => setTimeout(resolve, 5))
const viewer = () => sheet.findComponent(CwFullscreenPhotoPreview)

/**
 * Plays the whole opening: hold, lift, and then a new touch, from which on the menu takes clicks.
 */
async function openMenu(): Promise<void> {
  viewer().vm.$emit('longpress')
  viewer().vm.$emit('openingFingerUp')
  viewer().vm.$emit('sessionStart')
  await settled()
}

async function press(label: string): Promise<void> {
  const buttons = [...document.querySelectorAll('button')]
  // The text must match exactly, and a label that isn't there is passed over in silence, so the
  // expectations have to notice it.
  buttons.find((button) => button.textContent?.trim() === label)?.click()
  await settled()
}

test('a photo is saved once; the second time the menu says so and asks', async () => {
  await openMenu()
  await press('保存图片')
  expect(text()).toContain('已保存到系统相册')
  expect(save).toHaveBeenLastCalledWith('/a.jpg', { explicitMark: true })
  await openMenu()
  await press('保存图片')
  expect(save).toHaveBeenCalledTimes(1)
  expect(text()).toContain('已保存过图片到系统相册')
  // The first save has set the flag, so the menu asked and `save` wasn't called; this answer is
  // for the second press.
  save.mockResolvedValueOnce('download')
  await press('再次保存')
  expect(text()).toContain('已开始下载')
  await openMenu()
  // Queued before 保存图片, but used by 再次保存, as the first press only asks.
  save.mockRejectedValueOnce(new Error('image_save_failed'))
  await press('保存图片')
  await press('再次保存')
  expect(text()).toContain('没能保存到相册')
})

test('a save that ends under another photo speaks in a toast', async () => {
  let finish = (_outcome: 'album') => undefined as void
  // The promise's function runs at once, so `finish` is set before the save begins and the test
  // decides when it ends.
  save.mockReturnValueOnce(new Promise((resolve) => (finish = resolve)))
  await openMenu()
  await press('保存图片')
  // The photo changes while the save of `a` is still open, so its result has no place on the sheet
  // any more.
  viewer().vm.$emit('update:currentId', 'b')
  await nextTick()
  finish('album')
  await settled()
  expect(globalToast).toMatchObject({ message: '已保存到系统相册', layer: 'above-preview' })
  expect(document.querySelector('.wechat-image-result')).toBeNull()
})

test('the finger that opened the menu chooses nothing when it is lifted', async () => {
  // No `sessionStart` here: the first press is taken for the opening finger and dropped, the
  // second counts.
  viewer().vm.$emit('longpress')
  viewer().vm.$emit('openingFingerUp')
  await settled()
  await press('保存图片')
  expect(save).not.toHaveBeenCalled()
  await press('保存图片')
  expect(save).toHaveBeenCalledTimes(1)
})

test('a collected photo names its notebook, and its refusal stays with it', async () => {
  await openMenu()
  await press('收藏')
  expect(text()).toContain('已收藏选择手帐')
  // `true` means that the sheet shows the refusal itself; a blank reason gets the general text.
  expect(reports.onCollectFailed(' ')).toBe(true)
  await nextTick()
  expect(text()).toContain('没能收藏')
  viewer().vm.$emit('update:currentId', 'b')
  await nextTick()
  // The collecting was done for `a`, so under `b` the sheet declines the report with `false`.
  expect(reports.onAlreadyCollected('已经收藏')).toBe(false)
  // With no photos left there is nothing to show, and the sheet asks to be closed.
  await sheet.setProps({ items: [] })
  expect(sheet.emitted('close')).toHaveLength(1)
})

test('a photo is collected once at a time, also when the menu was closed meanwhile', async () => {
  // An earlier test has collected too; this clears the calls but keeps the implementation.
  collect.mockClear()
  let fail = (_error: Error) => undefined as void
  collect.mockReturnValueOnce(new Promise((_resolve, reject) => (fail = reject)))
  await openMenu()
  await press('收藏')
  await press('取消')
  await openMenu()
  await press('收藏')
  // The first request is still open, so closing and reopening the menu must not start another.
  expect(collect).toHaveBeenCalledTimes(1)
  await press('取消')
  fail(new Error('offline'))
  await settled()
  expect(text()).toContain('没能收藏')
  await openMenu()
  await press('收藏')
  // The failure has ended the first request, so the photo can be collected again.
  expect(collect).toHaveBeenCalledTimes(2)
})

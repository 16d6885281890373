/*
 * Runs the share code against a fake phone and a stubbed `fetch`: first the template parser alone,
 * then the mounted sheet from opening to saving and cancelling, then saving pictures. The tests
 * share one phone, one plugin and the module-level share session, so the long test depends on the
 * order of its steps.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { setAuthSession } from '@/platform/auth-session'
import type { FakePhone } from '@/platform/fake-phone'
import { globalToast } from '@/ui/toast/global-toast'
import CwShareSheet from './CwShareSheet.vue'
import { downloadImageBlob, saveImageToAlbum } from './save-image-to-album'
import { closeShareSession, openShareSession, shareSession } from './share-session'
import { findShareTemplateForScene, parseShareTemplates } from './share-templates'

/**
 * Vitest moves `vi.mock` above the imports, so the holder must be hoisted too for its factory to
 * reach it.
 */
const phone = vi.hoisted(() => ({}) as { current: FakePhone })
vi.mock('@/platform/bridge', async () => {
  const { FakePhone } = await import('@/platform/fake-phone')
  phone.current = new FakePhone()
  return phone.current.bridge
})

/**
 * Deliberately untidy: a numeric id, a repeated method and an unknown one, which parsing has to
 * clean up.
 */
const template = {
  id: 7,
  key: 'card',
  sceneKey: 'voice_memo',
  outputKind: 'video',
  methods: ['save', 'save', 'fax', 'qq'],
  enabled: true,
}
/**
 * The blank first caption is allowed, because one line with text suffices.
 */
const compose = {
  avatarUrl: '',
  peerName: '林夏',
  audioUrl: '/a.wav',
  captionLines: ['', '晚安'],
  durationSec: 3,
}
const plugin = {
  getCapabilities: async () => ({ canCompose: true }),
  startCompose: vi.fn(async () => undefined),
  cancelCompose: vi.fn(async () => undefined),
  saveToAlbum: vi.fn(async () => undefined),
  saveImageFromUrl: vi.fn(),
}
const requests = vi.fn<typeof fetch>()

beforeEach(() => {
  vi.clearAllMocks()
  phone.current.become('ios', { ShareMedia: plugin })
  requests.mockImplementation(async () => Response.json({ templates: [template] }))
  vi.stubGlobal('fetch', requests)
  // Share requests throw `share_unauthorized` without an access token.
  setAuthSession({ accessToken: 't', userId: 'u' })
  // Vitest runs the returned function after each test.
  return () => {
    setAuthSession(null)
    vi.unstubAllGlobals()
  }
})

/**
 * Waits on a real timer, which lets the pending promise chains and Vue's updates finish first.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 5))
const text = () => document.querySelector('.cw-share')?.textContent ?? ''
const tell = async (event: string, data: object) => {
  phone.current.emit('ShareMedia', event, data)
  await settled()
}

test('only templates that this client can use are read', () => {
  const [read, ...more] = parseShareTemplates({
    templates: [
      { ...template, enabled: 'true' },
      { ...template, outputKind: 'gif' },
      { ...template, sceneKey: 'letter' },
      { ...template, key: '' },
      null,
    ],
  })
  // Only the first entry survives. Its `enabled` is the string 'true', which isn't `true`, so it
  // is read as disabled.
  expect([read, more]).toEqual([{ ...template, id: '7', methods: ['save', 'qq'], enabled: false }, []])
  expect(findShareTemplateForScene([read!], 'voice_memo')).toBeNull()
  expect(parseShareTemplates('templates')).toEqual([])
})

test('a voice memo becomes a video, which is saved once and told', async () => {
  const sheet = mount(CwShareSheet, { attachTo: document.body })
  openShareSession({ sceneKey: 'voice_memo', sourceId: 'm1', compose })
  openShareSession({ sceneKey: 'voice_memo', sourceId: 'm2', compose })
  // While m1 is open only one request can wait, so m3 replaces m2, which is never shown. Its blank
  // caption makes it invalid on purpose.
  openShareSession({ sceneKey: 'voice_memo', sourceId: 'm3', compose: { ...compose, captionLines: [' '] } })
  await settled()
  expect(plugin.startCompose).toHaveBeenCalledWith({ ...compose, templateKey: 'card' })
  await tell('composeProgress', { percent: 41.6 })
  // An unreadable percent is dropped, so the text stays at the 42% rounded from 41.6.
  await tell('composeProgress', { percent: 'x' })
  expect(text()).toContain('视频生成中 42%')
  // The spaces around the path must be gone when it is saved below.
  await tell('composeDone', { videoPath: ' /v.mp4 ' })
  document.querySelector<HTMLElement>('.cw-share .cw-button')?.click()
  await settled()
  expect(plugin.saveToAlbum).toHaveBeenCalledWith({ videoPath: '/v.mp4' })
  // The invalid m3 fails before it asks for templates, so the last request is still the share
  // event of m1.
  const event = JSON.parse(String(requests.mock.lastCall?.[1]?.body))
  expect(event).toMatchObject({ templateKey: 'card', sourceId: 'm1', method: 'save' })
  expect(globalToast.message).toBe('已保存')

  // Saving closed m1, which brought up the waiting m3.
  expect(shareSession.value?.sourceId).toBe('m3')
  expect(text()).toContain('这条留言还不能分享')
  expect(text()).not.toContain('保存到相册')
  closeShareSession()
  openShareSession({ sceneKey: 'voice_memo', sourceId: 'm4', compose })
  await settled()
  // Closing m4 while it is being composed must cancel it on the phone.
  closeShareSession()
  await settled()
  // Once, for m4 alone: m1 had already finished and m3 never began.
  expect(plugin.cancelCompose).toHaveBeenCalledTimes(1)
  // A late failure of the closed session must not reach the sheet.
  await tell('composeFailed', { code: '' })
  expect(text()).not.toContain('视频生成失败')
  sheet.unmount()
})

test('a picture goes to the album, or is downloaded where the phone has none', async () => {
  // Keeps the test environment from navigating and records which links were followed.
  const follow = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => undefined)
  await expect(saveImageToAlbum('http://elsewhere.test/a.jpg')).rejects.toThrow('invalid_image_url')
  await expect(saveImageToAlbum(' ')).rejects.toThrow('invalid_image_url')
  // Both addresses must be refused before the phone is asked.
  expect(plugin.saveImageFromUrl).not.toHaveBeenCalled()

  plugin.saveImageFromUrl.mockResolvedValueOnce({ saved: true })
  expect(await saveImageToAlbum('https://a.test/a.jpg', { explicitMark: false })).toBe('album')
  expect(plugin.saveImageFromUrl).toHaveBeenCalledWith({ url: 'https://a.test/a.jpg', explicitMark: false })
  plugin.saveImageFromUrl.mockResolvedValueOnce({ saved: false })
  // A refusal by the phone is an error and must not fall back to a download.
  await expect(saveImageToAlbum('/media/a.jpg')).rejects.toThrow('image_save_failed')
  // The rejection is a plain object, not an `Error`, so the missing function has to be recognised
  // by its code.
  plugin.saveImageFromUrl.mockRejectedValueOnce({ code: 'UNIMPLEMENTED' })
  expect(await saveImageToAlbum('/media/a.jpg')).toBe('download')
  // Just the fallback above followed a link.
  expect(follow).toHaveBeenCalledTimes(1)

  const jpeg = new Blob(['x'], { type: 'image/jpeg' })
  await downloadImageBlob(async () => jpeg, 'Ta的照片')
  // The extension comes from the blob's type, with jpeg shortened to jpg.
  expect(follow.mock.contexts.at(-1)).toMatchObject({ download: 'Ta的照片.jpg' })
  const note = new Blob(['x'], { type: 'text/plain' })
  await expect(downloadImageBlob(async () => note, 'x')).rejects.toThrow('invalid_image_download')
})

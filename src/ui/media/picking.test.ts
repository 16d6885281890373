/*
 * Drives `pickImage` and `pickImages` through a browser, an Android phone and an iPhone, all
 * played by one `FakePhone` behind the mocked bridge. Each test first says what the phone is,
 * starts a pick without awaiting it, acts as the user, and then awaits the result. Compression is
 * replaced by a stub, so the tests check names, types, limits and errors, not pixels.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import type { FakePhone } from '@/platform/fake-phone'
import { tryHandleInnerBack } from '@/shell/navigation/back-interceptors'
import { checkPickCount } from './check-pick-count'
import CwImageSourcePromptHost from './CwImageSourcePromptHost.vue'
import { imagePickErrorText } from './image-pick-error-text'
import { imageSourcePromptState, promptImageSource, resolveImageSourcePrompt } from './image-source-prompt'
import { pickImage } from './pick-image'
import { pickImages } from './pick-images'

/**
 * `vi.mock` is moved above the imports, so the object its factory writes to has to be hoisted as
 * well.
 */
const phone = vi.hoisted(() => ({}) as { current: FakePhone })
vi.mock('@/platform/bridge', async () => {
  const { FakePhone } = await import('@/platform/fake-phone')
  phone.current = new FakePhone()
  return phone.current.bridge
})
vi.mock('./compress-image', () => ({
  async compressImageToTarget(file: File) {
    // A name that starts with "bad" stands for a picture that can't be decoded; others pass
    // through with their bytes unchanged.
    if (file.name.startsWith('bad')) throw new Error(`${file.name} unreadable`)
    return { blob: file }
  },
}))

const photo = (name: string, type = 'image/png') => new File(['x'], name, { type })
const names = (files: File[]) => files.map(({ name }) => name)

beforeEach(() => {
  // The phone is shared by the tests, so each one starts again as a plain browser.
  phone.current.become('web')
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(new Blob(['x'])))
})

/** What the user does in the browser's file dialog. */
function choose(...files: File[]): void {
  const input = document.querySelector<HTMLInputElement>('input[type=file]')!
  // A script can't fill `files` with a plain array, so the property is redefined on this one
  // input.
  Object.defineProperty(input, 'files', { value: files })
  input.dispatchEvent(new Event(files.length ? 'change' : 'cancel'))
}

test('in a browser, cancelling gives nothing, however late, and no input stays behind', async () => {
  const one = pickImage()
  // Runs in the same tick as the call above, so the input has to be in the document before
  // `pickImage` first waits.
  choose()
  expect(await one).toBeNull()
  const several = pickImages()
  choose()
  expect(await several).toEqual([])
  const gif = pickImage({ preserveAnimatedGifs: true })
  choose(photo('a.gif', 'image/gif'))
  // The name stays `a.gif` because the GIF skips the conversion; without the option, the one below
  // turns into a JPEG.
  expect(await gif).toMatchObject({ name: 'a.gif' })
  const jpeg = pickImage()
  // Focus returns to the window before the file arrives. The pick must still be open 400 ms later
  // and take the late choice.
  window.dispatchEvent(new Event('focus'))
  await new Promise((resolve) => setTimeout(resolve, 400))
  choose(photo('late.gif', 'image/gif'))
  expect(await jpeg).toMatchObject({ name: 'late.jpg', type: 'image/jpeg' })
  expect(document.querySelector('input')).toBeNull()
})

test('too many pictures are refused or cut off', async () => {
  const many = Array.from({ length: 16 }, (_, at) => photo(`${at}.png`))
  const refused = pickImages({ limit: 3 })
  choose(...many)
  const error = await refused.catch((reason: unknown) => reason)
  expect(imagePickErrorText(error)).toBe('本次最多还能选择 3 张图片')
  const cut = pickImages({ limit: 20, truncateToLimit: true })
  choose(...many)
  // A limit of 20 is lowered to 14, and the 16 pictures are cut to that.
  expect(await cut).toHaveLength(14)
  // A limit of 0 counts as 1, which the error text shows.
  expect(checkPickCount(many, 0)).toMatchObject({ ok: false, error: expect.stringContaining(' 1 ') })
})

test('an Android phone asks in the app where a picture comes from, one question at a time', async () => {
  const getPhoto = vi.fn(async ({ source }: { source: string }) => ({ webPath: source, format: 'png' }))
  phone.current.become('android', { Camera: { getPhoto } })
  const host = mount(CwImageSourcePromptHost, { attachTo: document.body })
  const tap = async (text: string) => {
    // Vue takes no click in the same millisecond in which it drew the button.
    await new Promise((resolve) => setTimeout(resolve, 5))
    const buttons = [...document.querySelectorAll('button')]
    buttons.find((button) => button.textContent?.trim() === text)?.click()
    await nextTick()
  }
  // All three ask at once. The prompts queue up, and each answer below settles the oldest open
  // one.
  const first = pickImage()
  const second = promptImageSource({ title: '换照片', extra: { key: 'generate', text: '生成照片' } })
  const third = pickImage()
  await tap('拍照')
  // The camera reported png, but normalizing gives the name a `.jpg` ending.
  expect(await first).toMatchObject({ name: 'capture.jpg' })
  expect(getPhoto).toHaveBeenLastCalledWith(expect.objectContaining({ source: 'CAMERA', quality: 90 }))
  expect(imageSourcePromptState).toMatchObject({ open: true, title: '换照片' })
  await tap('生成照片')
  expect(await second).toBe('generate')
  await nextTick()
  // The back gesture closes the open question and counts as a cancel, so the third pick gives
  // null.
  expect(tryHandleInnerBack()).toBe(true)
  expect(await third).toBeNull()
  expect(imageSourcePromptState).toMatchObject({ open: false, title: '选择图片来源', extraKey: '' })
  // An answer with no question open must do nothing and not throw.
  resolveImageSourcePrompt('library')
  host.unmount()
})

test('on a phone a cancel is no error, and a refused permission is one', async () => {
  const reject = (message: string) => () => Promise.reject(new Error(message))
  phone.current.become('ios', { Camera: { getPhoto: reject('User cancelled photos app') } })
  expect(await pickImage()).toBeNull()
  // This text matches both the cancel and the refusal pattern; the refusal wins, so the error
  // reaches the caller.
  phone.current.become('ios', { Camera: { getPhoto: reject('Cancelled: user denied access to photos') } })
  await expect(pickImage()).rejects.toThrow('denied access')
  phone.current.become('android', { Camera: { chooseFromGallery: reject('cancelled') } })
  expect(await pickImages()).toEqual([])
})

test('an iPhone keeps the pictures that can be read', async () => {
  const pick = async (...picked: string[]) => {
    phone.current.become('ios', {
      NativeMediaPicker: {
        pickImagesFromLibrary: () => ({ files: picked.map((filename) => ({ path: filename, filename })) }),
        // The first chunk is also the last, so every file is read in one call.
        readTempFileChunk: () => ({ base64: btoa('x'), eof: true }),
        deleteTempFile: async () => undefined,
      },
    })
    return names(await pickImages())
  }
  expect(await pick('a.heic', 'bad 1.heic', 'c.heic')).toEqual(['a.jpg', 'c.jpg'])
  // With no readable picture left, the list fails with the last error, not the first.
  await expect(pick('bad 1', 'bad 2')).rejects.toThrow('bad 2 unreadable')
})

// Server codes and empty errors become a general text, while messages already written for the user
// come through unchanged.
test.each([
  ['', '图片处理失败，请换一张图片'],
  [new Error('upload_failed: 500'), '图片处理失败，请换一张图片'],
  [new Error('尚未登录，无法上传'), '尚未登录，无法上传'],
  [new Error('battery_insufficient'), '小电池不足，无法识别多图朋友圈'],
  [new Error('最多选择图片'), '最多只能选择 9 张图片'],
  ['图片过大', '图片过大'],
])('%s reads %s', (error, text) => expect(imagePickErrorText(error)).toBe(text))

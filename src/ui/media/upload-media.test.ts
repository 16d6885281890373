/*
 * Checks what an upload sends and how its answers are read, with `fetch` replaced by a mock and a
 * signed-in session set before each test. The first test looks at the file name in the form, the
 * second at failed answers, deletion and the signed-out state.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setAuthSession } from '@/platform/auth-session'
import { deleteUploadedMedia, uploadMediaFile } from './upload-media'
import { uploadImage, uploadVoiceFile } from './upload-image'

const answer = vi.fn<typeof fetch>()
const stored = { objectKey: 'corvane/u/1.jpg', url: '/media/corvane/u/1.jpg' }
const file = (name = '', type = '') => new File(['x'], name, { type })

beforeEach(() => {
  // A new `Response` for each call, because a body can be read only once. The extra `more` shows
  // that nothing but the two known fields is returned.
  answer.mockReset().mockImplementation(async () => Response.json({ ...stored, more: 1 }))
  vi.stubGlobal('fetch', answer)
  setAuthSession({ accessToken: 'token', userId: 'u' })
  // Vitest runs a function returned from `beforeEach` as the cleanup after each test.
  return () => {
    setAuthSession(null)
    vi.unstubAllGlobals()
  }
})

// The type decides the extension: `voice.caf` sent as `Audio/mp4; codecs=x` becomes `voice.m4a`,
// and an empty type gives `jpg`.
test.each([
  ['voice.m4a', () => uploadMediaFile(file(), 'voice.caf', 'Audio/mp4; codecs=x')],
  ['image.webp', () => uploadMediaFile(file(), '', 'image/webp')],
  ['image.jpg', () => uploadMediaFile(file(), '.jpg', '')],
  ['a.b.png', () => uploadImage(file('a.b.png', 'image/png'))],
  ['anim.jpg', () => uploadImage(file('anim.gif', 'image/gif'))],
  ['cover.jpg', () => uploadImage(file(), 'cover')],
  ['wechat-voice.caf', () => uploadVoiceFile(file())],
])('a file is sent as %s', async (name, upload) => {
  expect(await upload()).toEqual(stored)
  const [url, init] = answer.mock.calls[0]!
  expect(String(url)).toMatch(/\/v1\/media\/upload$/)
  expect((init!.body as FormData).get('file')).toMatchObject({ name })
})

test('refusals and half answers are errors; what is already gone is deleted', async () => {
  await uploadMediaFile(file(), 'a', 'image/png', 'user-image-lens')
  expect(String(answer.mock.lastCall?.[0])).toMatch(/\?purpose=user-image-lens$/)

  answer.mockResolvedValueOnce(Response.json({ objectKey: 'k' }))
  await expect(uploadImage(file())).rejects.toThrow('upload_invalid_response')
  answer.mockResolvedValueOnce(new Response('full', { status: 507 }))
  await expect(uploadImage(file())).rejects.toThrow('upload_failed: 507 full')
  answer.mockResolvedValueOnce(new Response('', { status: 404 }))
  // A 404 means the object is already gone, so this must resolve.
  await deleteUploadedMedia('k')
  answer.mockResolvedValueOnce(new Response('no', { status: 500 }))
  await expect(deleteUploadedMedia('k')).rejects.toThrow('delete_media_failed: 500 no')

  setAuthSession(null)
  // Forgets the calls made so far, so that the last check counts only those made while signed out.
  answer.mockClear()
  await expect(uploadImage(file())).rejects.toThrow('尚未登录，无法上传')
  await expect(deleteUploadedMedia('k')).rejects.toThrow('尚未登录，无法删除上传文件')
  expect(answer).not.toHaveBeenCalled()
})

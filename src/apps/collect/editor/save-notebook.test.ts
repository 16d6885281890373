/*
 * Checks that saving a notebook uploads its new photos, sends their keys and cleans up after a
 * failure. Uploading and deleting are mocked, and each test supplies its own save. The form and
 * its File objects are shared by all tests, and the code under test remembers keys by File, so a
 * test that left keys behind would change the upload counts of a later one.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { UnansweredError } from '@/platform/call-outcome'
import { uploadImage } from '@/ui/media/upload-image'
import { deleteUploadedMedia } from '@/ui/media/upload-media'
import { newNotebookForm, notebookFormSnapshot, type PickedPhoto } from './notebook-form'
import { saveNotebookWithCoverPhotos } from './save-notebook'

vi.mock('@/ui/media/upload-image')
vi.mock('@/ui/media/upload-media')
const upload = vi.mocked(uploadImage)
// Clears the calls as well as the implementations, so each test has to set up uploads again.
afterEach(() => vi.resetAllMocks())

const photo = (id: string): PickedPhoto => ({
  id,
  kind: 'photo',
  slot: 'top-left',
  rotation: 3,
  objectKey: `local:${id}`,
  url: `blob:${id}`,
  cropX: 0.5,
  cropY: 0.5,
  file: new File([id], `${id}.jpg`),
})
const form = { ...newNotebookForm(' 雨天 '), layout: [photo('a'), photo('b')] }

test('a notebook is saved with its photos’ keys, and without their files', async () => {
  upload.mockImplementation(async ({ name }) => ({ objectKey: `key/${name}`, url: '' }))
  const save = vi.fn(async () => undefined)
  await saveNotebookWithCoverPhotos(form, save)
  // Drops the two fields that exist only in the editor; the rest must be sent unchanged apart from
  // the key.
  const { file: _file, url: _url, ...sent } = photo('a')
  expect(save).toHaveBeenCalledWith(
    expect.objectContaining({
      name: '雨天',
      coverLayout: [{ ...sent, objectKey: 'key/a.jpg' }, expect.objectContaining({ objectKey: 'key/b.jpg' })],
    }),
  )
})

test('a photo that was uploaded beside one that failed is taken back', async () => {
  upload.mockImplementation(async ({ name }) => {
    // Photo a fails while b goes through, so b's key is the one to take back and the notebook is
    // never sent.
    if (name === 'a.jpg') throw new Error('upload_failed')
    return { objectKey: `key/${name}`, url: '' }
  })
  const save = vi.fn()
  await expect(saveNotebookWithCoverPhotos(form, save)).rejects.toThrow('upload_failed')
  expect(save).not.toHaveBeenCalled()
  // The key comes first in the flattened calls; map also hands over the index and the array, which
  // the slice cuts off.
  expect(vi.mocked(deleteUploadedMedia).mock.calls.flat().slice(0, 1)).toEqual(['key/b.jpg'])
})

test('a save without an answer is sent again with the same photos; a refused one leaves none behind', async () => {
  upload.mockImplementation(async ({ name }) => ({ objectKey: `key/${name}`, url: '' }))
  // No answer means that the notebook may exist already, so its photos must stay.
  const save = vi.fn().mockRejectedValueOnce(new UnansweredError('late'))
  await expect(saveNotebookWithCoverPhotos(form, save)).rejects.toThrow()
  expect(deleteUploadedMedia).not.toHaveBeenCalled()
  // An error with a status counts as an answer, so this time the photos are deleted.
  save.mockRejectedValueOnce(Object.assign(new Error('full'), { status: 409 }))
  await expect(saveNotebookWithCoverPhotos(form, save)).rejects.toThrow('full')
  expect(save.mock.calls[1]).toEqual(save.mock.calls[0])
  // Two uploads over two saves show that the second try reused the keys; both were deleted only
  // after the refusal.
  expect([upload.mock.calls.length, vi.mocked(deleteUploadedMedia).mock.calls.length]).toEqual([2, 2])
})

test('only what would be saved makes a form differ', () => {
  // Differs in the spaces of the name, the order of the photos and one url, none of which is
  // saved.
  const same = { ...form, name: '雨天', layout: [photo('b'), { ...photo('a'), url: 'blob:other' }] }
  const changed = { ...form, layout: [{ ...photo('a'), rotation: 4 }, photo('b')] }
  // photo() makes a new File each time, stamped with the moment of its creation, so that stamp is
  // taken out.
  const snapshot = (given: typeof form) => notebookFormSnapshot(given).replace(/"lastModified":\d+/g, '')
  expect(snapshot(same)).toBe(snapshot(form))
  expect(snapshot(changed)).not.toBe(snapshot(form))
})

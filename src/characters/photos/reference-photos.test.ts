/*
 * Follows reference photos from the picked file to the stored list, with the REST client and the
 * picker mocked. Photos are single letters, so an order reads as a word such as 'abc'. The draft
 * comes first: limits, duplicates, failures and reloads. Then come the stored list with its
 * baseline, withdrawal after a review, and saving for a character just created.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { shallowRef } from 'vue'
import type { UploadedMedia } from '@/characters/data/characters-api'
import { pickImages } from '@/ui/media/pick-images'
import { applyReviewRevertedPhotos, reviewRevertTarget } from './review-withdrawal'
import { saveReferencePhotosAfterCreate } from './save-after-create'
import { useReferencePhotoDraft } from './use-reference-photo-draft'
import { useStoredReferencePhotos } from './use-stored-reference-photos'

/**
 * Hoisted because the mock factory below runs before the rest of the module.
 */
const rest = vi.hoisted(() => ({
  getReferencePhotoLimit: vi.fn(),
  uploadMediaWithPublicUrl: vi.fn(),
  listCharacterReferencePhotos: vi.fn(),
  replaceCharacterReferencePhotos: vi.fn(),
}))
vi.mock('@/core/root/use-characters-rest', () => ({ useCharactersRest: () => rest }))
vi.mock('@/ui/media/pick-images', () => ({ pickImages: vi.fn() }))

const photo = (objectKey: string): UploadedMedia => ({ objectKey, url: `/${objectKey}` })
const file = (name: string, type = 'image/png') => new File(['x'], name, { type })
const keysOf = (items: readonly UploadedMedia[]) => items.map(({ objectKey }) => objectKey).join('')

beforeEach(() => {
  vi.resetAllMocks()
  // An uploaded photo gets its file's name as key, so a file named `c` turns up as c.
  rest.uploadMediaWithPublicUrl.mockImplementation(async ({ name }: File) => photo(name))
})

async function draftOf(keys: string, photoMax: number) {
  const items = shallowRef([...keys].map(photo))
  let generation = 0
  rest.getReferencePhotoLimit.mockResolvedValue(photoMax)
  const draft = useReferencePhotoDraft({ items, generation: () => generation })
  await draft.load()
  // Raising the generation stands for a reload that happens while something is still under way.
  return { ...draft, reload: () => generation++ }
}

// In the first row 2 of 3 places are taken, so of c, d and e just c goes in. In the second, b is
// there already and c comes twice, so c and d are added once each. In the last two the failing
// file ends the run: b before it stays, and c after it is not tried.
test.each([
  ['fills only the free places', 'ab', 3, ['c', 'd', 'e'], 'abc', ''],
  ['skips a photo that is there already', 'ab', 4, ['b', 'c', 'c', 'd'], 'abcd', ''],
  ['keeps what came before a file that is no picture', 'a', 4, ['b', 'text', 'c'], 'ab', '请选择图片'],
  ['keeps what came before a failed upload', 'a', 4, ['b', 'broken', 'c'], 'ab', '照片上传失败'],
])('adding %s', async (_name, before, photoMax, names, after, text) => {
  const { items, error, addFiles, whenIdle } = await draftOf(before, photoMax)
  rest.uploadMediaWithPublicUrl.mockImplementation(async ({ name }: File) => {
    if (name === 'broken') throw new Error('offline')
    return photo(name)
  })
  // Undefined lets the default type `image/png` apply.
  const adding = addFiles(names.map((name) => file(name, name === 'text' ? 'text/plain' : undefined)))
  // Asked while the files are still being added: false tells a waiting screen that something went
  // wrong.
  expect(await whenIdle()).toBe(!text)
  await adding
  expect([keysOf(items.value), error.value]).toEqual([after, text])
  // With nothing under way any more the answer is true, even after a failure.
  expect(await whenIdle()).toBe(true)
})

test('the picker offers no more than there is room for, and a saving screen waits for it', async () => {
  const { items, pickMore, whenPicked, whenIdle } = await draftOf('ab', 3)
  vi.mocked(pickImages).mockResolvedValue([file('c')])
  // Not awaited, because `whenPicked` and `whenIdle` are what a saving screen has to wait with.
  void pickMore()
  await whenPicked()
  expect(await whenIdle()).toBe(true)
  // Three places less two photos leave a limit of 1.
  expect(pickImages).toHaveBeenCalledWith(expect.objectContaining({ limit: 1, truncateToLimit: true }))
  expect(keysOf(items.value)).toBe('abc')
})

test('an upload that a reload has overtaken changes nothing', async () => {
  const { items, uploading, error, addFiles, reload } = await draftOf('a', 4)
  const adding = addFiles([file('b')])
  // Comes before the upload has answered, so its result belongs to an older generation.
  reload()
  await adding
  expect([keysOf(items.value), uploading.value, error.value]).toEqual(['a', false, ''])
})

test('a photo is exchanged in its place, and never for one that is there already', async () => {
  const { items, error, replaceFile, reorder, remove } = await draftOf('abc', 4)
  // c is in the list already, so b stays and the user is told.
  await replaceFile('b', file('c'))
  expect([keysOf(items.value), error.value]).toEqual(['abc', '这张照片已经在里面'])
  await replaceFile('b', file('d'))
  // After b became d the list is 'adc'; moving the first photo to index 2 gives 'dca'. Index 3
  // lies past the end, so the next call does nothing.
  reorder(0, 2)
  reorder(0, 3)
  expect(keysOf(items.value)).toBe('dca')
  remove('c')
  expect(keysOf(items.value)).toBe('da')
})

test('a stored list is saved once it differs, and a refusal leaves the draft for another try', async () => {
  const stored = (keys: string) => ({ photoMax: 4, photos: [...keys].map(photo) })
  rest.listCharacterReferencePhotos.mockResolvedValue(stored('ab'))
  const photos = useStoredReferencePhotos({ characterId: () => 'p' })
  await photos.load()
  // Nothing differs from what was loaded: '' means success, and no request is sent.
  expect(await photos.save()).toBe('')
  expect(rest.replaceCharacterReferencePhotos).not.toHaveBeenCalled()

  photos.reorder(0, 1)
  // Refused once; the draft 'ba' survives, so the next save can send it again.
  rest.replaceCharacterReferencePhotos.mockRejectedValueOnce(new Error('object_key_not_owned'))
  expect(await photos.save()).toBe('有照片不能保存，请删掉后重试')
  rest.replaceCharacterReferencePhotos.mockResolvedValue(stored('ba'))
  expect(await photos.save()).toBe('')
  expect(rest.replaceCharacterReferencePhotos).toHaveBeenLastCalledWith('p', ['b', 'a'])

  await photos.addFiles([file('c')])
  // The server has lost b, while c was added here and never stored. So the draft 'bac' loses b and
  // keeps c.
  rest.listCharacterReferencePhotos.mockResolvedValue(stored('a'))
  await photos.takeOutWithdrawn()
  expect(keysOf(photos.items.value)).toBe('ac')
})

test('a review names its picture, and takes out only what was stored', () => {
  const notice = { characterId: ' p ', purpose: 'reference_photo' }
  // The padded id ' p ' still matches `p`.
  expect(reviewRevertTarget(notice, 'p')).toBe('reference_photo')
  expect(reviewRevertTarget(notice, 'q')).toBeNull()
  expect(reviewRevertTarget({ ...notice, purpose: 'wallpaper' }, 'p')).toBeNull()
  // The draft has a and new, and a and b were stored. The server now has b alone, so a leaves the
  // draft, while new stays because it was never stored. b had been taken out by the user and
  // doesn't come back, though it remains in the baseline.
  expect(applyReviewRevertedPhotos([photo('a'), photo('new')], ['a', 'b'], [photo('b')])).toEqual({
    items: [photo('new')],
    baseline: ['b'],
  })
})

test('photos of a new character are missing without an id or after a refusal, never by surprise', async () => {
  // Keeps the warnings about the missing photos out of the test output.
  vi.spyOn(console, 'warn').mockReturnValue()
  const replace = vi.fn().mockRejectedValue(new Error('offline'))
  // Without photos there is nothing to lose, so even a missing id counts as success.
  expect(await saveReferencePhotosAfterCreate(replace, '', [])).toBe(true)
  expect(await saveReferencePhotosAfterCreate(replace, '', ['a'])).toBe(false)
  expect(replace).not.toHaveBeenCalled()
  // The rejection becomes false rather than an error, as the character itself exists by then.
  expect(await saveReferencePhotosAfterCreate(replace, 'p', ['a'])).toBe(false)
})

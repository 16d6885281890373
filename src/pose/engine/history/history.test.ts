/*
 * Runs the history against an in-memory IndexedDB that the first import installs globally. The
 * tests share one database and the module's deleted flag, so their order matters.
 */
import 'fake-indexeddb/auto'
import { expect, it, vi } from 'vitest'
import { formatPhotoTime } from './format-photo-time'
import { deleteHistoryDatabase } from './history-database'
import { addPhoto, deleteHistoryPhoto, HISTORY_LIMIT, listHistoryPhotos } from './history-photos'
import { loadRefPhotos, saveRefPhoto } from './ref-photos'

const blob = new Blob(['photo'])
const thumb = new Blob(['thumb'])

it('keeps the newest photos, newest first', async () => {
  const add = (createdAt: number) => addPhoto({ blob, thumb, createdAt })
  // Adds 51 photos at once, with times 1000 to 1050. The thumbnail is passed in, so no image has
  // to be decoded.
  const photos = await Promise.all(Array.from({ length: HISTORY_LIMIT + 1 }, (_, i) => add(1000 + i)))
  expect(photos[0]).toMatchObject({ type: 'image/png', size: 5 })
  // Older than all that are kept, so its own trim removes it again and the list stays as it was.
  await add(1)

  const kept = await listHistoryPhotos()
  expect(kept.map((photo) => photo.createdAt)).toEqual(
    photos
      .slice(1)
      .map((photo) => photo.createdAt)
      .reverse(),
  )

  await deleteHistoryPhoto(kept[0]!.id)
  expect((await listHistoryPhotos())[0]?.id).toBe(kept[1]?.id)
})

it('remembers one picture of each person', async () => {
  await saveRefPhoto('A', blob)
  await saveRefPhoto('B', thumb)
  await saveRefPhoto('A', null)
  expect(await loadRefPhotos()).toEqual({ A: null, B: expect.anything() })
  // The cast gets past the compiler to reach the check at run time.
  await expect(saveRefPhoto('C' as 'A', blob)).rejects.toThrow('who must be A or B')
})

it('deletes everything once, and never stands in the way', async () => {
  await deleteHistoryDatabase()
  // Listing opens the database anew, which creates empty stores.
  expect(await listHistoryPhotos()).toEqual([])
  const remove = vi.spyOn(indexedDB, 'deleteDatabase')
  await deleteHistoryDatabase()
  expect(remove).not.toHaveBeenCalled()
})

it('names the time in Shanghai', () => {
  expect(formatPhotoTime(Date.UTC(2026, 2, 9, 0, 5))).toBe('3月9日 08:05')
  // Shanghai is eight hours ahead of UTC, so 16:05 is already 00:05 of the next day.
  expect(formatPhotoTime(Date.UTC(2026, 2, 9, 16, 5))).toBe('3月10日 00:05')
})

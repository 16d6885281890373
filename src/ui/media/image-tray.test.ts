/*
 * Runs the tray against a faked server and compares which object keys it asks to delete.
 */
import { expect, test, vi } from 'vitest'
import { createImageTray } from './image-tray'

/**
 * Hoisted because `vi.mock` is moved above the imports and needs this object by then.
 */
const server = vi.hoisted(() => ({ deleteUploadedMedia: vi.fn(async () => undefined) }))
vi.mock('./upload-media', () => server)
vi.mock('./upload-image', () => ({
  uploadImage: async ({ name }: File) => ({ objectKey: name, url: `/media/${name}` }),
}))

test('a picture that is taken out or given up leaves the server, one that was sent stays', async () => {
  const tray = createImageTray({ most: 4 })
  const add = (...names: string[]) => tray.add(names.map((name) => new File(['x'], name)))
  await add('sent')
  tray.clear()
  expect(server.deleteUploadedMedia).not.toHaveBeenCalled()

  await add('out', 'dropped')
  tray.remove(tray.images.value[0]!.id)
  // Not awaited, so `discard` meets it without an upload; its deletion follows once the upload
  // ends, hence last.
  const late = add('late')
  tray.discard()
  await late
  expect(server.deleteUploadedMedia.mock.calls).toEqual([['out'], ['dropped'], ['late']])
  expect(tray.images.value).toEqual([])
})

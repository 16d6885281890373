/*
 * Serves the photo record from this device's history store and opens photos in a viewer loaded on
 * demand. Blobs need object URLs to be shown, and these hold memory until revoked, so the list and
 * each viewer keep a set of their own. Reading takes time, so `load` and `open` check after the
 * wait whether the shelf has been released.
 */
import { deleteHistoryPhoto, listHistoryPhotos } from '@/pose/engine/history/history-photos'
import type { PhotoShelf } from './photo-shelf'

interface LocalShelfOptions {
  shareOrDownload(blob: Blob, fileName: string): void | Promise<void>
  hideToast(): void
}

/** Addresses for blobs that are given back together. */
function createBlobUrls() {
  let urls: string[] = []
  return {
    of(blob: Blob): string {
      const url = URL.createObjectURL(blob)
      urls.push(url)
      return url
    },
    revoke(): void {
      urls.forEach((url) => URL.revokeObjectURL(url))
      urls = []
    },
  }
}

/** Photos that stay on this device, with a viewer of their own. */
export function createLocalShelf({ shareOrDownload, hideToast }: LocalShelfOptions): PhotoShelf {
  const thumbs = createBlobUrls()
  let viewer: { close(): void } | null = null
  let isReleased = false

  return {
    async load() {
      const photos = await listHistoryPhotos()
      // The old thumbnails are given back only once the new list has been read, so the rows on
      // screen keep their addresses if reading fails.
      thumbs.revoke()
      // After a release nobody would revoke new URLs, so none are made.
      if (isReleased) return { photos: [], next: null }
      return {
        photos: photos.map(({ id, createdAt, thumb, blob }) => ({
          id,
          createdAt,
          thumbUrl: thumbs.of(thumb ?? blob),
        })),
        next: null,
      }
    },
    async open(id) {
      viewer?.close()
      const [photos, { openPhotoPreview }] = await Promise.all([
        listHistoryPhotos(),
        import('../preview/open-photo-preview'),
      ])
      // An id that isn't stored falls back to the first photo listed; an empty store opens
      // nothing.
      const first = photos.find((photo) => photo.id === id) ?? photos[0]
      if (isReleased || !first) return
      // Another `open` may have put up its viewer during the wait.
      viewer?.close()
      hideToast()
      const urls = createBlobUrls()
      viewer = openPhotoPreview({
        items: photos.map((photo) => ({ id: photo.id, src: urls.of(photo.blob) })),
        currentId: first.id,
        onSave(shownId) {
          const shown = photos.find((photo) => photo.id === shownId)
          if (shown) void shareOrDownload(shown.blob, `梦女合照-${shown.id}.png`)
        },
        onClose() {
          viewer = null
          // Only this viewer's URLs; the list's thumbnails stay valid.
          urls.revoke()
        },
      })
    },
    remove: deleteHistoryPhoto,
    release() {
      isReleased = true
      viewer?.close()
      thumbs.revoke()
    },
  }
}

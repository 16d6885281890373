import type { HistoryCursor, HistoryPhoto, PhotoHistorySource } from '@/pose/composer/mount-types'
import { trimmedText } from '@/platform/read-values'

export interface ShelfPhoto {
  id: string
  /** Epoch milliseconds or ISO time. */
  createdAt: number | string
  thumbUrl: string
}

/** Where the finished photos are: with the host, or on this device. */
export interface PhotoShelf {
  /** The first page begins everything anew. */
  load(cursor: HistoryCursor | null): Promise<{ photos: ShelfPhoto[]; next: HistoryCursor | null }>
  open(id: string): void | Promise<void>
  /** Only where photos can be deleted. */
  remove?(id: string): Promise<void>
  release(): void
}

export function createHostShelf(source: PhotoHistorySource): PhotoShelf {
  let loaded: HistoryPhoto[] = []
  return {
    async load(cursor) {
      const page = await source.list({ cursor })
      loaded = cursor ? [...loaded, ...page.photos] : page.photos
      const [createdAt, id] = [trimmedText(page.nextCreatedAt), trimmedText(page.nextId)]
      return { photos: page.photos, next: createdAt && id ? { createdAt, id } : null }
    },
    open: (id) => source.open(id, loaded),
    release: () => undefined,
  }
}

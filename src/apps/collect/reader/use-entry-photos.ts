/*
 * Collects an entry's images for viewing at full screen and picks the one that was pressed. Ids
 * are the positions in the list, as text.
 */
import { ref, shallowRef } from 'vue'
import type { CollectItem, CollectItemMedia } from '../data/collect-records'

/** The photos of an entry, one of them filling the screen. */
export function useEntryPhotos() {
  const photos = shallowRef<{ id: string; src: string }[]>([])
  const currentId = ref('')
  return {
    photos,
    currentId,
    open(item: CollectItem | undefined, url: string, pressed: CollectItemMedia): void {
      const own = (item?.media ?? []).filter(({ kind, url: source }) => kind === 'image' && source)
      // Without a usable image of its own, the entry shows just the pressed url.
      const sources = own.length ? own.map(({ url: source }) => source ?? '') : [url]
      photos.value = sources.map((src, index) => ({ id: String(index), src }))
      const byKey = own.findIndex(({ objectKey }) => objectKey === pressed.objectKey)
      // Matches by object key, then by url; if neither is found, -1 becomes 0 and the first photo
      // opens.
      currentId.value = String(Math.max(0, byKey >= 0 ? byKey : sources.indexOf(url)))
    },
    close(): void {
      photos.value = []
      currentId.value = ''
    },
  }
}

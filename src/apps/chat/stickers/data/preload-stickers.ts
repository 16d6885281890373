/*
 * Starts loading sticker pictures through image objects that are never shown, and remembers each
 * address so it is requested this way only once.
 */
import { packs, STANDALONE_TAB, standaloneStickers } from './sticker-state'

const BATCH = 12
const preloaded = new Set<string>()

/** Has the pictures of a tab ready before they are looked at. */
export function prefetchStickerTab(tabKey: string, limit = BATCH): void {
  const stickers =
    tabKey === STANDALONE_TAB
      ? standaloneStickers.value
      : (packs.value.find(({ id }) => id === tabKey)?.items.map(({ sticker }) => sticker) ?? [])
  const fresh = new Set(stickers.map(({ imageUrl }) => imageUrl).filter((url) => !preloaded.has(url)))
  // The limit counts only new addresses, so a second call for the same tab goes on with the next
  // 12.
  for (const url of [...fresh].slice(0, limit)) {
    preloaded.add(url)
    const image = new Image()
    image.decoding = 'async'
    image.src = url
  }
}

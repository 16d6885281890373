import type { StickerPackItem, Sticker } from '../data/sticker-records'
import { STANDALONE_TAB } from '../data/sticker-state'

/** The favourites first, then every pack once. */
export function stickerTabOrder(packIds: readonly string[]): string[] {
  return [...new Set([STANDALONE_TAB, ...packIds.map((id) => id.trim()).filter(Boolean)])]
}

/** The tab that a swipe leads to; the active one at either end. */
export function neighbourStickerTab(
  order: readonly string[],
  active: string,
  direction: 'left' | 'right',
): string {
  const at = Math.max(0, order.indexOf(active))
  return order[direction === 'left' ? at + 1 : at - 1] ?? active
}

export function standaloneItems(stickers: readonly Sticker[]): StickerPackItem[] {
  return stickers.map((sticker, sortOrder) => ({
    id: `standalone:${sticker.id}`,
    packId: '',
    stickerId: sticker.id,
    sortOrder,
    sticker,
  }))
}

import type { PickedSticker } from '../crop/normalize-picked-sticker'
import { isStickerCaption, PACK_STICKER_LIMIT } from '../data/sticker-limits'
import type { StickerPack } from '../data/sticker-records'
import type { ObjectUrls } from './use-object-urls'

export interface StickerPackEditorItem {
  clientId: string
  /** Only of a sticker that is already in the pack. */
  stickerId?: string
  /** What is uploaded, and as it was picked: every cut begins with that. */
  file?: File
  rawFile?: File
  previewUrl: string
  /** The address that this item owns. */
  blobUrl?: string
  semanticText: string
  width: number | null
  height: number | null
  fileSize?: number
  isAnimated: boolean
}

export function itemsOfPack(pack: StickerPack): StickerPackEditorItem[] {
  return pack.items.map(({ stickerId, sticker }) => ({
    clientId: stickerId,
    stickerId,
    previewUrl: sticker.imageUrl,
    semanticText: sticker.semanticText,
    width: sticker.width,
    height: sticker.height,
    isAnimated: sticker.isAnimated,
  }))
}

export const pickedFields = ({ file, width, height, isAnimated }: PickedSticker, url: string) => ({
  file,
  previewUrl: url,
  blobUrl: url,
  width,
  height,
  fileSize: file.size,
  isAnimated,
})

/** A picked one, in a page built anew. */
export function withPreview(item: StickerPackEditorItem, urls: ObjectUrls): StickerPackEditorItem {
  const url = item.file ? urls.make(item.file) : item.previewUrl
  return { ...item, previewUrl: url, blobUrl: url }
}

export function canSaveItems(items: readonly StickerPackEditorItem[]): boolean {
  return (
    items.length > 0 &&
    items.length <= PACK_STICKER_LIMIT &&
    items.every(({ stickerId, semanticText }) => stickerId || isStickerCaption(semanticText))
  )
}

/** The first number that none of the user's packs has. */
export function defaultPackTitle(titles: readonly string[]): string {
  const taken = new Set(titles)
  const names = Array.from({ length: 99 }, (_, at) => `表情包#${at + 1}`)
  return names.find((name) => !taken.has(name)) ?? names[0]!
}

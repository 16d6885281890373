/*
 * Defines the sticker and pack records and reads them out of untyped server data. A pack reads its
 * items through `normalizeItem`, which reads the sticker inside through `normalizeSticker`. Each
 * reader gives null when a field it cannot do without is missing, and `eachOf` drops those nulls,
 * so one bad entry does not cost the rest of its list.
 */
import { isDictionary, trimmedText } from '@/platform/read-values'

export interface Sticker {
  id: string
  title: string
  /** What the sticker says; the body of the message that it is sent as. */
  semanticText: string
  imageUrl: string
  mimeType: string | null
  width: number | null
  height: number | null
  isAnimated: boolean
}

export interface StickerPackItem {
  id: string
  packId: string
  stickerId: string
  sortOrder: number
  sticker: Sticker
}

export interface StickerPack {
  id: string
  title: string
  description: string
  coverStickerId: string | null
  sortOrder: number
  creatorType: 'official' | 'user'
  enabled: boolean
  items: StickerPackItem[]
}

export interface NewStickerInput {
  semanticText: string
  imageUrl: string
  objectKey: string
  mimeType: string
  width: number
  height: number
  fileSize: number
  isAnimated: boolean
}

export interface StickerPackInput {
  title: string
  /** In the order in which they shall stand. */
  stickers: ({ stickerId: string } | NewStickerInput)[]
}

/**
 * Nothing is converted: the string "120" gives null, not 120.
 */
const numberIn = (value: unknown): number | null => (typeof value === 'number' ? value : null)

/**
 * `defaultId` serves a sticker inside a pack item, whose own id may be blank. Without one, a
 * sticker with no id is unreadable.
 */
export function normalizeSticker(value: unknown, defaultId = ''): Sticker | null {
  if (!isDictionary(value)) return null
  const id = trimmedText(value.id) || defaultId
  const semanticText = trimmedText(value.semanticText)
  const imageUrl = trimmedText(value.imageUrl)
  if (!id || !semanticText || !imageUrl) return null
  return {
    id,
    title: trimmedText(value.title) || semanticText,
    semanticText,
    imageUrl,
    mimeType: trimmedText(value.mimeType) || null,
    width: numberIn(value.width),
    height: numberIn(value.height),
    isAnimated: value.isAnimated === true,
  }
}

/** Whose pack it is follows from the list in which it came, whatever it says of itself. */
export function normalizeStickerPack(
  value: unknown,
  creatorType: StickerPack['creatorType'],
): StickerPack | null {
  if (!isDictionary(value)) return null
  const id = trimmedText(value.id)
  const title = trimmedText(value.title)
  if (!id || !title) return null
  // A pack counts as switched on unless `enabled` is exactly false, so a missing field means on.
  return {
    id,
    title,
    description: trimmedText(value.description),
    coverStickerId: trimmedText(value.coverStickerId) || null,
    sortOrder: numberIn(value.sortOrder) ?? 0,
    creatorType,
    enabled: value.enabled !== false,
    items: eachOf(value.items, (item) => normalizeItem(item, id)),
  }
}

/**
 * The item's `stickerId` is required and fills in for a blank id of the sticker inside. A blank
 * `packId` takes the id of the pack that is being read.
 */
function normalizeItem(value: unknown, packId: string): StickerPackItem | null {
  if (!isDictionary(value)) return null
  const stickerId = trimmedText(value.stickerId)
  const sticker = stickerId && normalizeSticker(value.sticker, stickerId)
  if (!sticker) return null
  return {
    id: trimmedText(value.id) || stickerId,
    packId: trimmedText(value.packId) || packId,
    stickerId,
    sortOrder: numberIn(value.sortOrder) ?? 0,
    sticker,
  }
}

/** What can be read of a server's list. */
export function eachOf<Item>(list: unknown, read: (value: unknown) => Item | null): Item[] {
  // `map` also hands `read` the index as a second argument. A reader with an optional second
  // parameter, such as `normalizeSticker`, must therefore be wrapped, or the index would become
  // its `defaultId`.
  return Array.isArray(list) ? list.map(read).filter((item) => item !== null) : []
}

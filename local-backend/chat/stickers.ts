import type { Backend } from '../context'
import { OFFICIAL_PACKS, type OfficialSticker } from '../people/official-stickers'

/** A sticker as the app gets it, in lists and in messages. */
export interface StickerRecord {
  id: string
  title: string
  semanticText: string
  imageUrl: string
  mimeType: string
  width: number
  height: number
  isAnimated: boolean
}

/** Stickers that users made themselves, by user. */
export const ownStickersIn = (backend: Backend) =>
  backend.state.slice<Record<string, StickerRecord[]>>('ownStickers', () => ({}))

export function officialStickerRecord({ id, semanticText, style }: OfficialSticker): StickerRecord {
  return {
    id,
    title: semanticText,
    semanticText,
    imageUrl: `/media/stickers/${id}.svg`,
    mimeType: 'image/svg+xml',
    width: 240,
    height: 240,
    isAnimated: style.animated === true,
  }
}

export function findSticker(backend: Backend, userId: string, stickerId: string): StickerRecord | null {
  const official = OFFICIAL_PACKS.flatMap(({ stickers }) => stickers).find(({ id }) => id === stickerId)
  if (official) return officialStickerRecord(official)
  return ownStickersIn(backend)[userId]?.find(({ id }) => id === stickerId) ?? null
}

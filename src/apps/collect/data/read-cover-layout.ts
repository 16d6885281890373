/*
 * Reads a cover's list of items and keeps those that are well formed, in the order they came. An
 * item is checked for slot and id first, then by the rules of its kind; one that fails is left out
 * without an error, and a value that isn't a list gives an empty cover.
 */
import { isDictionary, oneOf, trimmedText } from '@/platform/read-values'
import {
  COLLECT_STICKER_ASSET_IDS,
  COVER_SLOTS,
  TITLE_VARIANTS,
  type CollectCoverItem,
  type CoverSlot,
} from './collect-records'
import { optionalHexColor } from './hex-color'

type Json = Record<string, unknown>

/** The usable items of a cover, one to a slot. */
export function readCoverLayout(value: unknown): CollectCoverItem[] {
  const taken = new Set<CoverSlot>()
  return (Array.isArray(value) ? value : []).flatMap((raw: unknown) => {
    const slot = isDictionary(raw) && oneOf(COVER_SLOTS, raw.slot)
    if (!slot || taken.has(slot) || typeof raw.id !== 'string') return []
    const item = readItem(raw, { ...raw, id: raw.id, slot, rotation: rotationOf(raw.rotation) })
    if (!item) return []
    // The slot is taken only once the item has proved usable, so a broken item doesn't keep a
    // later good one out of the same slot.
    taken.add(slot)
    return [item]
  })
}

function readItem(raw: Json, common: Pick<CollectCoverItem, 'id' | 'slot' | 'rotation'>) {
  switch (raw.kind) {
    case 'title':
      return {
        ...common,
        kind: 'title',
        variant: oneOf(TITLE_VARIANTS, raw.variant) ?? 'paper',
        colorHex: optionalHexColor(raw.colorHex, '#FFF8DF'),
      } satisfies CollectCoverItem
    case 'sticker': {
      const assetId = oneOf(COLLECT_STICKER_ASSET_IDS, raw.assetId)
      const colorHex = optionalHexColor(raw.colorHex, '#C98F94')
      // An unknown asset gives an empty result, which the caller drops, as it does for a photo
      // without a key.
      return assetId && ({ ...common, kind: 'sticker', assetId, colorHex } satisfies CollectCoverItem)
    }
    case 'photo': {
      const objectKey = trimmedText(raw.objectKey)
      return (
        objectKey &&
        ({
          ...common,
          kind: 'photo',
          objectKey,
          url: trimmedText(raw.url) || null,
          cropX: cropOf(raw.cropX),
          cropY: cropOf(raw.cropY),
        } satisfies CollectCoverItem)
      )
    }
    default:
      return null
  }
}

function rotationOf(value: unknown): number {
  // Values out of range are not wrapped round: 179 stays, 180 becomes 0, and so does 12.5.
  return Number.isInteger(value) && Number(value) >= -180 && Number(value) <= 179 ? Number(value) : 0
}

function cropOf(value: unknown): number {
  // Numbers are held within 0 and 1, so 1.4 becomes 1; anything that isn't a finite number takes
  // the middle, 0.5.
  return Number.isFinite(value) ? Math.min(1, Math.max(0, Number(value))) : 0.5
}

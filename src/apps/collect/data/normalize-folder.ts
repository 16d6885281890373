/*
 * Makes a complete notebook out of whatever was sent, with a fallback for each known field that is
 * missing or unusable. The cover is read from its list of items; when that yields nothing, a cover
 * is built from the single-sticker fields. Both paths read those fields through the same helpers,
 * so the notebook's sticker fields and the cover built from them agree.
 */
import { isDictionary, oneOf, textOf, trimmedText } from '@/platform/read-values'
import {
  COLLECT_COVER_COLOR_HEX,
  COVER_STYLES,
  PAGE_STYLES,
  type CollectCoverItem,
  type CollectFolder,
  type CollectStickerAssetId,
  type CoverColor,
} from './collect-records'
import { normalizeCollectHexColor } from './hex-color'
import { readCoverLayout } from './read-cover-layout'

type Json = Record<string, unknown>

/** Covers once carried a single sticker; these are what stands for it today. */
const STICKER_OF_PRESET: Record<string, CollectStickerAssetId> = {
  daisy: 'camellia',
  ribbon: 'ribbon-lace',
  heart: 'wax-heart',
  sparkle: 'moon-stars',
  cloud: 'postage-dove',
  clover: 'berry-branch',
}
const PRESETS = Object.keys(STICKER_OF_PRESET)
const STICKER_POSITIONS = ['top-right', 'top-left', 'center', 'bottom-left', 'bottom-right'] as const
const COVER_COLORS = Object.keys(COLLECT_COVER_COLOR_HEX) as CoverColor[]

export const DEFAULT_PAGE_COLOR_HEX = '#FAF8F4'

const stickerPositionOf = (raw: Json) => oneOf(STICKER_POSITIONS, raw.coverStickerPosition) ?? 'top-right'
const presetOf = (raw: Json) => oneOf(PRESETS, raw.coverStickerPreset) ?? 'daisy'
/**
 * An own sticker needs both the kind 'custom' and a key that isn't blank. Otherwise this gives an
 * empty string, which the callers take as a sign to use the preset.
 */
const ownStickerKeyOf = (raw: Json) =>
  raw.coverStickerKind === 'custom' ? trimmedText(raw.coverStickerObjectKey) : ''

export function normalizeCollectFolder(value: unknown): CollectFolder {
  // Anything but an object counts as an empty one, so even null gives a full notebook with default
  // values.
  const raw: Json = isDictionary(value) ? value : {}
  const coverColor = oneOf(COVER_COLORS, raw.coverColor) ?? 'oat'
  const stickerKey = ownStickerKeyOf(raw)
  // The raw fields come first so that the checked values below overwrite them, while fields
  // unknown here are carried along.
  return {
    ...raw,
    id: textOf(raw.id),
    name: textOf(raw.name),
    isDefault: raw.isDefault === true,
    sortOrder: numberOf(raw.sortOrder),
    createdAt: textOf(raw.createdAt),
    itemCount: numberOf(raw.itemCount),
    coverStyle: oneOf(COVER_STYLES, raw.coverStyle) ?? 'linen',
    coverColor,
    coverColorHex: normalizeCollectHexColor(raw.coverColorHex, COLLECT_COVER_COLOR_HEX[coverColor]),
    coverLayout: normalizeCollectCoverLayout(raw),
    coverStickerKind: stickerKey ? 'custom' : 'builtin',
    coverStickerPreset: stickerKey ? null : presetOf(raw),
    coverStickerObjectKey: stickerKey || null,
    coverStickerUrl: stickerKey ? trimmedText(raw.coverStickerUrl) || null : null,
    coverStickerPosition: stickerPositionOf(raw),
    pageStyle: oneOf(PAGE_STYLES, raw.pageStyle) ?? 'plain',
    pageColorHex: normalizeCollectHexColor(raw.pageColorHex, DEFAULT_PAGE_COLOR_HEX),
  }
}

/** What lies on the cover of a notebook as the server sent it; never nothing. */
export function normalizeCollectCoverLayout(raw: Json): CollectCoverItem[] {
  const layout = readCoverLayout(raw.coverLayout)
  if (layout.length) return layout
  const title = { id: 'title', kind: 'title', rotation: 0, colorHex: null } as const
  // A default notebook gets its title alone, without a sticker.
  if (raw.isDefault === true) return [{ ...title, slot: 'center', variant: 'tape' }]

  const slot = stickerPositionOf(raw)
  const objectKey = ownStickerKeyOf(raw)
  // The title makes room for the sticker: with the sticker at 'center' it goes to 'top-center',
  // and with the sticker at 'top-right' it takes 'center'. The two never share a slot.
  return [
    { ...title, slot: slot === 'center' ? 'top-center' : 'center', variant: 'paper' },
    objectKey
      ? {
          id: 'legacy-photo',
          kind: 'photo',
          slot,
          rotation: -3,
          objectKey,
          url: trimmedText(raw.coverStickerUrl) || null,
          cropX: 0.5,
          cropY: 0.5,
        }
      : {
          id: 'legacy-sticker',
          kind: 'sticker',
          slot,
          rotation: 0,
          assetId: STICKER_OF_PRESET[presetOf(raw)] ?? 'camellia',
          colorHex: null,
        },
  ]
}

/**
 * Nothing is converted: the string '3' gives 0, as do NaN and a missing value.
 */
const numberOf = (value: unknown): number => (Number.isFinite(value) ? (value as number) : 0)

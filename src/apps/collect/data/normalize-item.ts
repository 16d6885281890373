/*
 * Makes a complete entry out of whatever was sent, so that readers needn't check for missing
 * fields. Texts become strings or null, characters are accepted only in pairs, and the look of the
 * entry gets a default for each unusable choice. The colours and the wallet snapshot are left to
 * their own normalizers.
 */
import { isDictionary, oneOf, textOf, trimmedText } from '@/platform/read-values'
import {
  COLLECT_STICKER_ASSET_IDS,
  ENTRY_STICKER_POSITIONS,
  TAPE_POSITIONS,
  TAPE_STYLES,
  type CollectItem,
  type CollectItemAppearance,
  type CollectItemMedia,
} from './collect-records'
import { normalizeCollectHexColor, optionalHexColor } from './hex-color'
import { normalizeWalletSnapshot } from './wallet-snapshot'

type Json = Record<string, unknown>

export function normalizeCollectItem(value: unknown): CollectItem {
  // Anything but an object is read as an empty one and gives an entry with empty texts, nulls and
  // the default look.
  const raw: Json = isDictionary(value) ? value : {}
  const related = pairOf(raw.relatedCharacterId, raw.relatedCharacterName)
  const audience = pairOf(raw.audienceCharacterId, raw.audienceCharacterName)
  // The raw fields come first so that the checked ones win over them. Of the media list only
  // members that aren't objects are dropped; the fields inside the others are not checked.
  return {
    ...raw,
    id: textOf(raw.id),
    folderId: textOf(raw.folderId),
    contentType: textOf(raw.contentType),
    sourceAppId: textOrNull(raw.sourceAppId),
    sourceKind: textOrNull(raw.sourceKind),
    sourceRef: textOf(raw.sourceRef),
    title: textOrNull(raw.title),
    bodyText: textOf(raw.bodyText),
    media: Array.isArray(raw.media) ? (raw.media.filter(isDictionary) as unknown as CollectItemMedia[]) : [],
    occurredAt: trimmedOrNull(raw.occurredAt),
    createdAt: textOf(raw.createdAt),
    zhTranslation: trimmedOrNull(raw.zhTranslation),
    hostItemId: trimmedOrNull(raw.hostItemId),
    parentCommentItemId: trimmedOrNull(raw.parentCommentItemId),
    parentCommentAuthorName: trimmedOrNull(raw.parentCommentAuthorName),
    relatedCharacterId: related.id,
    relatedCharacterName: related.name,
    audienceCharacterId: audience.id,
    audienceCharacterName: audience.name,
    appearance: normalizeCollectItemAppearance(raw.appearance),
    walletSnapshot: normalizeWalletSnapshot(raw.walletSnapshot),
  }
}

export function normalizeCollectItemAppearance(value: unknown): CollectItemAppearance {
  const raw: Json = isDictionary(value) ? value : {}
  // An unknown sticker becomes null, which means none, while its position still gets a default.
  // The sticker's colour may stay null, but a malformed one is replaced by the fallback.
  return {
    paperColorHex: normalizeCollectHexColor(raw.paperColorHex, '#FFFDF8'),
    tapeStyle: oneOf(TAPE_STYLES, raw.tapeStyle) ?? 'plain',
    tapeColorHex: normalizeCollectHexColor(raw.tapeColorHex, '#E8D8C2'),
    tapePosition: oneOf(TAPE_POSITIONS, raw.tapePosition) ?? 'top-center',
    stickerAssetId: oneOf(COLLECT_STICKER_ASSET_IDS, raw.stickerAssetId) ?? null,
    stickerColorHex: optionalHexColor(raw.stickerColorHex, '#C98F94'),
    stickerPosition: oneOf(ENTRY_STICKER_POSITIONS, raw.stickerPosition) ?? 'bottom-right',
  }
}

/** A character is named by both or not at all. */
function pairOf(id: unknown, name: unknown): { id: string | null; name: string | null } {
  // An id 'c1' with a blank name gives null for both, so no reader meets half a character.
  const pair = { id: trimmedText(id), name: trimmedText(name) }
  return pair.id && pair.name ? pair : { id: null, name: null }
}

/**
 * Keeps an empty or blank string as it is, whereas trimmedOrNull turns it into null.
 */
const textOrNull = (value: unknown): string | null => (typeof value === 'string' ? value : null)
const trimmedOrNull = (value: unknown): string | null => trimmedText(value) || null

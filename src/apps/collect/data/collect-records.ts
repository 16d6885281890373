/** The values that a notebook or an entry may hold; the first of a set stands in for one that isn't known. */
export const COVER_STYLES = ['linen', 'soft', 'spiral', 'elastic', 'kraft', 'gingham'] as const
/**
 * The keys are the colour names that a notebook may hold and give `CoverColor` its members; 'sage'
 * stands for #CDD8C4.
 */
export const COLLECT_COVER_COLOR_HEX = {
  oat: '#E2D3BC',
  butter: '#F5E7AE',
  blush: '#EBCACB',
  sage: '#CDD8C4',
  sky: '#C6DBE7',
  lilac: '#D8CDE5',
} as const
/**
 * A grid of three by three, row by row from the top left. The middle one is plain 'center', not
 * 'middle-center'.
 */
export const COVER_SLOTS = [
  'top-left',
  'top-center',
  'top-right',
  'middle-left',
  'center',
  'middle-right',
  'bottom-left',
  'bottom-center',
  'bottom-right',
] as const
export const TITLE_VARIANTS = ['paper', 'tape', 'plain', 'grid', 'ticket', 'ribbon'] as const
export const PAGE_STYLES = ['plain', 'lined', 'dots', 'grid'] as const
export const TAPE_STYLES = ['plain', 'grid', 'floral', 'text', 'torn'] as const
/**
 * Order matters at the front: moving another value to the first place changes what an unknown
 * position turns into.
 */
export const TAPE_POSITIONS = [
  'top-center',
  'top-left',
  'top-right',
  'bottom-left',
  'bottom-center',
  'bottom-right',
] as const
/**
 * Four corners only, without the centred places that tape has. 'bottom-right' leads and is
 * therefore the fallback.
 */
export const ENTRY_STICKER_POSITIONS = ['bottom-right', 'top-left', 'top-right', 'bottom-left'] as const

/** Shared by covers and entries. Ids are stored data and don't follow the pictures. */
export const COLLECT_STICKER_ASSET_IDS = [
  'camellia',
  'tulip',
  'lily',
  'forget-me-not',
  'ribbon-lace',
  'ribbon-velvet',
  'wax-heart',
  'postage-dove',
  'moon-stars',
  'berry-branch',
  'cream-bear',
  'blue-bird',
  'strawberry',
  'teacup',
  'little-house',
  'music-note',
  'corvane',
  'phone-charm',
  'wired-earbuds',
  'headphones',
  'handset',
  'chat-heart',
  'camera-mini',
  'battery-spark',
  'charging-cable',
  'signal-stars',
  'music-player',
  'message-envelope',
] as const

/**
 * This type and those below are derived from the lists, so a value added to a list is allowed by
 * the compiler as well, with no second place to edit.
 */
export type CoverStyle = (typeof COVER_STYLES)[number]
export type CoverColor = keyof typeof COLLECT_COVER_COLOR_HEX
export type CoverSlot = (typeof COVER_SLOTS)[number]
export type TitleVariant = (typeof TITLE_VARIANTS)[number]
export type PageStyle = (typeof PAGE_STYLES)[number]
export type CollectStickerAssetId = (typeof COLLECT_STICKER_ASSET_IDS)[number]

/**
 * What all three kinds on a cover have in common. The `kind` that each adds tells them apart.
 */
interface PlacedItem {
  id: string
  slot: CoverSlot
  /** Whole degrees, -180 to 179. */
  rotation: number
}

export interface CoverTitle extends PlacedItem {
  kind: 'title'
  variant: TitleVariant
  /** Null for the variant's own colour. */
  colorHex: string | null
}

export interface CoverSticker extends PlacedItem {
  kind: 'sticker'
  assetId: CollectStickerAssetId
  colorHex: string | null
}

export interface CoverPhoto extends PlacedItem {
  kind: 'photo'
  objectKey: string
  /**
   * May be null while `objectKey` is set, so a photo can be known without there being an address
   * to show it from.
   */
  url: string | null
  /** The point that stays in view, each from 0 to 1. */
  cropX: number
  cropY: number
}

/**
 * Checking `kind` narrows to one member: `variant` can be read only after 'title', `assetId` only
 * after 'sticker', and the crop only after 'photo'.
 */
export type CollectCoverItem = CoverTitle | CoverSticker | CoverPhoto

/** A notebook. Built only by `normalizeCollectFolder`. */
export interface CollectFolder {
  id: string
  name: string
  /** What is collected goes here unless the user picks another. */
  isDefault: boolean
  sortOrder: number
  createdAt: string
  itemCount: number
  coverStyle: CoverStyle
  coverColor: CoverColor
  coverColorHex: string
  coverLayout: CollectCoverItem[]
  coverStickerKind: 'builtin' | 'custom'
  coverStickerPreset: string | null
  coverStickerObjectKey: string | null
  coverStickerUrl: string | null
  /**
   * A plain string, unlike `slot` in the layout, so the compiler doesn't check the values compared
   * with it.
   */
  coverStickerPosition: string
  pageStyle: PageStyle
  pageColorHex: string
}

/**
 * The duration isn't tied to 'audio' by the type; a reader has to allow for audio without one.
 * `url` may be absent as well as null.
 */
export interface CollectItemMedia {
  kind: 'image' | 'audio'
  objectKey: string
  url?: string | null
  durationMs?: number
}

export interface CollectItemAppearance {
  paperColorHex: string
  tapeStyle: (typeof TAPE_STYLES)[number]
  tapeColorHex: string
  tapePosition: (typeof TAPE_POSITIONS)[number]
  stickerAssetId: CollectStickerAssetId | null
  stickerColorHex: string | null
  stickerPosition: (typeof ENTRY_STICKER_POSITIONS)[number]
}

/** Money of a chat, frozen when it was collected. Amounts are in cents. */
export interface WalletSnapshot {
  /**
   * A literal, so that a snapshot of another shape would need another number and could be told
   * apart.
   */
  version: 1
  kind: 'red_packet' | 'transfer'
  /**
   * An amount of 12.50 is held as 1250; divide by 100 only for display.
   */
  amount: number
  status: 'pending' | 'received' | 'refunded' | 'expired_refunded'
  statusText: string
  createdAt: string
  note?: string
  noteDisplayText?: string
  noteZh?: string
  senderName?: string
  receiverName?: string
  senderCharacterId?: string
  receiverCharacterId?: string
  /**
   * These times are optional whatever `status` says, so don't take one for granted because the
   * status suggests it.
   */
  acceptedAt?: string
  claimedAt?: string
  refundedAt?: string
}

/** An entry of a notebook, or a comment on one. Built only by `normalizeCollectItem`. */
export interface CollectItem {
  id: string
  folderId: string
  contentType: string
  sourceAppId: string | null
  sourceKind: string | null
  sourceRef: string
  title: string | null
  bodyText: string
  media: CollectItemMedia[]
  /**
   * Null when no time is known, whereas `createdAt` is a string in every entry.
   */
  occurredAt: string | null
  createdAt: string
  /**
   * Belongs to the present `bodyText`; when the body is edited, this has to be cleared along with
   * it.
   */
  zhTranslation: string | null
  /**
   * The entry that a comment hangs on. It decides whether a single comment joins the loaded
   * window, and deleting the host takes the comment along.
   */
  hostItemId: string | null
  parentCommentItemId: string | null
  parentCommentAuthorName: string | null
  relatedCharacterId: string | null
  relatedCharacterName: string | null
  audienceCharacterId: string | null
  audienceCharacterName: string | null
  appearance: CollectItemAppearance
  walletSnapshot: WalletSnapshot | null
}

/**
 * `items` holds the attached comments too, so its length may exceed the limit that was asked for.
 */
export interface CollectItemsPage {
  folder: CollectFolder
  items: CollectItem[]
  /**
   * Null for a missing or empty cursor. It is read apart from `hasMore`, so neither can be
   * inferred from the other.
   */
  nextCursor: string | null
  hasMore: boolean
}

export interface CollectCompanionResult {
  /**
   * 'idle' also stands in for any status that the client doesn't know.
   */
  status: 'ready' | 'pending' | 'failed' | 'idle'
  zhTranslation: string | null
}

export interface CollectMediaDescription {
  objectKey: string
  description: string
}

/**
 * Names the store, the command registration and the signals. The command types and the API paths
 * spell the same word out themselves and don't follow a change made here.
 */
export const COLLECT_APP_ID = 'radezazeravavu'

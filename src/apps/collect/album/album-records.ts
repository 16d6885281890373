import type { CollectItem, CollectItemMedia, WalletSnapshot } from '../data/collect-records'
import type { WalletDetailRow } from '../data/wallet-views'

/** How much a page holds. Heights are in units of 3.7 px, widths in characters. */
export interface AlbumPageMetrics {
  capacity: number
  textLineWidth: number
  commentTextLineWidth: number
  /** Where several entries share a page. */
  commentStackedTextLineWidth: number
  textLineUnits: number
  /** Room for the name of a dish on a receipt; without it each stands on one line. */
  dishNameWidth?: number
}

/** One piece of an entry on one page. */
export interface AlbumFragment extends Pick<
  CollectItem,
  | 'title'
  | 'occurredAt'
  | 'relatedCharacterName'
  | 'sourceAppId'
  | 'sourceKind'
  | 'appearance'
  | 'zhTranslation'
> {
  /** Unique in the album. */
  key: string
  kind: 'text' | 'image' | 'audio' | 'wallet'
  itemId: string
  partIndex: number
  /** Every piece but the entry's first. */
  continued: boolean
  showHeader: boolean
  units: number
  /** Of a text: what of the body it shows, the end exclusive. */
  text?: string
  sourceStart?: number
  sourceEnd?: number
  media?: CollectItemMedia
  walletSnapshot?: WalletSnapshot
  walletDetailRowKeys?: WalletDetailRow['key'][]
  /** Of a comment, as are the next three. */
  parentCommentItemId?: string | null
  parentCommentAuthorName?: string | null
  zhText?: string
  reservedTextLines?: number
}

/** With the place by which it is found again when everything is laid out anew. */
export interface AlbumPage {
  key: string
  index: number
  fragments: AlbumFragment[]
  usedUnits: number
  anchorItemId: string | null
  anchorSourceOffset: number | null
  anchorMediaKey: string | null
  anchorFragmentKey: string | null
}

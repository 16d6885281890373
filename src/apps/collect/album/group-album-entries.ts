/*
 * Folds the flat run of fragments on a page into entries, so that neighbouring pieces of one item
 * are shown as one. The first fragment of a run supplies the key and the shared fields; later ones
 * add themselves and their wallet rows.
 */
import type { WalletSnapshot } from '../data/collect-records'
import type { WalletDetailRow } from '../data/wallet-views'
import type { AlbumFragment } from './album-records'

/** What stands of one entry on one page. */
export interface AlbumEntry extends Pick<
  AlbumFragment,
  | 'itemId'
  | 'occurredAt'
  | 'relatedCharacterName'
  | 'sourceAppId'
  | 'sourceKind'
  | 'zhTranslation'
  | 'title'
  | 'continued'
  | 'appearance'
> {
  key: string
  parentCommentItemId: string | null
  parentCommentAuthorName: string | null
  visualVariant: number
  walletSnapshot: WalletSnapshot | null
  walletDetailRowKeys: WalletDetailRow['key'][]
  fragments: AlbumFragment[]
}

/**
 * Compares with the last entry alone, so the fragments have to come in page order: an item that
 * returns after another one starts a second entry.
 */
export function groupAlbumEntries(fragments: readonly AlbumFragment[]): AlbumEntry[] {
  const entries: AlbumEntry[] = []
  for (const fragment of fragments) {
    const last = entries.at(-1)
    if (last?.itemId === fragment.itemId) {
      last.fragments.push(fragment)
      last.walletDetailRowKeys.push(...(fragment.walletDetailRowKeys ?? []))
    } else entries.push(entryFrom(fragment))
  }
  return entries
}

/**
 * Copies the row keys, because the loop above goes on pushing into that array and must not change
 * the fragment.
 */
function entryFrom(fragment: AlbumFragment): AlbumEntry {
  const { itemId, occurredAt, relatedCharacterName, sourceAppId, sourceKind } = fragment
  const { zhTranslation, title, continued, appearance } = fragment
  return {
    key: `album-entry:${fragment.key}`,
    itemId,
    occurredAt,
    relatedCharacterName,
    sourceAppId,
    sourceKind,
    zhTranslation,
    title,
    continued,
    appearance,
    parentCommentItemId: fragment.parentCommentItemId || null,
    parentCommentAuthorName: fragment.parentCommentAuthorName || null,
    visualVariant: albumEntryVariant(itemId),
    walletSnapshot: fragment.walletSnapshot ?? null,
    walletDetailRowKeys: [...(fragment.walletDetailRowKeys ?? [])],
    fragments: [fragment],
  }
}

/** One of three looks, the same for the same entry. */
export function albumEntryVariant(itemId: string): number {
  // The unsigned shift keeps the hash from going negative, so the remainder is 0, 1 or 2: 'a'
  // gives 97 and look 1, 'ab' gives 97 * 31 + 98 = 3105 and look 0.
  let hash = 0
  for (const character of itemId) hash = (Math.imul(hash, 31) + character.charCodeAt(0)) >>> 0
  return hash % 3
}

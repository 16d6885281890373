/*
 * Runs through the hosts in order and has each one placed on shared sheets, followed at once by
 * its comments. The sheets carry the state: which page is open, how full it is and what stands on
 * it. What an item contains decides which placing function gets it, and the filled pages are
 * numbered at the end.
 */
import type { CollectItem } from '../data/collect-records'
import { compareCollectItems } from '../data/item-order'
import { isTarvoSourceApp } from '../data/receipt/receipt-text'
import { parseTarvoReceipt } from '../data/receipt/parse-receipt'
import { walletSnapshotOf } from '../data/wallet-views'
import { DEFAULT_ALBUM_PAGE_METRICS } from './album-metrics'
import type { AlbumPage, AlbumPageMetrics } from './album-records'
import { AlbumSheets } from './album-sheets'
import { splitHostsAndComments } from './comment-threads'
import { EntryWriter } from './entry-writer'
import { placeComment } from './place-comment'
import { placeReceipt, placeVoiceMemo, placeWallet, placeWords } from './place-entry'

const MAX_HOSTS = 4

/** Cuts a notebook's entries into pages. Heights are estimated: nothing is laid out for it. */
export function paginateAlbum(
  items: readonly CollectItem[],
  metrics: AlbumPageMetrics = DEFAULT_ALBUM_PAGE_METRICS,
): AlbumPage[] {
  const sheets = new AlbumSheets(metrics)
  const { hosts, commentsByHostId } = splitHostsAndComments(items)
  for (const host of hosts.sort(compareCollectItems)) {
    const hasImage = host.media.some(({ kind }) => kind === 'image')
    // Turning here moves the whole entry, words included; left to the placing code, just the photo
    // would go to a new page.
    if (sheets.hostCount >= MAX_HOSTS || (hasImage && sheets.hasImage)) sheets.turn()
    placeHost(sheets, host)
    for (const comment of (commentsByHostId.get(host.id) ?? []).sort(compareCollectItems)) {
      placeComment(sheets, comment)
    }
  }
  // Numbering follows the filter, so that index and key have no gaps where an empty page was
  // dropped.
  return sheets.pages
    .filter(({ fragments }) => fragments.length)
    .map((page, index) => ({ ...page, index, key: `album-page-${index}` }))
}

function placeHost(sheets: AlbumSheets, host: CollectItem): void {
  const writer = new EntryWriter(sheets, host)
  const snapshot = walletSnapshotOf(host)
  // The order matters: a wallet snapshot wins over the source kind, and a receipt that cannot be
  // parsed is placed as plain words.
  if (snapshot) placeWallet(sheets, writer, snapshot)
  else if (host.sourceKind === 'voice_memo') placeVoiceMemo(sheets, writer, host)
  else if (isTarvoSourceApp(host.sourceAppId) && parseTarvoReceipt(host.bodyText)) {
    placeReceipt(sheets, writer, host.bodyText)
  } else placeWords(sheets, writer, host)
}

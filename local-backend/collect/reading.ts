/*
 * Reads notebooks and entries out of the store and shapes them for the app. `readPage` narrows the
 * owner's entries to one folder, sorts them, cuts out a page by cursor and hands the rest of the
 * work to the two `ToWire` functions. Those add media addresses, and the one for entries also
 * takes the owner's ids out.
 */
import type { Backend } from '../context'
import { mediaUrl } from '../domains/media'
import { ApiFailure, isRecord } from '../http'
import { byTime, entriesOf, findFolder, type Entry, type Notebook, type Owner } from './records'

const MAX_PAGE = 100

export function folderToWire(backend: Backend, folder: Notebook): Record<string, unknown> {
  const { id, isDefault, sortOrder, createdAt, look } = folder
  const layout = Array.isArray(look.coverLayout) ? look.coverLayout.filter(isRecord) : []
  // `look` comes from the app and goes first, so that a stray `id` or `sortOrder` in it can't
  // replace the stored one.
  return {
    ...look,
    id,
    isDefault,
    sortOrder,
    createdAt,
    itemCount: entriesOf(backend, folder).filter((each) => each.folderId === id && !each.hostItemId).length,
    coverLayout: layout.map((item) =>
      typeof item.objectKey === 'string' ? { ...item, url: mediaUrl(item.objectKey) } : item,
    ),
  }
}

export function entryToWire({ userId: _user, account: _account, media, ...entry }: Entry) {
  return { ...entry, media: media.map((each) => ({ ...each, url: mediaUrl(each.objectKey) })) }
}

/** A page of a notebook, with the comments on its entries; a search finds comments by themselves. */
export function readPage(backend: Backend, owner: Owner, folderId: string, query: Record<string, string>) {
  const folder = findFolder(backend, owner, folderId)
  const all = entriesOf(backend, owner).filter((each) => each.folderId === folder.id)
  const isSearch = Boolean(query.q || query.occurredFrom || query.occurredTo)
  // Browsing lists hosts alone, as their comments travel separately. A search tests comments as
  // well and returns each match as an item of its own.
  const hosts = all.filter((each) => (isSearch ? isMeant(each, query) : !each.hostItemId)).sort(byTime)
  if (query.order && !['asc', 'desc'].includes(query.order)) {
    throw new ApiFailure(400, 'collection_order_invalid', '排序无效')
  }
  if (query.order === 'desc') hosts.reverse()

  // The cursor is the id of the last item already sent. Without one, -1 makes the slice start at
  // 0. An id that is no longer in the list is refused, as there is no place to go on from.
  const last = query.cursor ? hosts.findIndex(({ id }) => id === query.cursor) : -1
  if (query.cursor && last < 0) throw new ApiFailure(400, 'collection_cursor_invalid', '翻页无效')
  // Missing, unreadable and "0" all become 40, since 0 is falsy; "-5" becomes 1, "2.7" becomes 2
  // and "500" becomes 100.
  const limit = Math.min(MAX_PAGE, Math.max(1, Math.floor(Number(query.limit) || 40)))
  const items = hosts.slice(last + 1, last + 1 + limit)
  // With 90 hosts and a limit of 40, the third page starts after position 79, and 80 + 40 < 90 is
  // false, so it is the last.
  const hasMore = last + 1 + limit < hosts.length
  const ids = new Set(items.map(({ id }) => id))
  return {
    folder: folderToWire(backend, folder),
    items: items.map(entryToWire),
    attachedComments: isSearch
      ? []
      : all.filter(({ hostItemId }) => hostItemId && ids.has(hostItemId)).map(entryToWire),
    hasMore,
    nextCursor: hasMore ? items.at(-1)?.id : null,
  }
}

/**
 * An empty `q` is contained in every text, so dates can be searched alone. The start is inclusive
 * and the end exclusive. An undated entry has NaN as its time, fails both comparisons and drops
 * out once a bound is given.
 */
function isMeant(entry: Entry, { q = '', occurredFrom, occurredTo }: Record<string, string>): boolean {
  const { title, bodyText, zhTranslation, relatedCharacterName } = entry
  const words = folded([title, bodyText, zhTranslation, relatedCharacterName].join('\n'))
  const time = Date.parse(entry.occurredAt ?? '')
  return (
    words.includes(folded(q.trim())) &&
    (!occurredFrom || time >= Date.parse(occurredFrom)) &&
    (!occurredTo || time < Date.parse(occurredTo))
  )
}

/**
 * NFKC makes full-width letters and digits equal to plain ones, so "ＡＢＣ" is found by "abc". Both
 * sides of a comparison must go through this.
 */
const folded = (words: string): string => words.normalize('NFKC').toLowerCase()

/*
 * Keeps, for each notebook, the loaded stretch of its entries in the store and extends it page by
 * page. A first load replaces the stretch and gives the notebook a new generation number; paging
 * then follows the cursor stored for its direction, where null means there is nothing more to
 * fetch. Answers that return under another generation are dropped, and so are entries deleted here
 * in the meantime. Single entries can also be put in or taken out between pages, in the same order
 * that sorts the window. Paging therefore needs a first load before it, since without a cursor it
 * does nothing.
 */
import type { MiniAppStore } from '@/core/app-store'
import type { CollectApi, FolderItemsQuery } from './collect-api'
import type { CollectItem, CollectItemsPage } from './collect-records'
import type { CollectState } from './collect-state'
import { compareCollectItems, isCollectCommentItem } from './item-order'
import { isCollectCursorInvalidError, isCollectOrderInvalidError, textOfError } from './read-errors'

/**
 * The window runs from earliest to latest, so "older" adds entries before its start and "forward"
 * adds them after its end.
 */
type Direction = 'forward' | 'older'

const FIRST_PAGE = 80
const PAGE_SIZE = { forward: 40, older: 80 }

/** Where each direction keeps its place. */
const FIELDS = {
  forward: { hasMore: 'itemsHasMoreByFolderId', cursor: 'itemsCursorByFolderId' },
  older: { hasMore: 'itemsHasMoreOlderByFolderId', cursor: 'itemsOlderCursorByFolderId' },
} as const

export interface EnsureItemOptions {
  /**
   * Asked before each round of paging; once it answers false, no further page is requested.
   */
  shouldContinue?: () => boolean
  /**
   * Page size for the paging rounds; when left out, the default of the direction applies. The
   * first load keeps its own size.
   */
  limit?: number
}

/** The part of each notebook's entries that is loaded. */
export class ItemWindows {
  /** Changes whenever a window is built anew, so that what was read for the old one is dropped. */
  private readonly generations = new Map<string, number>()
  /**
   * One counter serves all notebooks and is not reset, not even by forgetAll. A notebook that is
   * forgotten and loaded again thus gets a number that no earlier answer can match.
   */
  private lastGeneration = 0
  /**
   * Page requests under way, so that a second caller joins the first instead of fetching the same
   * page again.
   */
  private readonly running = new Map<string, Promise<void>>()
  /** Entries deleted here: a page that was read before must not bring them back. */
  private readonly removed = new Map<string, Set<string>>()
  /** Changes when everything is forgotten: answers still under way belong to the persona before. */
  protected epoch = 0

  constructor(
    private readonly store: MiniAppStore<CollectState>,
    private readonly api: Pick<CollectApi, 'fetchFolderItems' | 'fetchItem'>,
  ) {}

  itemsOf(folderId: string): CollectItem[] {
    return this.store.getState().itemsByFolderId[folderId] ?? []
  }

  /**
   * Builds the window anew from the first page. The generation is taken before the request, so of
   * two overlapping loads for one notebook only the later writes its result; the earlier ends
   * quietly, even when it failed. A current failure is stored as lastError and also thrown, and
   * the entries loaded before stay in place.
   */
  async loadFolderItems(folderId: string): Promise<void> {
    const generation = ++this.lastGeneration
    this.generations.set(folderId, generation)
    const isCurrent = () => this.generations.get(folderId) === generation
    this.store.update({ folderLoading: true, folderLoadingId: folderId, lastError: null })
    // Another notebook may have begun to load meanwhile.
    const done = () => this.store.getState().folderLoadingId === folderId && { folderLoading: false }
    try {
      const { page, isNewestFirst } = await this.readFirstPage(folderId)
      if (!isCurrent()) return
      this.setItems(folderId, page.items)
      // A newest-first page already holds the latest entries, so forward is closed and its cursor
      // leads to older ones. An oldest-first page starts at the other end, so the two swap roles.
      this.setPaging(folderId, 'forward', isNewestFirst ? null : page)
      this.setPaging(folderId, 'older', isNewestFirst ? page : null)
      // When another notebook has taken over folderLoadingId, done() gives false, and spreading
      // false adds nothing: the loading flag stays up for that other notebook.
      this.store.update({ ...done(), folderMetaById: this.withMeta(folderId, page) })
    } catch (error) {
      if (!isCurrent()) return
      this.store.update({ ...done(), lastError: textOfError(error) })
      throw error
    }
  }

  loadMoreFolderItems(folderId: string, limit = PAGE_SIZE.forward): Promise<void> {
    return this.loadOnce(folderId, 'forward', limit)
  }

  loadOlderFolderItems(folderId: string, limit = PAGE_SIZE.older): Promise<void> {
    return this.loadOnce(folderId, 'older', limit)
  }

  /** Pages on until the entry is loaded; false when it isn't to be found. */
  async ensureItemInFolderPrefix(
    folderId: string,
    itemId: string,
    { shouldContinue = () => true, limit }: EnsureItemOptions = {},
  ): Promise<boolean> {
    const isThere = () => this.itemsOf(folderId).some(({ id }) => id === itemId)
    // A fingerprint of the window: its length and both cursors. If a round of paging leaves it
    // unchanged, another round would ask for the same page again, and the loop would have no end.
    const place = () => {
      const { itemsCursorByFolderId, itemsOlderCursorByFolderId } = this.store.getState()
      return JSON.stringify([
        this.itemsOf(folderId).length,
        itemsCursorByFolderId[folderId],
        itemsOlderCursorByFolderId[folderId],
      ])
    }
    if (isThere()) return true
    // An empty window may have no cursor yet, and paging without a cursor does nothing, so the
    // first page has to come first.
    if (!this.itemsOf(folderId).length) await this.loadFolderItems(folderId)
    while (shouldContinue()) {
      if (isThere()) return true
      const before = place()
      // Only one direction is paged in a round. Forward has its turn once the older cursor is used
      // up, and with neither left the entry is not in the notebook's pages.
      if (this.cursorOf(folderId, 'older')) await this.loadOlderFolderItems(folderId, limit)
      else if (this.cursorOf(folderId, 'forward')) await this.loadMoreFolderItems(folderId, limit)
      else return false
      if (place() === before) return isThere()
    }
    return false
  }

  async refreshItemIntoLoadedPrefix(itemId: string, folderId: string): Promise<CollectItem> {
    // Taken before the request. If forgetAll ran while it was under way, the caller still gets the
    // entry, but it is not put into the store.
    const { epoch } = this
    const item = await this.api.fetchItem(itemId)
    if (epoch === this.epoch) this.adoptItemIntoLoadedPrefix(item, folderId)
    return item
  }

  /** Shows one entry where it belongs, unless the page that holds its place isn't loaded yet. */
  adoptItemIntoLoadedPrefix(item: CollectItem, folderId: string): void {
    const { itemsById, itemsByFolderId } = this.store.getState()
    // The earlier copy is taken out first, so an entry whose date was changed moves to its new
    // place instead of standing there twice.
    const others = this.itemsOf(folderId).filter(({ id }) => id !== item.id)
    const isIn = this.belongsInWindow(item, others, folderId)
    const items = isIn ? [...others, item].sort(compareCollectItems) : others
    // itemsById takes the entry even when the window doesn't, so it can be looked up by id before
    // its page is loaded.
    this.store.update({
      itemsById: { ...itemsById, [item.id]: item },
      itemsByFolderId: { ...itemsByFolderId, [folderId]: items },
    })
  }

  /**
   * The id stays in the removed set when the notebook is loaded again; only forgetFolder and
   * forgetAll clear it. setItems filters by that set. The cursors are left alone, so paging goes
   * on from where it was.
   */
  removeItemFromLoadedPrefix(itemId: string, folderId: string): void {
    const { itemsById, itemsByFolderId } = this.store.getState()
    const removed = this.removed.get(folderId) ?? new Set()
    this.removed.set(folderId, removed.add(itemId))
    const items = this.itemsOf(folderId).filter(({ id }) => id !== itemId)
    this.store.update({
      itemsById: without(itemsById, itemId),
      itemsByFolderId: { ...itemsByFolderId, [folderId]: items },
    })
  }

  /** A notebook whose loaded entries were all deleted still has those before and after them. */
  async refillPrefixIfEmptied(folderId: string): Promise<void> {
    const isFilled = () => this.itemsOf(folderId).length > 0
    const isOpen = (direction: Direction) => this.cursorOf(folderId, direction) !== null
    // With both cursors closed there is nothing left to fetch, and the empty window is the true
    // state.
    if (isFilled() || (!isOpen('older') && !isOpen('forward'))) return
    for (const direction of ['older', 'forward'] as const) {
      if (!isOpen(direction)) continue
      // A failure here is swallowed so that the other direction, and after it the full load, still
      // gets its turn. Only the failure of that last load reaches the caller.
      await this.loadOnce(folderId, direction, PAGE_SIZE[direction]).catch(() => undefined)
      if (isFilled()) return
    }
    await this.loadFolderItems(folderId)
  }

  /** The notebook is gone. */
  forgetFolder(folderId: string): void {
    const state = this.store.getState()
    // A load under way now finds no generation in place of its own number and drops its answer, so
    // it can't bring the notebook back into the store.
    this.generations.delete(folderId)
    this.removed.delete(folderId)
    this.store.update({
      itemsByFolderId: without(state.itemsByFolderId, folderId),
      itemsHasMoreByFolderId: without(state.itemsHasMoreByFolderId, folderId),
      itemsCursorByFolderId: without(state.itemsCursorByFolderId, folderId),
      itemsHasMoreOlderByFolderId: without(state.itemsHasMoreOlderByFolderId, folderId),
      itemsOlderCursorByFolderId: without(state.itemsOlderCursorByFolderId, folderId),
      folderMetaById: without(state.folderMetaById, folderId),
    })
  }

  /**
   * Clears the bookkeeping of this class only; the store is not touched. Raising the epoch shuts
   * out single entries still being fetched, and clearing the generations does the same for loads
   * that hold a number.
   */
  forgetAll(): void {
    this.epoch++
    this.generations.clear()
    this.running.clear()
    this.removed.clear()
  }

  /**
   * Asks for the newest entries first. A server that refuses the order is asked again without one,
   * and a server that ignores it is found out by the order of the page itself. Other errors go on
   * to the caller.
   */
  private async readFirstPage(folderId: string): Promise<{ page: CollectItemsPage; isNewestFirst: boolean }> {
    try {
      const page = await this.api.fetchFolderItems(folderId, { order: 'desc', limit: FIRST_PAGE })
      return { page, isNewestFirst: !isOldestFirstItemPage(page.items) }
    } catch (error) {
      if (!isCollectOrderInvalidError(error)) throw error
      const page = await this.api.fetchFolderItems(folderId, { limit: FIRST_PAGE })
      return { page, isNewestFirst: false }
    }
  }

  /**
   * Callers that ask for the same direction of the same window share one promise. The limit of the
   * first call holds for all of them.
   */
  private loadOnce(folderId: string, direction: Direction, limit: number): Promise<void> {
    const generation = this.generations.get(folderId)
    // A page for a window that was built anew since is no page for this one.
    const key = `${direction}:${generation}:${folderId}`
    const known = this.running.get(key)
    if (known) return known
    const load = this.loadPage(folderId, direction, limit).finally(() => {
      // After forgetAll has emptied the map, a newer load may stand under the same key; the
      // comparison keeps this one from removing it.
      if (this.running.get(key) === load) this.running.delete(key)
    })
    this.running.set(key, load)
    return load
  }

  private async loadPage(folderId: string, direction: Direction, limit: number): Promise<void> {
    const cursor = this.cursorOf(folderId, direction)
    if (!cursor) return
    const generation = this.generations.get(folderId)
    const isCurrent = () => this.generations.get(folderId) === generation
    // Only older pages name an order. A forward cursor is sent without one, just as the request
    // without an order that it comes from.
    const query: FolderItemsQuery = { cursor, limit, ...(direction === 'older' && { order: 'desc' }) }
    try {
      const page = await this.api.fetchFolderItems(folderId, query)
      if (!isCurrent()) return
      const window = this.itemsOf(folderId)
      // A page can overlap the window, for instance where a single entry was put in before its
      // page came. The copy in the window is kept and the one from the page dropped.
      const known = new Set(window.map(({ id }) => id))
      const found = page.items.filter(({ id }) => !known.has(id))
      // The server's own order goes on where the window ends.
      this.setItems(folderId, [...window, ...found], direction === 'older')
      // An empty page closes the direction even if it claims that there is more. The test looks at
      // the page and not at the new entries: a page of nothing but known ones still moves the
      // cursor on.
      this.setPaging(folderId, direction, page.items.length ? page : null)
      this.store.update({ folderMetaById: this.withMeta(folderId, page) })
    } catch (error) {
      if (!isCurrent()) return
      // A cursor that the server no longer accepts can't be repaired, so the window is built anew.
      // The caller sees an error only if that load fails too.
      if (isCollectCursorInvalidError(error)) return this.loadFolderItems(folderId)
      this.store.update({ lastError: textOfError(error) })
      throw error
    }
  }

  private belongsInWindow(item: CollectItem, window: CollectItem[], folderId: string): boolean {
    // A comment follows its host, whatever its own date: it is shown if the host is loaded.
    if (isCollectCommentItem(item) && item.hostItemId) {
      return window.some(({ id }) => id === item.hostItemId)
    }
    const [first] = window
    const last = window.at(-1)
    if (!first || !last) return true
    // With a window from 3 May to 9 May, an entry of 1 May is left out while older pages remain,
    // because entries between the two may still be missing. Once the older cursor is null, nothing
    // can lie between and it is let in. The end of the window works the same way with the forward
    // cursor.
    if (compareCollectItems(item, first) < 0) return !this.cursorOf(folderId, 'older')
    return compareCollectItems(item, last) <= 0 || !this.cursorOf(folderId, 'forward')
  }

  private setItems(folderId: string, items: CollectItem[], isSorted = true): void {
    const removed = this.removed.get(folderId)
    // The filter makes a new array, so the sort below doesn't reorder the one that was passed in.
    const kept = items.filter(({ id }) => !removed?.has(id))
    const { itemsByFolderId } = this.store.getState()
    this.store.update({
      itemsByFolderId: { ...itemsByFolderId, [folderId]: isSorted ? kept.sort(compareCollectItems) : kept },
    })
  }

  /**
   * Passing null closes the direction. Both fields come from the one cursor, so a page that claims
   * more but names no cursor counts as finished, and the two can't contradict each other.
   */
  private setPaging(folderId: string, direction: Direction, page: CollectItemsPage | null): void {
    const { hasMore, cursor } = FIELDS[direction]
    const state = this.store.getState()
    const next = page?.hasMore ? page.nextCursor : null
    this.store.update({
      [hasMore]: { ...state[hasMore], [folderId]: next !== null },
      [cursor]: { ...state[cursor], [folderId]: next },
    })
  }

  private cursorOf(folderId: string, direction: Direction): string | null {
    return this.store.getState()[FIELDS[direction].cursor][folderId] ?? null
  }

  private withMeta(folderId: string, { folder }: CollectItemsPage) {
    return { ...this.store.getState().folderMetaById, [folderId]: folder }
  }
}

/** The server didn't heed the order that was asked for. */
export function isOldestFirstItemPage(items: readonly CollectItem[]): boolean {
  // Comments are left out, as they would blur the order of the entries themselves. Entries of 1
  // May and 3 May, in this order, compare below zero and show an oldest-first page. A page with
  // fewer than two entries shows no order and gives false.
  const entries = items.filter((item) => !isCollectCommentItem(item))
  const [first] = entries
  const last = entries.at(-1)
  return (
    entries.length > 1 && first !== undefined && last !== undefined && compareCollectItems(first, last) < 0
  )
}

/**
 * Builds a new object and leaves the one in the state unchanged.
 */
function without<T>(map: Record<string, T>, key: string): Record<string, T> {
  return Object.fromEntries(Object.entries(map).filter(([each]) => each !== key))
}

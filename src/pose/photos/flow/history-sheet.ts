/*
 * Lists the photos of a shelf page by page and asks before one is deleted. `load` is the only way
 * rows get in: without a cursor it replaces the list, with one it appends. Scrolling near the end,
 * or showing a list too short to scroll, fetches further pages while the shelf hands out a cursor.
 * The question lies above the sheet, so it closes first, and closing the sheet drops it too.
 */
import { onBackdrop, onTap, setText } from '@/pose/composer/elements'
import type { HistoryCursor } from '@/pose/composer/mount-types'
import { queryInQualityRoot } from '@/pose/composer/quality/quality-root'
import { createHistoryItem } from './history-item'
import type { PhotoShelf } from './photo-shelf'

const NEAR_END_PX = 80

/** The record of all photos, and the question before one is deleted. */
export function createHistorySheet(shelf: PhotoShelf) {
  const sheet = queryInQualityRoot('#photo-history')
  const list = queryInQualityRoot('#photo-history-list')
  const empty = queryInQualityRoot('#photo-history-empty')
  const question = queryInQualityRoot('#photo-confirm')
  // Where the next older page begins; null once the shelf has no more.
  let next: HistoryCursor | null = null
  let isLoading = false
  let asked: string | null = null

  async function load(cursor: HistoryCursor | null): Promise<void> {
    // One page at a time: a call during a load returns without loading, so the same cursor isn't
    // fetched twice and appended twice.
    if (isLoading || !list) return
    isLoading = true
    try {
      const page = await shelf.load(cursor)
      next = page.next
      // A shelf without `remove` makes this undefined, and the rows then come without a delete
      // button or hold.
      const rows = page.photos.map((photo) =>
        createHistoryItem(photo, { onOpen: open, onAskDelete: shelf.remove && askDelete }),
      )
      if (cursor) list.append(...rows)
      else list.replaceChildren(...rows)
      if (empty) empty.hidden = list.childElementCount > 0
    } finally {
      isLoading = false
    }
  }

  // With 1000 px of content, 300 visible and 630 scrolled, 70 px remain, which is near enough. A
  // list without height, as when it isn't displayed, never counts, or the loop below would fetch
  // page after page unseen.
  const isNearEnd = () =>
    Boolean(list?.clientHeight && list.scrollHeight - list.scrollTop - list.clientHeight <= NEAR_END_PX)

  /** Also while the list is too short to scroll, or what is older could never be reached. */
  async function loadNearEnd(): Promise<void> {
    // Checked again after each page, since `load` has moved `next` on and the new rows may have
    // filled the list.
    while (next && !isLoading && !sheet?.hidden && isNearEnd()) {
      try {
        await load(next)
      } catch {
        return // The next scroll tries again.
      }
    }
  }

  function open(id: string): void {
    close()
    void shelf.open(id)
  }

  function askDelete(id: string): void {
    asked = id
    setText(queryInQualityRoot('#photo-confirm-copy'), '删除这张合照？')
    if (question) question.hidden = false
  }

  function forgetQuestion(): void {
    asked = null
    if (question) question.hidden = true
  }

  async function deleteAsked(): Promise<void> {
    // Taken before `forgetQuestion` clears it.
    const id = asked
    forgetQuestion()
    if (!id) return
    await shelf.remove?.(id)
    // Starts again from the first page, so the cursor fits what the shelf now holds.
    await load(null)
  }

  function close(): void {
    if (sheet) sheet.hidden = true
    forgetQuestion()
  }

  list?.addEventListener('scroll', () => void loadNearEnd())
  onBackdrop(sheet, close)
  onBackdrop(question, forgetQuestion)
  onTap(queryInQualityRoot('#photo-confirm-cancel'), forgetQuestion)
  onTap(queryInQualityRoot('#photo-confirm-ok'), deleteAsked)

  return {
    render: () => load(null),
    show(): void {
      if (sheet) sheet.hidden = false
      if (list) list.scrollTop = 0
      void loadNearEnd()
    },
    close,
    closeTopLayer(): boolean {
      // One layer a call: the question first, the sheet with the next.
      if (question && !question.hidden) forgetQuestion()
      else if (sheet && !sheet.hidden) close()
      else return false
      return true
    },
  }
}

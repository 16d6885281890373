/*
 * Remembers the page a reader is on as an anchor in the content rather than a number. Whenever the
 * folder or the pages change, the anchor is looked up in the new pages and the view moves there;
 * turning a page by hand replaces the anchor and saves it. The ends are checked along the way, so
 * that more entries can be asked for in time.
 */
import { nextTick, onScopeDispose, watch, type Ref } from 'vue'
import { readAlbumAnchor, writeAlbumAnchor, type AlbumAnchor } from '../data/album-anchor'
import { findAnchorPageIndex } from './album-places'
import type { AlbumPage } from './album-records'

interface Turning {
  currentIndex: Ref<number>
  cancel(): void
  clamped(index: number): number
  scrollTo(index: number): void
}

/** Keeps the reader at the same words while pages come, go and are laid out anew, and from visit to visit. */
export function useAlbumPlace({
  given,
  pages,
  turning,
  onNewNotebook,
  onNearEnd,
  onNearStart,
}: {
  given: { folderId: string; hasMore: boolean; hasMoreOlder: boolean; openAtEnd: boolean }
  pages: Readonly<Ref<readonly AlbumPage[]>>
  turning: Turning
  onNewNotebook: () => void
  onNearEnd: () => void
  onNearStart: () => void
}) {
  const { currentIndex } = turning
  let folderId = ''
  let anchor: AlbumAnchor | null = null
  let isPositioned = false

  function checkEnds(): void {
    // Starts one page early: of 10 pages, index 8 already asks for more.
    if (given.hasMore && currentIndex.value >= pages.value.length - 2) onNearEnd()
    if (given.hasMoreOlder && currentIndex.value <= 1) onNearStart()
  }

  function save(): void {
    // An anchor that was read but not yet reached is not written back.
    if (anchor && isPositioned) writeAlbumAnchor(folderId, anchor)
  }

  function startNotebook(): void {
    // Saving comes first, while folderId still names the notebook being left.
    save()
    turning.cancel()
    folderId = given.folderId
    anchor = given.openAtEnd ? null : readAlbumAnchor(folderId)
    isPositioned = false
    onNewNotebook()
  }

  function position(): void {
    if (given.folderId !== folderId) startNotebook()
    if (!pages.value.length) {
      currentIndex.value = 0
      // The anchor is kept, so the place is looked for again once pages are back.
      isPositioned = false
      return
    }
    const found = findAnchorPageIndex(pages.value, anchor)
    if (isPositioned && found === currentIndex.value) return checkEnds()
    const mayStillCome = given.hasMore || given.hasMoreOlder
    // The saved place may lie in entries that are not loaded yet, so the view waits instead of
    // settling somewhere else.
    if (anchor && found < 0 && !isPositioned && mayStillCome) return checkEnds()

    turning.cancel()
    currentIndex.value = found >= 0 ? found : turning.clamped(startIndex())
    // Taken anew from the page reached, so that its page index fits the present layout.
    anchor = anchorOf(pages.value[currentIndex.value])
    isPositioned = true
    // The slides for the new pages have to be there first.
    void nextTick(() => turning.scrollTo(currentIndex.value))
    checkEnds()
  }

  function startIndex(): number {
    // The old page number is the next best guess when the anchored entry is gone; the caller
    // clamps it.
    if (anchor) return anchor.pageIndex
    if (isPositioned) return currentIndex.value
    return given.openAtEnd ? pages.value.length - 1 : 0
  }

  watch([() => given.folderId, pages], position, { immediate: true })
  onScopeDispose(save)

  return {
    /** The reader has turned to this page. */
    keep(index: number): void {
      const here = anchorOf(pages.value[index])
      if (here) {
        anchor = here
        isPositioned = true
        save()
      }
      checkEnds()
    },
  }
}

function anchorOf(page: AlbumPage | undefined): AlbumAnchor | null {
  if (!page?.anchorItemId) return null
  const { anchorItemId: itemId, anchorSourceOffset: sourceOffset, anchorMediaKey: mediaKey, index } = page
  return { itemId, sourceOffset, mediaKey, pageIndex: index }
}

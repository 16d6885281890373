/*
 * Finds the page for a saved place, for an entry to be shown, or for a scroll position. The first
 * two searches go from the exact to the rough: the piece that holds the text offset, then weaker
 * matches, and at last the first page with anything of the entry. They answer -1 when nothing
 * matches, whereas a scroller still under way gives null.
 */
import type { AlbumAnchor } from '../data/album-anchor'
import type { AlbumFragment, AlbumPage } from './album-records'
import { albumMediaKey } from './album-sheets'

const pageWith = (pages: readonly AlbumPage[], isMeant: (fragment: AlbumFragment) => boolean): number =>
  pages.findIndex(({ fragments }) => fragments.some(isMeant))

/**
 * The end is exclusive, so with pieces 0–40 and 40–90 offset 40 belongs to the second alone. A
 * piece without a range becomes 0–0 and covers nothing.
 */
const covers = ({ sourceStart = 0, sourceEnd = 0 }: AlbumFragment, offset: number): boolean =>
  sourceStart <= offset && offset < sourceEnd

/** Where the place is now; -1 when its entry is on no page. */
export function findAnchorPageIndex(pages: readonly AlbumPage[], anchor: AlbumAnchor | null): number {
  if (!anchor) return -1
  const { itemId, sourceOffset, mediaKey } = anchor
  const isOwn = (fragment: AlbumFragment) => fragment.itemId === itemId
  // Compared with null, because offset 0 is a real place: the start of the text.
  if (sourceOffset !== null) {
    const holding = pageWith(
      pages,
      (each) => isOwn(each) && each.kind === 'text' && covers(each, sourceOffset),
    )
    if (holding >= 0) return holding
    // No piece covers the offset when, for instance, the text has become shorter since the place
    // was saved.
    const nearest = nearestTextPage(pages, itemId, sourceOffset)
    if (nearest >= 0) return nearest
  }
  if (mediaKey) {
    const holding = pageWith(
      pages,
      (each) => isOwn(each) && each.media !== undefined && albumMediaKey(each.media) === mediaKey,
    )
    if (holding >= 0) return holding
  }
  return pageWith(pages, isOwn)
}

/**
 * Gives the page's own index, while pageWith gives the position in the array; the two agree only
 * if the pages are numbered from 0 in order.
 */
function nearestTextPage(pages: readonly AlbumPage[], itemId: string, offset: number): number {
  let found = -1
  let least = Infinity
  for (const { index, fragments } of pages) {
    for (const { kind, itemId: id, sourceStart = 0 } of fragments) {
      // Measured from where a piece starts. For offset 95 and pieces starting at 0 and 40 the
      // distances are 95 and 55, so the second wins. On a tie the earlier piece stays.
      const distance = Math.abs(sourceStart - offset)
      if (kind !== 'text' || id !== itemId || distance >= least) continue
      least = distance
      found = index
    }
  }
  return found
}

/** The page that shows an entry, or that part of its text; -1 for none. */
export function findRevealedPageIndex(
  pages: readonly AlbumPage[],
  itemId: string,
  sourceOffset: number | null,
): number {
  const isOwn = (fragment: AlbumFragment) => fragment.itemId === itemId
  const holding =
    sourceOffset === null
      ? -1
      : pageWith(pages, (each) => isOwn(each) && each.kind === 'text' && covers(each, sourceOffset))
  return holding >= 0 ? holding : pageWith(pages, isOwn)
}

/** The page on which the scroller has come to rest; null while it is on its way. */
export function settledAlbumPageIndex({
  pageWidth,
  pageCount,
  scrollLeft,
  pendingTargetIndex = null,
  settleTolerance = 2,
}: {
  pageWidth: number
  pageCount: number
  scrollLeft: number
  pendingTargetIndex?: number | null
  settleTolerance?: number
}): number | null {
  // Written as a negation so that NaN is turned away too.
  if (!(pageWidth > 0) || pageCount <= 0) return null
  const clamped = (index: number) => Math.min(pageCount - 1, Math.max(0, index))
  // With no target the nearest page counts: at 300 px a page, 460 px gives 1.53 and so page 2.
  if (pendingTargetIndex === null) return clamped(Math.round(scrollLeft / pageWidth))
  const target = clamped(pendingTargetIndex)
  // For target 2 at 300 px a page, 598 to 602 px count as arrived; 590 px is still on the way.
  return Math.abs(scrollLeft - target * pageWidth) <= settleTolerance ? target : null
}

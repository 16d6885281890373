/*
 * Fills album pages one after another, with the last page as the only one that takes new pieces. A
 * caller asks for room with fits or makeRoom and then calls push, which adds the units without
 * checking them. The getters are worked out afresh from the current page, so their answers change
 * after each push or turn. The first pieces on a page also settle the place by which it is found
 * again.
 */
import { MIN_CAPACITY } from './album-metrics'
import type { AlbumFragment, AlbumPage, AlbumPageMetrics } from './album-records'

/** The pages that are being filled, from the first to the last. */
export class AlbumSheets {
  readonly pages: AlbumPage[] = [emptyPage(0)]
  readonly capacity: number
  readonly lineUnits: number
  readonly lineWidth: number
  /** Of a dish on a receipt, in characters. */
  readonly dishNameWidth: number
  private readonly commentWidth: number
  private readonly stackedCommentWidth: number

  constructor(metrics: AlbumPageMetrics) {
    this.capacity = Math.max(MIN_CAPACITY, Math.floor(metrics.capacity))
    this.lineUnits = Math.max(1, metrics.textLineUnits)
    this.lineWidth = Math.max(8, metrics.textLineWidth)
    this.dishNameWidth = metrics.dishNameWidth ?? Infinity
    // `||` lets a width of 0 fall back as well, not only a missing one.
    this.commentWidth = Math.max(8, metrics.commentTextLineWidth || this.lineWidth)
    this.stackedCommentWidth = Math.max(8, metrics.commentStackedTextLineWidth || this.commentWidth)
  }

  /**
   * There is a page from the start and this class only adds more, so the last one exists.
   */
  get page(): AlbumPage {
    return this.pages.at(-1) as AlbumPage
  }

  /**
   * Goes below zero when a piece is larger than a whole page.
   */
  get free(): number {
    return this.capacity - this.page.usedUnits
  }

  /**
   * Counts entries, not pieces: two pieces of one entry are one host, and comments don't count.
   */
  get hostCount(): number {
    const hosts = this.page.fragments.filter(({ sourceKind }) => sourceKind !== 'comment')
    return new Set(hosts.map(({ itemId }) => itemId)).size
  }

  get hasImage(): boolean {
    return this.page.fragments.some(({ kind }) => kind === 'image')
  }

  get commentLineWidth(): number {
    return this.hostCount >= 2 ? this.stackedCommentWidth : this.commentWidth
  }

  turn(): void {
    this.pages.push(emptyPage(this.pages.length))
  }

  /**
   * An empty page takes a piece of any size. Otherwise makeRoom would turn away from a blank page
   * and leave it behind, and the next page would be no larger.
   */
  fits(units: number): boolean {
    return !this.page.fragments.length || this.free >= units
  }

  makeRoom(units: number): void {
    if (!this.fits(units)) this.turn()
  }

  push(fragment: AlbumFragment): void {
    const { page } = this
    page.fragments.push(fragment)
    page.usedUnits += fragment.units
    page.anchorItemId ??= fragment.itemId
    page.anchorFragmentKey ??= fragment.key
    // A place in another entry would lead elsewhere.
    if (fragment.itemId !== page.anchorItemId) return
    // A later piece of the same entry can fill what is still null: text followed by a photo leaves
    // both an offset and a media key. An offset of 0 is kept, since `??=` replaces only null and
    // undefined.
    page.anchorSourceOffset ??= fragment.sourceStart ?? null
    page.anchorMediaKey ??= fragment.media ? albumMediaKey(fragment.media) : null
  }
}

/**
 * Saved places are compared by this string, so a change of its form would stop older ones from
 * matching by media.
 */
export function albumMediaKey({ kind, objectKey }: { kind: string; objectKey: string }): string {
  return `${kind}:${objectKey}`
}

const emptyPage = (index: number): AlbumPage => ({
  key: `album-page-${index}`,
  index,
  fragments: [],
  usedUnits: 0,
  anchorItemId: null,
  anchorSourceOffset: null,
  anchorMediaKey: null,
  anchorFragmentKey: null,
})

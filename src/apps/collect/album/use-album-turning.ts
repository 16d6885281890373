/*
 * Keeps a page index in step with a track that scrolls sideways. A turn by code goes through goTo,
 * which sets a pending target, starts the scroll and arms a timer; a scroll by hand is noticed
 * through onScroll, which reads the place at most once a frame. Both end in commit, which clears
 * the pending turn before it reports the page.
 */
import { onBeforeUnmount, ref, type Ref } from 'vue'
import { glide } from '@/platform/display/reduced-motion'
import { settledAlbumPageIndex } from './album-places'

/** A smooth scroll that hasn't arrived by then is brought to its end. */
const TURN_MS = 450

/** The page on screen, and the ways to another. */
export function useAlbumTurning({
  track,
  pageCount,
  onTurned,
}: {
  track: Readonly<Ref<HTMLElement | null>>
  pageCount: () => number
  onTurned: (index: number) => void
}) {
  const currentIndex = ref(0)
  let pending: number | null = null
  let timer: ReturnType<typeof setTimeout> | undefined
  let frame = 0

  // With 5 pages, 7 becomes 4 and -2 becomes 0.
  const clamped = (index: number) => Math.min(pageCount() - 1, Math.max(0, index))

  function scrollTo(index: number, behavior: ScrollBehavior = 'instant'): void {
    const element = track.value
    element?.scrollTo({ left: index * element.clientWidth, behavior })
  }

  function cancel(): void {
    clearTimeout(timer)
    pending = null
  }

  function commit(index: number): void {
    cancel()
    currentIndex.value = index
    onTurned(index)
  }

  function readPlace(): void {
    frame = 0
    const element = track.value
    if (!element) return
    const settled = settledAlbumPageIndex({
      pageWidth: element.clientWidth,
      pageCount: pageCount(),
      scrollLeft: element.scrollLeft,
      pendingTargetIndex: pending,
    })
    if (settled === null) return
    // A pending turn is committed even if it settles on the current page, because goTo refuses new
    // turns while one is pending.
    if (pending !== null || settled !== currentIndex.value) commit(settled)
  }

  onBeforeUnmount(() => {
    cancel()
    cancelAnimationFrame(frame)
  })

  return {
    currentIndex,
    cancel,
    clamped,
    scrollTo,
    onScroll(): void {
      // A frame already asked for is kept; readPlace sets it back to 0, which allows the next.
      frame ||= requestAnimationFrame(readPlace)
    },
    goTo(index: number): void {
      if (!pageCount() || pending !== null) return
      const target = clamped(index)
      if (target === currentIndex.value) return
      pending = target
      scrollTo(target, glide())
      timer = setTimeout(() => {
        scrollTo(target)
        commit(target)
      }, TURN_MS)
    },
    /** Stops where it is: the finger takes over. */
    halt(): void {
      if (pending === null) return
      cancel()
      track.value?.scrollTo({ left: track.value.scrollLeft, behavior: 'instant' })
    },
    /** After the layout has changed below it. */
    hold(): void {
      // Taken before commit clears it. Offsets are multiples of the page width, so a new width
      // needs a new scroll.
      const target = pending
      scrollTo(target ?? currentIndex.value)
      if (target !== null) commit(clamped(target))
    },
  }
}

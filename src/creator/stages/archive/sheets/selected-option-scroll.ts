/*
 * Brings an element of a scrolling container into view when it isn't fully there, and builds on
 * that a single reveal of the pressed option after a sheet opens. Opening sets `isPending`; the
 * first scrollToSelected uses it up, even when nothing is pressed, while revealSelectedOption
 * works at any time the sheet is open.
 */
import { watch } from 'vue'
import { glide } from '@/platform/display/reduced-motion'

/** True when the container had to move. `nearest` moves it no further than needed. */
export function scrollIntoContainerView(
  container: HTMLElement,
  element: HTMLElement,
  mode: 'start' | 'nearest' = 'start',
): boolean {
  const { clientHeight, scrollHeight, scrollTop, clientTop } = container
  if (!clientHeight || scrollHeight <= clientHeight || !container.contains(element)) return false
  const top = container.getBoundingClientRect().top + clientTop
  const bottom = top + clientHeight
  const place = element.getBoundingClientRect()
  if (place.top >= top && place.bottom <= bottom) return false
  // An element below the view is lined up with the bottom edge in `nearest` mode. One taller than
  // the container can't fit, so its top counts instead.
  const alignsBottoms = mode === 'nearest' && place.top >= top && place.height <= clientHeight
  const padding = Number.parseFloat(getComputedStyle(container).scrollPaddingTop) || 0
  const distance = alignsBottoms ? place.bottom - bottom : place.top - top - padding
  const target = Math.min(Math.max(0, scrollTop + distance), scrollHeight - clientHeight)
  if (Math.abs(target - scrollTop) < 1) return false
  container.scrollTo({ top: target, behavior: glide() })
  return true
}

/** Shows what is chosen when a sheet has come up. The user's own scrolling always wins over it. */
export function useSelectedOptionScroll(isOpen: () => boolean, container: () => HTMLElement | null) {
  let isPending = false
  let scrolling: HTMLElement | null = null

  function revealSelectedOption(): void {
    const area = isOpen() ? container() : null
    const selected = area?.querySelector<HTMLElement>('button[aria-pressed="true"]')
    if (area && selected && scrollIntoContainerView(area, selected)) scrolling = area
  }

  function scrollToSelected(): void {
    if (isPending) revealSelectedOption()
    isPending = false
  }

  function stopSelectionScroll(): void {
    isPending = false
    // Scrolling to where the container stands right now ends a smooth scroll that is still under
    // way.
    scrolling?.scrollTo({ top: scrolling.scrollTop, behavior: 'auto' })
    scrolling = null
  }

  watch(
    isOpen,
    (open) => {
      stopSelectionScroll()
      isPending = open
    },
    { immediate: true },
  )
  return { scrollToSelected, revealSelectedOption, stopSelectionScroll }
}

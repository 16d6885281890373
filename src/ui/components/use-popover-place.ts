/*
 * Computes the inline style that hangs a popover under an anchor element. While it is visible,
 * scroll and resize listeners on window measure the anchor again and replace the whole style.
 * Hiding it, changing the anchor or disposing of the scope removes both listeners through one
 * abort signal. Without an anchor the given edges are used as they are.
 */
import { nextTick, shallowRef, watch } from 'vue'
import type { CSSProperties, Ref } from 'vue'
import { phoneEdges } from '@/ui/input/phone-edges'

export interface PopoverPlaceOptions {
  visible: boolean
  anchorEl?: HTMLElement | null
  top?: string
  right?: string
  left?: string
  bottom?: string
  gapPx?: number
}

const EDGE_PX = 8
const HALF_ARROW_PX = 6
/** So near to the middle an anchor stands in it. */
const CENTRE_PX = 24

function below(anchor: HTMLElement, gap: number): CSSProperties {
  const { bottom, left, right, width } = anchor.getBoundingClientRect()
  const phone = phoneEdges()
  // Distance of the arrow from the popover's aligned edge, held within 10 to 160 px. An anchor 40
  // px wide gives 40 / 2 - 6 = 14, which puts the middle of the arrow at the middle of the anchor.
  const arrow = Math.min(160, Math.max(10, Math.round(width / 2 - HALF_ARROW_PX)))
  const top = `${Math.round(bottom - phone.top + gap)}px`
  const middle = (phone.left + phone.right) / 2
  if (Math.abs((left + right) / 2 - middle) < CENTRE_PX) {
    const edge = `${EDGE_PX}px`
    // Equal edges with a fitted width and automatic margins centre the popover, so its own width
    // need not be known.
    return {
      top,
      left: edge,
      right: edge,
      bottom: 'auto',
      width: 'fit-content',
      marginInline: 'auto',
      '--cw-popover-arrow-left': `calc(50% - ${HALF_ARROW_PX}px)`,
    }
  }
  // On the left it would leave the screen if it ended with its anchor, so it begins with it.
  if (right < middle) {
    const start = `${Math.round(Math.max(EDGE_PX, left - phone.left))}px`
    return { top, left: start, right: 'auto', bottom: 'auto', '--cw-popover-arrow-left': `${arrow}px` }
  }
  const end = `${Math.round(Math.max(EDGE_PX, phone.right - right))}px`
  return { top, right: end, left: 'auto', bottom: 'auto', '--cw-popover-arrow-right': `${arrow}px` }
}

/** Keeps a popover under its anchor while anything scrolls or the window changes. */
export function usePopoverPlace(options: PopoverPlaceOptions): Readonly<Ref<CSSProperties>> {
  const place = shallowRef<CSSProperties>({})

  function update(): void {
    const { anchorEl, gapPx = 8, top = 'auto', right = 'auto', bottom = 'auto', left = 'auto' } = options
    place.value = anchorEl ? below(anchorEl, gapPx) : { top, right, bottom, left }
  }

  watch(
    () => [options.visible, options.anchorEl] as const,
    ([visible], _before, onCleanup) => {
      // While hidden nothing is measured and the last place stays.
      if (!visible) return
      const closing = new AbortController()
      onCleanup(() => closing.abort())
      // Scrolling inside an inner element does not bubble up to window; capture lets it be heard
      // all the same.
      window.addEventListener('scroll', update, { capture: true, passive: true, signal: closing.signal })
      window.addEventListener('resize', update, { signal: closing.signal })
      update()
      // Measures again once Vue has updated the DOM, as the same update may move the anchor. A
      // popover closed in the meantime is left alone.
      void nextTick(() => closing.signal.aborted || update())
    },
    { immediate: true },
  )
  return place
}

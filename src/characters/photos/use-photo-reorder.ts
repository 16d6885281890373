/*
 * Turns a long press on a grid cell into a drag and reports the move as two indexes, leaving the
 * list itself to the caller. A pointer press arms a timer and window listeners; if the finger is
 * still near its start when the timer fires, the photo is lifted. From then on each move
 * recomputes the ghost and the target cell. Letting go reads the last drag state, clears
 * everything and then reports the move.
 */
import { onBeforeUnmount, shallowRef } from 'vue'
import { isScrollable } from '@/ui/input/scrollable'
import { EdgeScroller } from './edge-scroll'

const LONG_PRESS_MS = 500
const TOLERANCE_PX = 8

export interface PhotoDrag {
  source: number
  target: number
  /** The copy under the finger, in px from the phone's edges. */
  ghost: { left: number; top: number; width: number; height: number }
}

interface Press {
  index: number
  cell: HTMLElement
  pointerId: number
  startX: number
  startY: number
  x: number
  y: number
  ending: AbortController
}

/** A long press lifts a photo out of its grid; where it is let go it stays. */
export function usePhotoReorder(options: {
  /** All cells of the grid, in order; the photos come first. */
  cells: () => HTMLElement[]
  photoCount: () => number
  isBusy: () => boolean
  onLift: () => void
  onReorder: (fromIndex: number, toIndex: number) => void
}) {
  const drag = shallowRef<PhotoDrag | null>(null)
  let press: Press | null = null
  let lifted: { cell: DOMRect; scroller: EdgeScroller } | null = null
  let timer: ReturnType<typeof setTimeout> | undefined
  // Set at the lift and cleared by a zero-delay timer after the drag ends, so a click that comes
  // straight after the release still finds it true.
  let swallowsClick = false

  function start(event: PointerEvent, index: number): void {
    if (event.button !== 0 || !event.isPrimary || options.isBusy()) return
    cancel()
    const { clientX: x, clientY: y, pointerId } = event
    const ending = new AbortController()
    press = {
      index,
      cell: event.currentTarget as HTMLElement,
      pointerId,
      startX: x,
      startY: y,
      x,
      y,
      ending,
    }
    const { signal } = ending
    window.addEventListener('pointermove', move, { signal })
    window.addEventListener('pointerup', release, { signal })
    window.addEventListener('pointercancel', ({ pointerId: id }) => id === pointerId && cancel(), { signal })
    timer = setTimeout(lift, LONG_PRESS_MS)
  }

  function lift(): void {
    // Checked again because the screen may have become busy while the timer ran.
    if (!press || options.isBusy()) return cancel()
    const scroller = new EdgeScroller(scrollContainerOf(press.cell), () => press?.y ?? 0, follow)
    lifted = { cell: press.cell.getBoundingClientRect(), scroller }
    press.cell.setPointerCapture(press.pointerId)
    swallowsClick = true
    options.onLift()
    follow()
  }

  function move(event: PointerEvent): void {
    if (!press || event.pointerId !== press.pointerId) return
    press.x = event.clientX
    press.y = event.clientY
    if (!lifted) {
      // Straight-line distance from the start: 6 px across and 5 down is about 7.8 and keeps the
      // press, 6 and 6 is about 8.5 and ends it.
      const travel = Math.hypot(press.x - press.startX, press.y - press.startY)
      if (travel > TOLERANCE_PX) cancel()
      return
    }
    follow()
    lifted.scroller.update()
  }

  function follow(): void {
    if (!press || !lifted) return
    const { cell } = lifted
    // In a wide window the phone stands in the middle, and places count from its edges.
    const phone = document.body.getBoundingClientRect()
    // The ghost shifts by the finger's travel from the cell's place at the lift: left 40, pressed
    // at 60, now at 95, phone edge at 10 gives 65. The target is capped at the last photo, so with
    // five photos a cell at index 5 counts as 4.
    drag.value = {
      source: press.index,
      target: Math.min(nearest(options.cells(), press), options.photoCount() - 1),
      ghost: {
        left: Math.round(cell.left + press.x - press.startX - phone.left),
        top: Math.round(cell.top + press.y - press.startY - phone.top),
        width: cell.width,
        height: cell.height,
      },
    }
  }

  function release(event: PointerEvent): void {
    if (!press || event.pointerId !== press.pointerId) return
    // Read before cancel, which sets the drag to null.
    const done = drag.value
    cancel()
    if (done && done.source !== done.target) options.onReorder(done.source, done.target)
  }

  // Can be called in any state, as each step tolerates what isn't there; the abort removes all
  // three window listeners at once.
  function cancel(): void {
    clearTimeout(timer)
    press?.ending.abort()
    lifted?.scroller.stop()
    press = lifted = drag.value = null
    // The click that ends a drag comes at once or not at all.
    if (swallowsClick) setTimeout(() => (swallowsClick = false))
  }

  onBeforeUnmount(cancel)
  return { drag, start, cancel, isDragClick: () => swallowsClick }
}

/**
 * Compares the distances from the finger to the cell centres. On a tie the earlier cell wins, and
 * an empty grid gives -1.
 */
function nearest(cells: HTMLElement[], { x, y }: Press): number {
  const distances = cells.map((cell) => {
    const { left, top, width, height } = cell.getBoundingClientRect()
    return Math.hypot(left + width / 2 - x, top + height / 2 - y)
  })
  return distances.indexOf(Math.min(...distances))
}

function scrollContainerOf(element: HTMLElement): HTMLElement | null {
  for (let at = element.parentElement; at; at = at.parentElement) if (isScrollable(at)) return at
  return null
}

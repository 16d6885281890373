/*
 * Turns pointer gestures on a cover into reports of a pressed item and of a move to another slot.
 * Pressing an item reports it at once and starts following that pointer; enough travel makes it a
 * drag, with its offset and target slot exposed as refs. Release clears the drag state before the
 * move is reported, and a short settling phase follows. Clicks come in through `tap`, which
 * ignores them for a while after a drag.
 */
import { onScopeDispose, ref, shallowRef } from 'vue'
import { oneOf } from '@/platform/read-values'
import { COVER_SLOTS, type CollectCoverItem, type CoverSlot } from '../data/collect-records'
import { followPointer } from './pointer-gesture'

const START_PX = 7
const CLICK_AFTER_DRAG_MS = 450
const SETTLE_MS = 200

export interface CoverDragReports {
  press(slot: CoverSlot, itemId: string | null): void
  move(itemId: string, slot: CoverSlot): void
}

/** Moves what lies on a cover to another slot. */
export function useCoverDrag(reports: CoverDragReports) {
  const draggedId = ref<string | null>(null)
  const settlingId = ref<string | null>(null)
  const offset = shallowRef({ x: 0, y: 0 })
  const dropSlot = ref<CoverSlot | null>(null)
  let noClicksUntil = 0
  let stop: (() => void) | undefined
  let settleTimer: ReturnType<typeof setTimeout> | undefined

  function reset(): void {
    stop?.()
    stop = undefined
    draggedId.value = null
    dropSlot.value = null
    offset.value = { x: 0, y: 0 }
  }

  function endSettling(): void {
    clearTimeout(settleTimer)
    settlingId.value = null
  }

  function settle(itemId: string): void {
    noClicksUntil = performance.now() + CLICK_AFTER_DRAG_MS
    settlingId.value = itemId
    settleTimer = setTimeout(endSettling, SETTLE_MS)
  }

  function start(event: PointerEvent, slot: CoverSlot, item: CollectCoverItem | undefined): void {
    if (event.button !== 0 || !item) return
    // Lets go of any earlier pointer, so that only one gesture writes to the shared refs.
    reset()
    endSettling()
    reports.press(slot, item.id)
    const { clientX, clientY } = event
    stop = followPointer(event, {
      move(moved) {
        const [x, y] = [moved.clientX - clientX, moved.clientY - clientY]
        if (!draggedId.value) {
          // A finger 4 pixels right and 5 down has gone about 6.4, which is still a press.
          if (Math.hypot(x, y) < START_PX) return
          draggedId.value = item.id
          noClicksUntil = performance.now() + CLICK_AFTER_DRAG_MS
        }
        moved.preventDefault()
        offset.value = { x, y }
        dropSlot.value = slotAt(moved)
      },
      up() {
        // Both values must be read before `reset` clears them.
        const target = dropSlot.value
        const wasDragged = draggedId.value !== null
        reset()
        if (!wasDragged) return
        settle(item.id)
        if (target && target !== slot) reports.move(item.id, target)
      },
      cancel() {
        // A cancelled drag settles too, but reports no move.
        if (draggedId.value) settle(item.id)
        reset()
      },
    })
  }

  onScopeDispose(() => {
    reset()
    endSettling()
  })

  return {
    draggedId,
    settlingId,
    offset,
    dropSlot,
    start,
    /** A click that only ends a drag isn't one. */
    tap(slot: CoverSlot, item: CollectCoverItem | undefined): void {
      if (performance.now() >= noClicksUntil) reports.press(slot, item?.id ?? null)
    },
  }
}

function slotAt({ clientX, clientY }: PointerEvent): CoverSlot | null {
  // The topmost element under the pointer counts, so a dragged item that takes pointer events can
  // hide the slot beneath it.
  const region = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>('[data-cover-slot]')
  return oneOf(COVER_SLOTS, region?.dataset.coverSlot) ?? null
}

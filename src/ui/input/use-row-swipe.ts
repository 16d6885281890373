import { ref, shallowRef } from 'vue'

const START_PX = 8

export type RowSwipe = ReturnType<typeof useRowSwipe>

interface Drag {
  rowId: string
  startX: number
  startY: number
  /** Where the row lay when the finger came down. */
  from: number
  offset: number
  isSwipe: boolean
}

/**
 * Rows that a swipe to the left moves aside, one at a time, to show what lies behind them. Their elements need
 * `touch-action: pan-y`, which leaves scrolling to the browser and ends the swipe when that begins.
 */
export function useRowSwipe({
  openPx,
  releasePx,
  slackPx,
}: Record<'openPx' | 'releasePx' | 'slackPx', number>) {
  const openId = ref<string | null>(null)
  const drag = shallowRef<Drag | null>(null)
  /** The press has already done its work, so no tap follows. */
  let isSpent = false

  function down(rowId: string, { clientX, clientY, isPrimary, button }: PointerEvent): void {
    if (!isPrimary || button) return
    isSpent = openId.value !== null && openId.value !== rowId
    if (isSpent) openId.value = null
    const from = openId.value === rowId ? -openPx : 0
    drag.value = { rowId, startX: clientX, startY: clientY, from, offset: from, isSwipe: false }
  }

  function move({ clientX, clientY, currentTarget, pointerId, isPrimary }: PointerEvent): void {
    const now = drag.value
    if (!now || !isPrimary) return
    const dx = clientX - now.startX
    const begins = Math.abs(dx) > START_PX && Math.abs(dx) > Math.abs(clientY - now.startY)
    if (!now.isSwipe && !begins) return
    if (!now.isSwipe) (currentTarget as HTMLElement).setPointerCapture(pointerId)
    const offset = Math.min(0, Math.max(-openPx - slackPx, now.from + dx))
    drag.value = { ...now, offset, isSwipe: true }
  }

  function up(): void {
    const { isSwipe = false, offset = 0, rowId = '' } = drag.value ?? {}
    drag.value = null
    if (!isSwipe) return
    isSpent = true
    openId.value = offset < -releasePx ? rowId : null
  }

  function close(): void {
    openId.value = null
  }

  return {
    open: (rowId: string) => void (openId.value = rowId),
    close,
    isOpen: (rowId: string) => openId.value === rowId,
    isDragged: (rowId: string) => drag.value?.rowId === rowId && drag.value.isSwipe,
    offsetOf(rowId: string): number {
      if (drag.value?.rowId === rowId) return drag.value.offset
      return openId.value === rowId ? -openPx : 0
    },
    /** Whether a tap may do what the row is for; while a row lies aside, it only puts that back. */
    takesTap(): boolean {
      const isFree = !isSpent && openId.value === null
      if (!isSpent) close()
      isSpent = false
      return isFree
    },
    /** For `v-on` of a row's element. */
    on: (rowId: string) => ({
      pointerdown: (event: PointerEvent) => down(rowId, event),
      pointermove: move,
      pointerup: up,
      pointercancel: () => void (drag.value = null),
    }),
  }
}

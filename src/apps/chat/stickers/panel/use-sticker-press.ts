import { onBeforeUnmount, ref } from 'vue'
import type { StickerPackItem } from '../data/sticker-records'

const HOLD_MS = 420
const NO_TAP_MS = 500
const SIDEWAYS_PX = 12

export interface StickerPressOptions {
  isBlocked: () => boolean
  open: (item: StickerPackItem, element: HTMLElement) => void
}

/** Tells a long press on a sticker from a tap. */
export function useStickerPress({ isBlocked, open }: StickerPressOptions) {
  const pressedId = ref<string | null>(null)
  let timer: ReturnType<typeof setTimeout> | undefined
  let start = { x: 0, y: 0 }
  let noTapUntil = 0

  function release(): void {
    clearTimeout(timer)
    pressedId.value = null
  }

  function hold(item: StickerPackItem, element: HTMLElement): void {
    release()
    noTapUntil = Date.now() + NO_TAP_MS
    open(item, element)
  }

  function down(item: StickerPackItem, { currentTarget, clientX, clientY, button, isPrimary }: PointerEvent) {
    if (isBlocked() || button || !isPrimary) return
    release()
    start = { x: clientX, y: clientY }
    pressedId.value = item.id
    timer = setTimeout(() => hold(item, currentTarget as HTMLElement), HOLD_MS)
  }

  function move({ clientX, clientY }: PointerEvent): void {
    const sideways = Math.abs(clientX - start.x)
    if (sideways > SIDEWAYS_PX && sideways > Math.abs(clientY - start.y)) release()
  }

  onBeforeUnmount(release)

  return {
    pressedId,
    release,
    /** For `v-on` of a sticker. */
    on: (item: StickerPackItem) => ({
      pointerdown: (event: PointerEvent) => down(item, event),
      pointermove: move,
      pointerup: release,
      pointercancel: release,
      pointerleave: release,
      contextmenu(event: PointerEvent) {
        event.preventDefault()
        // A finger has its long press; the keyboard and a mouse have only this.
        if (event.pointerType !== 'touch' && !isBlocked()) hold(item, event.currentTarget as HTMLElement)
      },
    }),
    /** True once when the click only ended the press that has opened the preview. */
    takesClick(): boolean {
      const ended = Date.now() < noTapUntil
      noTapUntil = 0
      return ended
    },
  }
}

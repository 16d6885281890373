import { onBeforeUnmount } from 'vue'
import { onlyTouch } from '@/ui/input/element-listeners'

export interface LongPressOptions {
  delayMs?: number
  /** A finger that travels further is scrolling. */
  tolerancePx?: number
}

export interface LongPress<Target> {
  /** For `v-on` of each element that can be pressed long. */
  on: (target: Target) => Record<string, (event: never) => void>
  /** For the element's click handler: true when that click only ended a long press. */
  takeClick: () => boolean
}

/** Calls `open` after a long press of one finger, and on a right click. */
export function useLongPress<Target = void>(
  open: (target: Target) => void,
  { delayMs = 500, tolerancePx = 10 }: LongPressOptions = {},
): LongPress<Target> {
  let timer: ReturnType<typeof setTimeout> | undefined
  let startX = 0
  let startY = 0
  let hasOpened = false

  const cancel = (): void => clearTimeout(timer)
  onBeforeUnmount(cancel)

  return {
    on: (target) => ({
      touchstart: (event: TouchEvent) => {
        cancel()
        hasOpened = false
        const touch = onlyTouch(event)
        if (!touch) return
        startX = touch.clientX
        startY = touch.clientY
        timer = setTimeout(() => {
          hasOpened = true
          open(target)
        }, delayMs)
      },
      touchmove: (event: TouchEvent) => {
        const touch = onlyTouch(event)
        const travel = touch && Math.max(Math.abs(touch.clientX - startX), Math.abs(touch.clientY - startY))
        if (travel === undefined || travel > tolerancePx) cancel()
      },
      touchend: (event: TouchEvent) => {
        cancel()
        if (hasOpened && event.cancelable) event.preventDefault()
      },
      touchcancel: cancel,
      contextmenu: (event: MouseEvent) => {
        event.preventDefault()
        cancel()
        const byTouch = (event as PointerEvent).pointerType === 'touch'
        // Android sends this in the middle of a long press as well.
        if (!byTouch || !hasOpened) open(target)
        hasOpened = byTouch
      },
    }),
    takeClick: () => {
      const ended = hasOpened
      hasOpened = false
      return ended
    },
  }
}

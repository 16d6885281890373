/*
 * Opens the menu of a line after a press of 520 ms or on a contextmenu event. One timer and one
 * pressed id serve all lines, so a new press ends the one before.
 */
import { onBeforeUnmount, ref } from 'vue'
import type { MeetMessageRow } from '../data/meet-rows'

const LONG_MS = 520

/** A finger that rests on a line, or a right click, opens the line's menu. */
export function useLinePress(
  open: (row: MeetMessageRow) => void,
  isPressable: (row: MeetMessageRow) => boolean,
) {
  const pressedId = ref('')
  let timer: ReturnType<typeof setTimeout> | undefined

  function cancel(): void {
    clearTimeout(timer)
    pressedId.value = ''
  }
  onBeforeUnmount(cancel)

  return {
    pressedId,
    cancel,
    on: (row: MeetMessageRow) => ({
      pointerdown: (): void => {
        cancel()
        if (!isPressable(row)) return
        pressedId.value = row.messageId
        timer = setTimeout(() => {
          cancel()
          open(row)
        }, LONG_MS)
      },
      pointerup: cancel,
      pointercancel: cancel,
      pointerleave: cancel,
      contextmenu: (event: MouseEvent): void => {
        if (!isPressable(row)) return
        event.preventDefault()
        // A long press can raise this event before the timer runs out; without the cancel the menu
        // would open twice.
        cancel()
        open(row)
      },
    }),
  }
}

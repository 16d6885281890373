import { onScopeDispose } from 'vue'
import { followPointer } from '../cover/pointer-gesture'

const LONG_PRESS_MS = 460
const TOLERANCE_PX = 8
/** The release that ends a long press opens nothing. */
const NO_TAPS_MS = 650

/** Tells a tap on a cover from a long press. */
export function useCoverPress(onLongPress: (folderId: string) => void) {
  let noTapsUntil = 0
  let end: () => void = () => undefined
  onScopeDispose(() => end())

  return {
    /** Any press ends the one before it; only some covers can be pressed long. */
    press(event: PointerEvent, folderId: string, canPressLong: boolean): void {
      end()
      if (!canPressLong || event.button !== 0) return
      const timer = setTimeout(() => {
        end()
        noTapsUntil = performance.now() + NO_TAPS_MS
        onLongPress(folderId)
      }, LONG_PRESS_MS)
      const letGo = followPointer(event, {
        move({ clientX, clientY }) {
          if (Math.hypot(clientX - event.clientX, clientY - event.clientY) >= TOLERANCE_PX) end()
        },
        up: () => end(),
        cancel: () => end(),
      })
      end = () => {
        clearTimeout(timer)
        letGo()
      }
    },
    areTapsIgnored: () => performance.now() < noTapsUntil,
  }
}

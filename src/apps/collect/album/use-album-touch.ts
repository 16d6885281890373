/*
 * Follows one press from pointerdown to its end and decides what it was. A timer reports a long
 * press unless movement, release or cancelling stops it first. After a long press or swipe a quiet
 * time begins, in which the click handler swallows clicks; other clicks outside photos and
 * controls are taps.
 */
import { onScopeDispose, ref } from 'vue'

const MOVED_PX = 10
const LONG_PRESS_MS = 520
/** The click that follows a long press or a swipe is no tap. */
const QUIET_MS = 450

const PHOTO = '[data-album-photo]'
/**
 * Photos are left out here although they may be buttons, so a long press can begin on them.
 */
const INTERACTIVE = `a, input, textarea, select, button:not(${PHOTO}), [role=button]`

const isWithin = ({ target }: Event, selector: string): boolean =>
  target instanceof Element && target.closest(selector) !== null

/** Tells taps, long presses and swipes on the pages apart. */
export function useAlbumTouch(on: {
  touch: () => void
  tap: () => void
  longPress: (itemId: string) => void
}) {
  const pressedItemId = ref<string | null>(null)
  let start: { x: number; y: number } | null = null
  let hasMoved = false
  let quietUntil = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  const isQuiet = (): boolean => Date.now() < quietUntil
  const stayQuiet = (): void => void (quietUntil = Date.now() + QUIET_MS)

  function letGo(): void {
    clearTimeout(timer)
    pressedItemId.value = null
    start = null
  }
  onScopeDispose(letGo)

  return {
    pressedItemId,
    isQuiet,
    onPointerdown(event: PointerEvent): void {
      on.touch()
      letGo()
      // Set before the early return, so that a swipe starting on a link or button is noticed too.
      start = { x: event.clientX, y: event.clientY }
      hasMoved = false
      if ((event.pointerType === 'mouse' && event.button !== 0) || isWithin(event, INTERACTIVE)) return
      const entry = (event.target as Element).closest<HTMLElement>('[data-album-item]')
      const itemId = entry?.dataset.albumItem
      if (!itemId) return
      pressedItemId.value = itemId
      timer = setTimeout(() => {
        // Clearing the start first keeps later movement of the same finger from counting as a
        // swipe.
        letGo()
        stayQuiet()
        on.longPress(itemId)
      }, LONG_PRESS_MS)
    },
    onPointermove({ clientX, clientY }: PointerEvent): void {
      // The distance has to be over 10 px: 6 across and 8 down is exactly 10 and still no swipe.
      if (!start || hasMoved || Math.hypot(clientX - start.x, clientY - start.y) <= MOVED_PX) return
      hasMoved = true
      clearTimeout(timer)
      pressedItemId.value = null
    },
    onPointerup(): void {
      if (hasMoved) stayQuiet()
      // Presses on some buttons never begin here, but they end here.
      hasMoved = false
      letGo()
    },
    onPointercancel(): void {
      letGo()
      hasMoved = false
    },
    /** Before the click reaches what it meant. */
    onClick(event: MouseEvent): void {
      if (isQuiet()) {
        // Keeps the click from links and buttons further down as well.
        event.preventDefault()
        event.stopPropagation()
      } else if (!isWithin(event, `${PHOTO}, ${INTERACTIVE}`)) on.tap()
    },
  }
}

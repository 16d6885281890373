/*
 * Puts an attribute on the enabled button that a pointer goes down on, and takes it off when that
 * pointer is lifted or cancelled. A watcher ties the listeners to the root element: it adds them
 * once the element is there and removes them, along with the mark, when the element changes or the
 * scope ends.
 */
import { onScopeDispose, watch, type Ref } from 'vue'

const PRESSED = 'data-wish-pressed'

/** Marks the button that a finger holds down, for as long as it does: a phone's own pressed look comes late. */
export function useWishPressedState(root: Readonly<Ref<HTMLElement | null>>): void {
  let pressed: Element | null = null
  let pointer: number | null = null

  function clear(): void {
    pressed?.removeAttribute(PRESSED)
    pressed = pointer = null
  }

  function onDown(event: PointerEvent): void {
    if (event.pointerType === 'mouse' && event.button !== 0) return
    const button = (event.target as Element | null)?.closest('button')
    if (!button || button.disabled || !root.value?.contains(button)) return
    clear()
    button.setAttribute(PRESSED, '')
    pressed = button
    pointer = event.pointerId
  }
  const onUp = ({ pointerId }: PointerEvent) => {
    // Another finger's release leaves the mark alone.
    if (pointer === null || pointer === pointerId) clear()
  }

  const stop = watch(
    root,
    (element, _before, onCleanup) => {
      if (!element) return
      element.addEventListener('pointerdown', onDown)
      // On the window, since a finger may leave the root before it lifts.
      window.addEventListener('pointerup', onUp)
      window.addEventListener('pointercancel', onUp)
      onCleanup(() => {
        element.removeEventListener('pointerdown', onDown)
        window.removeEventListener('pointerup', onUp)
        window.removeEventListener('pointercancel', onUp)
        clear()
      })
    },
    { immediate: true, flush: 'post' },
  )
  onScopeDispose(stop)
}

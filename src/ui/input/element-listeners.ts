import { watch } from 'vue'
import type { Ref } from 'vue'

export type ElementRef = Readonly<Ref<HTMLElement | null | undefined>>

/** Runs `attach` for the element while it is there; listeners given the signal end with it. */
export function whileElement(
  elementRef: ElementRef,
  attach: (element: HTMLElement, signal: AbortSignal) => void,
): void {
  watch(
    elementRef,
    (element, _before, onCleanup) => {
      if (!element) return
      const ending = new AbortController()
      onCleanup(() => ending.abort())
      attach(element, ending.signal)
    },
    { immediate: true, flush: 'post' },
  )
}

/** The finger of a one-finger touch. */
export function onlyTouch(event: TouchEvent): Touch | undefined {
  return event.touches.length === 1 ? event.touches[0] : undefined
}

/** The finger doesn't scroll. A flick that the browser takes for scrolling swallows the tap that follows it. */
export function cancelTouch(event: TouchEvent): void {
  if (event.cancelable) event.preventDefault()
}

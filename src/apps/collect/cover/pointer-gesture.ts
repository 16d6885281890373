export interface GestureHandlers {
  move(event: PointerEvent): void
  up(event: PointerEvent): void
  cancel(): void
}

/** Follows the finger that `event` put down, wherever it goes; returns how to let go of it. */
export function followPointer({ pointerId }: PointerEvent, handlers: GestureHandlers): () => void {
  const ends = new AbortController()
  const on = (type: string, handle: (event: PointerEvent) => void) =>
    window.addEventListener(
      type,
      (event) => (event as PointerEvent).pointerId === pointerId && handle(event as PointerEvent),
      { passive: false, signal: ends.signal },
    )
  const stop = () => ends.abort()
  on('pointermove', handlers.move)
  on('pointerup', (event) => {
    stop()
    handlers.up(event)
  })
  on('pointercancel', () => {
    stop()
    handlers.cancel()
  })
  return stop
}

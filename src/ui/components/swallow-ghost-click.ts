export const GHOST_CLICK_MS = 450

let stopSwallowing: (() => void) | undefined

/**
 * Takes away the click that the browser still sends after the touch that closed an overlay,
 * so that it doesn't land on what lay beneath. With a pointer's id, only that pointer's click.
 */
export function swallowGhostClick(pointerId?: number): () => void {
  stopSwallowing?.()
  const ending = new AbortController()
  const timer = setTimeout(stop, GHOST_CLICK_MS)

  function stop(): void {
    clearTimeout(timer)
    ending.abort()
  }

  document.addEventListener(
    'click',
    (event) => {
      const from = (event as PointerEvent).pointerId
      if (pointerId !== undefined && from !== undefined && from !== pointerId) return
      event.preventDefault()
      event.stopImmediatePropagation()
      stop()
    },
    { capture: true, signal: ending.signal },
  )
  stopSwallowing = stop
  return stop
}

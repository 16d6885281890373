import type { Stage } from '../stage'

/** Nothing else on the canvas may act on it, the orbit controls least of all. */
function swallow(event: PointerEvent): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/**
 * Brings each gesture to posing first, and leaves to the orbit controls what it doesn't take. Call this before
 * they listen: older web views ask listeners of one element in the order in which they came.
 */
export function listenToPointers(stage: Stage, canvas: HTMLElement): () => void {
  /** Those that turn the camera. While there are any, a further finger zooms instead of dragging. */
  const turning = new Set<number>()

  const press = (event: PointerEvent): void => {
    stage.requestRender()
    if (stage.dragPointer !== null) return swallow(event)
    // A lone finger: whatever ended outside the canvas is over.
    if (event.isPrimary) turning.clear()
    if (turning.size > 0 || !stage.posing?.press(event)) {
      turning.add(event.pointerId)
      return
    }
    stage.dragPointer = event.pointerId
    canvas.setPointerCapture(event.pointerId)
    swallow(event)
  }
  const move = (event: PointerEvent): void => {
    if (stage.dragPointer === null) return
    stage.requestRender()
    if (event.pointerId === stage.dragPointer) stage.posing?.move(event)
    swallow(event)
  }
  const release = (event: PointerEvent): void => {
    stage.requestRender()
    // The orbit controls know only the pointers whose press they saw.
    if (!turning.delete(event.pointerId)) swallow(event)
    if (stage.dragPointer !== event.pointerId) return
    stage.dragPointer = null
    stage.posing?.release(event, event.type === 'pointercancel')
  }
  const listeners = { pointerdown: press, pointermove: move, pointerup: release, pointercancel: release }
  for (const [name, listener] of Object.entries(listeners))
    canvas.addEventListener(name, listener as EventListener, { capture: true })
  return () => {
    for (const [name, listener] of Object.entries(listeners))
      canvas.removeEventListener(name, listener as EventListener, { capture: true })
  }
}

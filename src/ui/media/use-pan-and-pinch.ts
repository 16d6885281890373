export interface PanAndPinchTarget {
  isLocked: () => boolean
  read: () => { scale: number; x: number; y: number }
  /** What isn't given stays as it is; the target keeps its own limits. */
  change: (next: { scale?: number; x?: number; y?: number }) => void
}

interface Point {
  x: number
  y: number
}

/** One finger moves, two fingers and the wheel scale. */
export function usePanAndPinch({ isLocked, read, change }: PanAndPinchTarget) {
  const pointers = new Map<number, Point>()
  let pan: { from: Point; start: Point } | null = null
  let pinch: { distance: number; scale: number } | null = null

  function startPan(from: Point): void {
    const { x, y } = read()
    pan = { from, start: { x, y } }
  }

  function spread(): number {
    const [first, second] = [...pointers.values()]
    return first && second ? Math.hypot(first.x - second.x, first.y - second.y) : 0
  }

  return {
    onPointerdown(event: PointerEvent): void {
      if (isLocked()) return
      ;(event.currentTarget as Element).setPointerCapture(event.pointerId)
      const point = { x: event.clientX, y: event.clientY }
      pointers.set(event.pointerId, point)
      if (pointers.size === 2) {
        pan = null
        pinch = { distance: spread(), scale: read().scale }
      } else startPan(point)
    },

    onPointermove(event: PointerEvent): void {
      if (isLocked() || !pointers.has(event.pointerId)) return
      const point = { x: event.clientX, y: event.clientY }
      pointers.set(event.pointerId, point)
      if (pointers.size > 1 && pinch && pinch.distance > 0) {
        change({ scale: (spread() / pinch.distance) * pinch.scale })
      } else if (pan) {
        change({ x: pan.start.x + point.x - pan.from.x, y: pan.start.y + point.y - pan.from.y })
      }
    },

    onPointerend(event: PointerEvent): void {
      pointers.delete(event.pointerId)
      const [last] = pointers.values()
      if (pointers.size < 2) pinch = null
      if (!last) pan = null
      else if (pointers.size === 1) startPan(last)
    },

    onWheel(event: WheelEvent): void {
      if (!isLocked()) change({ scale: read().scale * Math.exp(-event.deltaY / 400) })
    },
  }
}

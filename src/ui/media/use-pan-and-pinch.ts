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

/** How far the finger has come since it was put down. */
export type DragMove = (dx: number, dy: number) => void

/** One finger moves, two fingers and the wheel scale. */
export function usePanAndPinch({ isLocked, read, change }: PanAndPinchTarget) {
  const pointers = new Map<number, Point>()
  let drag: { from: Point; move: DragMove } | null = null
  let pinch: { distance: number; scale: number } | null = null

  function startPan(from: Point): void {
    const { x, y } = read()
    drag = { from, move: (dx, dy) => change({ x: x + dx, y: y + dy }) }
  }

  function spread(): number {
    const [first, second] = [...pointers.values()]
    return first && second ? Math.hypot(first.x - second.x, first.y - second.y) : 0
  }

  return {
    /** With `move` a single finger does that in place of moving the picture. */
    onPointerdown(event: PointerEvent, move?: DragMove): void {
      if (isLocked()) return
      ;(event.currentTarget as Element).setPointerCapture(event.pointerId)
      const point = { x: event.clientX, y: event.clientY }
      pointers.set(event.pointerId, point)
      if (pointers.size === 2) {
        drag = null
        pinch = { distance: spread(), scale: read().scale }
      } else if (move) drag = { from: point, move }
      else startPan(point)
    },

    onPointermove(event: PointerEvent): void {
      if (isLocked() || !pointers.has(event.pointerId)) return
      const point = { x: event.clientX, y: event.clientY }
      pointers.set(event.pointerId, point)
      if (pointers.size > 1 && pinch && pinch.distance > 0) {
        change({ scale: (spread() / pinch.distance) * pinch.scale })
      } else drag?.move(point.x - drag.from.x, point.y - drag.from.y)
    },

    onPointerend(event: PointerEvent): void {
      pointers.delete(event.pointerId)
      const [last] = pointers.values()
      if (pointers.size < 2) pinch = null
      if (!last) drag = null
      else if (pointers.size === 1) startPan(last)
    },

    onWheel(event: WheelEvent): void {
      if (!isLocked()) change({ scale: read().scale * Math.exp(-event.deltaY / 400) })
    },
  }
}

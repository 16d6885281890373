const EDGE_PX = 64
const STEP_PX = 18

export interface RowBounds {
  top: number
  bottom: number
}

/** The place among the others that a row dragged to `pointerY` would take. */
export function reorderDropIndex(
  rows: readonly RowBounds[],
  pointerY: number,
  draggedIndex: number,
): number | null {
  const middles = rows.map(({ top, bottom }) => (top + bottom) / 2)
  if (!Number.isFinite(pointerY) || !middles.some(Number.isFinite)) return null
  return middles.filter((middle, index) => index !== draggedIndex && middle < pointerY).length
}

const numberOr0 = (value: number): number => (Number.isFinite(value) ? value : 0)

/** How far a list scrolls in one frame while a row is held near its edge; faster towards the edge. */
export function dragAutoScrollStep({
  pointerY,
  viewportTop: top,
  viewportBottom: bottom,
  canScrollUp,
  canScrollDown,
  edgePx = EDGE_PX,
  maxStep = STEP_PX,
}: {
  pointerY: number
  viewportTop: number
  viewportBottom: number
  canScrollUp: boolean
  canScrollDown: boolean
  edgePx?: number
  maxStep?: number
}): number {
  if (![pointerY, top, bottom].every(Number.isFinite) || bottom <= top) return 0
  const edge = Math.max(0, numberOr0(edgePx))
  const most = Math.max(1, Math.round(numberOr0(maxStep)))
  const stepFor = (depth: number) => Math.max(1, Math.round(most * Math.min(1, depth / Math.max(1, edge))))
  if (canScrollUp && pointerY < top + edge) return -stepFor(top + edge - pointerY)
  if (canScrollDown && pointerY > bottom - edge) return stepFor(pointerY - bottom + edge)
  return 0
}

/** The blocks that are rendered, and how much room the others take before and after them. */
export interface BlockWindow {
  from: number
  /** Not rendered any more. */
  to: number
  above: number
  below: number
}

const sum = (heights: readonly number[]): number => heights.reduce((total, height) => total + height, 0)

/**
 * The part of a list around what is seen: from the block `first` on, or the last blocks without one.
 * `margin` is rendered beyond each edge.
 */
export function blockWindow(
  heights: readonly number[],
  first: number | null,
  viewHeight: number,
  margin: number,
): BlockWindow {
  const count = heights.length
  let from = first === null ? count : Math.min(first, count)
  let to = from
  let before = 0
  let after = 0
  while (to < count && after < viewHeight + margin) after += heights[to++]!
  const wanted = first === null ? viewHeight + margin : margin
  while (from > 0 && before < wanted) before += heights[--from]!
  return { from, to, above: sum(heights.slice(0, from)), below: sum(heights.slice(to)) }
}

/** The block that lies `px` below the start of the list. */
export function blockAt(heights: readonly number[], px: number): number {
  let end = 0
  const index = heights.findIndex((height) => (end += height) > px)
  return index < 0 ? Math.max(0, heights.length - 1) : index
}

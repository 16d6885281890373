import type { Box3 } from 'three'

/** Boxes that meet by less than this in height, or whose centres differ by less, count as level. */
const TINY = 1e-6

export interface BoxPush {
  readonly axis: 'x' | 'z'
  readonly direction: 1 | -1
  /** The overlap and the clearance: what the two boxes have to move apart. */
  readonly distance: number
  readonly overlap: number
}

export function intervalGap(aMin: number, aMax: number, bMin: number, bMax: number): number {
  if (aMax < bMin) return bMin - aMax
  if (bMax < aMin) return aMin - bMax
  return 0
}

const AXES = ['x', 'y', 'z'] as const

/** 0 for boxes that touch or overlap, null when one of them is empty. */
export function boxGap(a: Box3 | null, b: Box3 | null): number | null {
  if (!a || !b || a.isEmpty() || b.isEmpty()) return null
  return Math.hypot(...AXES.map((axis) => intervalGap(a.min[axis], a.max[axis], b.min[axis], b.max[axis])))
}

/** How b has to move, or a the other way, until the boxes stand `clearance` apart. Never up or down. */
export function boxOverlapPush(a: Box3 | null, b: Box3 | null, clearance = 0.01): BoxPush | null {
  if (!a || !b || !a.intersectsBox(b)) return null
  const overlapOn = (axis: 'x' | 'y' | 'z') =>
    Math.min(a.max[axis], b.max[axis]) - Math.max(a.min[axis], b.min[axis])
  if (overlapOn('y') <= TINY) return null
  const axis = overlapOn('x') <= overlapOn('z') ? 'x' : 'z'
  const overlap = overlapOn(axis)
  const centerDifference = (b.min[axis] + b.max[axis] - a.min[axis] - a.max[axis]) / 2
  return {
    axis,
    direction: centerDifference < -TINY ? -1 : 1,
    distance: overlap + Math.max(0, clearance),
    overlap,
  }
}

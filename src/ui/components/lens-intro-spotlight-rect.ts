/**
 * Computes the rectangle to light up around a target, in the window's coordinates. The target is
 * first clipped to the window, then measured, and only then widened by the margin and clipped
 * again.
 */
export interface SpotlightRect {
  top: number
  left: number
  width: number
  height: number
}

const MIN_TARGET = 1
const MIN_VISIBLE_WIDTH = 32
const MIN_VISIBLE_HEIGHT = 48
const MARGIN = 8

/** The lit hole of a coach mark around its target; none while too little of the target is on screen. */
export function lensIntroSpotlightRect(
  target: SpotlightRect | null | undefined,
  viewport: { width: number; height: number },
): SpotlightRect | null {
  if (!target || target.width < MIN_TARGET || target.height < MIN_TARGET) return null
  // Asking for "greater than zero" and negating it refuses NaN as well.
  if (!(viewport.width > 0 && viewport.height > 0)) return null
  const top = Math.max(0, target.top)
  const bottom = Math.min(viewport.height, target.top + target.height)
  const left = Math.max(0, target.left)
  const right = Math.min(viewport.width, target.left + target.width)
  // The limits apply to the visible part before the margin, so the smallest hole away from the
  // edges is 48 by 64.
  if (bottom - top < MIN_VISIBLE_HEIGHT || right - left < MIN_VISIBLE_WIDTH) return null
  const holeTop = Math.max(0, top - MARGIN)
  const holeLeft = Math.max(0, left - MARGIN)
  return {
    top: holeTop,
    left: holeLeft,
    width: Math.min(viewport.width, right + MARGIN) - holeLeft,
    height: Math.min(viewport.height, bottom + MARGIN) - holeTop,
  }
}

const WIDTH = 220
const EDGE = 16

export interface PopoverAnchor {
  /** Middle of the popover, and the point that its arrow ends above. */
  x: number
  y: number
  /** From the popover's middle to its arrow. */
  arrowShift: number
}

/** Above the middle of a sticker, as far as the screen's edges leave it there. */
export function popoverAnchor(
  { left, top, width }: { left: number; top: number; width: number },
  screenWidth: number,
): PopoverAnchor {
  const reach = EDGE + Math.min(WIDTH, screenWidth - 2 * EDGE) / 2
  const middle = left + width / 2
  const x = Math.min(screenWidth - reach, Math.max(reach, middle))
  return { x, y: top, arrowShift: middle - x }
}

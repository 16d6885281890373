import type { SpotlightRect } from '@/ui/components/lens-intro-spotlight-rect'

interface Size {
  width: number
  height: number
}

const RADIUS = 18
const GAP = 14
const MARGIN = 16
/** Kept free for the card below. */
const CARD_HEIGHT = 168
const ROOM_ABOVE = 160

/** Everything but the lit hole, to be filled by the even-odd rule. */
export function spotlightCutoutPath({ width, height }: Size, hole: SpotlightRect): string {
  const r = Math.max(0, Math.min(RADIUS, hole.width / 2, hole.height / 2))
  const [across, down] = [hole.width - 2 * r, hole.height - 2 * r]
  const corner = (x: number, y: number) => `a${r} ${r} 0 0 1 ${x} ${y}`
  return [
    `M0 0 H${width} V${height} H0 Z`,
    `M${hole.left + r} ${hole.top} h${across} ${corner(r, r)} v${down} ${corner(-r, r)}`,
    `h${-across} ${corner(-r, -r)} v${-down} ${corner(r, -r)} Z`,
  ].join(' ')
}

/** Where the two rectangles overlap. */
export function intersectRects(a: SpotlightRect, b: SpotlightRect): SpotlightRect | null {
  const top = Math.max(a.top, b.top)
  const left = Math.max(a.left, b.left)
  const width = Math.min(a.left + a.width, b.left + b.width) - left
  const height = Math.min(a.top + a.height, b.top + b.height) - top
  return width >= 1 && height >= 1 ? { top, left, width, height } : null
}

/** The card stands above its target where there is room, else below; its tail points at the middle. */
export function introCardPlace(target: SpotlightRect, viewport: Size) {
  const width = Math.min(300, Math.max(200, viewport.width - 2 * MARGIN))
  const centre = target.left + target.width / 2
  const left = between(MARGIN, centre - width / 2, viewport.width - width - MARGIN)
  const isAbove = target.top > ROOM_ABOVE
  const distance = isAbove ? viewport.height - target.top : target.top + target.height
  const offset = between(MARGIN, distance + GAP, viewport.height - MARGIN - CARD_HEIGHT)
  return {
    isAbove,
    width,
    left,
    top: isAbove ? undefined : offset,
    bottom: isAbove ? offset : undefined,
    tailLeft: Math.min(width - 28, Math.max(MARGIN, centre - left - 6)),
  }
}

const between = (least: number, wanted: number, most: number): number =>
  Math.max(least, Math.min(wanted, most))

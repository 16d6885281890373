/**
 * Supplies the extras that can accompany a sticker's body, as ready SVG strings placed in the same
 * 200 by 200 space. Shapes that recur are kept as paths around their own origin and placed by put,
 * while open strokes go through written. The behind flag is the only thing drawSticker needs
 * besides the drawing, to decide whether it paints it before or after the body.
 */
export type StickerThing =
  | 'hearts'
  | 'heart'
  | 'sparks'
  | 'sweat'
  | 'sleep'
  | 'tears'
  | 'question'
  | 'steam'
  | 'dots'
  | 'flower'
  | 'sun'
  | 'flag'
  | 'blanket'
  | 'gloom'

/**
 * Leaving the flag out means in front. Only sun and flag set it.
 */
interface Thing {
  /**
   * Positions are fixed and don't follow the face of a body, though the drawing tilts and moves
   * along with it.
   */
  drawing: string
  /** Lies behind the body. */
  behind?: boolean
}

/**
 * Centred near 0 0, with the lower tip at y 12, so that scaling keeps it in place.
 */
const HEART = 'M0 12C-18 0-13-15-3-11L0-7L3-11C13-15 18 0 0 12Z'
/**
 * Four points 13 from the middle, with the curves between them pulled in close to it.
 */
const SPARK = 'M0-13Q2-2 13 0Q2 2 0 13Q-2 2-13 0Q-2-2 0-13Z'
const TEAR = 'M0-9Q9 4 0 9Q-9 4 0-9Z'

/**
 * Moves first and scales second, so size grows the shape around x and y: the held heart at y 142
 * and size 1.7 has its tip at 142 + 12 * 1.7 = 162.4.
 */
const put = (path: string, x: number, y: number, colour: string, size = 1): string =>
  `<path d="${path}" transform="translate(${x} ${y}) scale(${size})" fill="${colour}"/>`

/**
 * Relies on the round caps set by drawSticker's group. The dot of the question mark is a stroke
 * just 0.1 long that those caps turn into a visible point.
 */
const written = (path: string, colour: string, width = 6): string =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}"/>`

/** What the little ones hold, and what flies around them. */
export const STICKER_THINGS: Record<StickerThing, Thing> = {
  hearts: {
    drawing:
      put(HEART, 168, 48, '#ff7f7f', 1.15) +
      put(HEART, 30, 62, '#ffa6a0', 0.85) +
      put(HEART, 150, 22, '#ffb9b3', 0.65),
  },
  heart: { drawing: put(HEART, 100, 142, '#ff7070', 1.7) },
  sparks: {
    drawing:
      put(SPARK, 172, 46, '#ffc93d', 1.05) +
      put(SPARK, 28, 54, '#ffd970', 0.8) +
      put(SPARK, 156, 20, '#ffe08a', 0.55),
  },
  sweat: { drawing: put(TEAR, 160, 66, '#8cc5ee', 1.4) + put(TEAR, 172, 88, '#a9d5f4', 0.9) },
  sleep: { drawing: written('M148 40h16l-16 18h16M170 16h11l-11 13h11', '#a594d6', 5.5) },
  tears: {
    drawing:
      '<path d="M72 112Q66 128 62 150M128 112Q134 128 138 150" fill="none" stroke="#8cc5ee" stroke-width="9"/><ellipse cx="56" cy="170" rx="22" ry="6" fill="#a9d5f4"/><ellipse cx="144" cy="170" rx="22" ry="6" fill="#a9d5f4"/>',
  },
  question: { drawing: written('M154 34q2-13 14-12t10 13q-2 8-11 11v6M167 64v.1', '#8fb4e0', 7) },
  steam: {
    drawing:
      written('M58 34q-8-8 0-14M142 34q8-8 0-14', '#d8cfc8', 6) +
      written('M160 52l-9 5 3-11M165 46l9-6-2 12', '#f0604c', 5),
  },
  dots: {
    drawing:
      '<g fill="#b7aaa0"><circle cx="144" cy="30" r="5"/><circle cx="160" cy="30" r="5"/><circle cx="176" cy="30" r="5"/></g>',
  },
  flower: {
    drawing:
      '<path d="M100 166V146" stroke="#7cab5f" stroke-width="5"/><g fill="#fff" stroke="#f3d4d0" stroke-width="1.5"><circle cx="100" cy="126" r="8.5"/><circle cx="111" cy="134" r="8.5"/><circle cx="107" cy="147" r="8.5"/><circle cx="93" cy="147" r="8.5"/><circle cx="89" cy="134" r="8.5"/></g><circle cx="100" cy="138" r="7" fill="#ffc93d"/>',
  },
  sun: {
    behind: true,
    drawing:
      '<circle cx="42" cy="42" r="17" fill="#ffc93d"/>' +
      written('M42 14v-4M22 22l-4-4M14 42h-5M62 22l4-4M22 62l-4 4', '#ffc93d', 5),
  },
  flag: {
    behind: true,
    drawing:
      '<path d="M22 100V18" stroke="#9a6a48" stroke-width="5"/><path d="M24 20Q38 12 52 20T80 20V46Q66 38 52 46T24 46Z" fill="#ff8b6e"/>' +
      put(SPARK, 52, 33, '#fff', 0.65),
  },
  blanket: {
    drawing:
      '<path d="M34 136Q100 118 166 136V164Q166 178 152 178H48Q34 178 34 164Z" fill="#a9c7e8"/><path d="M34 136Q100 118 166 136V146Q100 128 34 146Z" fill="#fff"/><g fill="#fff" opacity=".7"><circle cx="66" cy="158" r="4"/><circle cx="100" cy="152" r="4"/><circle cx="134" cy="158" r="4"/></g>',
  },
  gloom: { drawing: written('M60 58v14M72 54v20M84 52v14', '#8d9cc4', 4) },
}

/**
 * Holds the figures that stickers are built from, as fixed SVG strings in one 200 by 200 space,
 * along with the points where a face and arms are to be attached. Nothing is composed here:
 * drawSticker reads an entry, paints its shape and lays the face over it. Legs are part of the
 * shape because they don't change, while arms are left to drawSticker since their pose is chosen
 * per sticker. The names are the keys of the record, so a new one doesn't compile until it has an
 * entry.
 */
export type StickerBody = 'toast' | 'peach' | 'heart' | 'cloud' | 'cup' | 'star' | 'cake' | 'sprout'

/**
 * The optional numbers count as 1 when left out. Size scales the face around its middle: the cup's
 * 0.9 brings eyes drawn at 20 to either side to 18, so they sit at x 74 and 110. Girth stretches
 * only the arms, and only sideways.
 */
interface Body {
  /**
   * Painted in the order written, so legs come first and the body hides their upper ends, with
   * highlights last. Strokes name no caps or joins, because the group in drawSticker sets round
   * ones for everything inside it.
   */
  shape: string
  /** Colour of arms and legs; without one it has none. */
  limb?: string
  /** Middle between the eyes. */
  face: [x: number, y: number]
  /** Of the face. */
  size?: number
  /** How far apart the shoulders are. */
  girth?: number
}

/**
 * Two strokes 18 to either side of x 100, running 13 down from y. The colour is passed separately
 * from limb, so both must be given the same value for legs and arms to match.
 */
const legs = (colour: string, y: number): string =>
  `<path d="M82 ${y}v13M118 ${y}v13" fill="none" stroke="${colour}" stroke-width="13"/>`

/**
 * Only toast and peach have limbs, so choosing arms for the others draws nothing. The face sits
 * lower where something stands on top, as with the candle on the cake or the leaves of the sprout,
 * both at y 126.
 */
export const STICKER_BODIES: Record<StickerBody, Body> = {
  toast: {
    limb: '#dca35f',
    face: [100, 100],
    shape:
      legs('#dca35f', 162) +
      '<path d="M50 90C30 84 32 50 62 46C78 34 122 34 138 46C168 50 170 84 150 90V152Q150 166 136 166H64Q50 166 50 152Z" fill="#dca35f"/>' +
      '<path d="M59 84C42 80 43 57 66 54C81 43 119 43 134 54C157 57 158 80 141 84V147Q141 157 131 157H69Q59 157 59 147Z" fill="#fff0cd"/>' +
      '<path d="M64 66q5-5 11-6" fill="none" stroke="#fff" stroke-width="5"/>',
  },
  peach: {
    limb: '#f88f84',
    face: [100, 98],
    girth: 1.16,
    shape:
      legs('#f88f84', 160) +
      '<path d="M100 52C122 30 168 46 166 98C164 140 130 164 100 168C70 164 36 140 34 98C32 46 78 30 100 52Z" fill="#ffb7a6"/>' +
      '<path d="M100 168C130 164 164 140 166 98C167 78 161 63 151 54C160 100 142 146 88 165Z" fill="#ff9c90" opacity=".5"/>' +
      '<path d="M100 52q-5 12-1 24" fill="none" stroke="#f58a80" stroke-width="4"/>' +
      '<path d="M100 50q0-12 8-19" fill="none" stroke="#9a6a48" stroke-width="5"/>' +
      '<path d="M106 38C116 20 140 20 150 30C142 46 122 50 106 38Z" fill="#9cc47d"/><path d="M112 37q14-8 28-6" fill="none" stroke="#7cab5f" stroke-width="3"/>',
  },
  heart: {
    face: [100, 92],
    shape:
      '<path d="M100 166C40 126 24 94 32 66C42 34 82 32 100 62C118 32 158 34 168 66C176 94 160 126 100 166Z" fill="#ff8b8b"/><path d="M50 70q5-14 19-14" fill="none" stroke="#ffc4bf" stroke-width="8"/>',
  },
  cloud: {
    face: [100, 112],
    shape:
      '<path d="M58 150C28 150 22 112 50 106C46 72 84 60 98 80C114 54 158 66 152 104C184 106 180 150 148 150Z" fill="#cfe4f6"/><path d="M58 138C46 138 38 130 39 120" fill="none" stroke="#fff" stroke-width="7"/>',
  },
  cup: {
    face: [92, 118],
    size: 0.9,
    shape:
      '<path d="M138 96h12q16 0 16 17t-17 18h-13" fill="none" stroke="#8fb98b" stroke-width="11"/>' +
      '<path d="M42 80H142V132Q142 166 108 166H76Q42 166 42 132Z" fill="#a9cfa4"/><ellipse cx="92" cy="80" rx="50" ry="13" fill="#7b5140"/><path d="M78 80q14-9 28 0q-14 9-28 0z" fill="#e9cba6"/>',
  },
  star: {
    face: [100, 104],
    size: 0.86,
    shape:
      '<path d="M100 34L121 76L168 82L133 114L142 161L100 138L58 161L67 114L32 82L79 76Z" fill="#ffd84d" stroke="#ffd84d" stroke-width="16"/><path d="M92 56l-8 16" fill="none" stroke="#fff0ad" stroke-width="7"/>',
  },
  cake: {
    face: [100, 126],
    size: 0.9,
    shape:
      '<path d="M38 102H162V150Q162 164 148 164H52Q38 164 38 150Z" fill="#ffe6b8"/>' +
      '<path d="M36 96Q36 76 58 76H142Q164 76 164 96V106Q164 118 153 118T142 106Q142 116 131 116T120 106Q120 114 110 114T100 106Q100 116 90 116T80 106Q80 114 69 114T58 106Q58 118 47 118T36 106Z" fill="#ffb3b8"/>' +
      '<path d="M100 76V50" stroke="#8fc3e8" stroke-width="8"/><path d="M100 42q-10-10 0-22q10 12 0 22z" fill="#ffb13d"/>' +
      '<g fill="#fff"><circle cx="62" cy="90" r="4"/><circle cx="84" cy="86" r="3.5"/><circle cx="122" cy="90" r="4"/><circle cx="146" cy="88" r="3.5"/></g>',
  },
  sprout: {
    face: [100, 126],
    size: 0.9,
    shape:
      '<path d="M100 92Q98 72 100 58" fill="none" stroke="#7cab5f" stroke-width="7"/><path d="M100 62C76 62 62 48 62 30C86 28 100 42 100 62Z" fill="#9cc47d"/><path d="M100 56C100 34 116 22 138 24C140 46 124 58 100 56Z" fill="#b5d797"/>' +
      '<path d="M44 92H156L148 152Q146 166 132 166H68Q54 166 52 152Z" fill="#e6a67c"/><rect x="38" y="84" width="124" height="20" rx="10" fill="#d69064"/>',
  },
}

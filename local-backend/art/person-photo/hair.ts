/**
 * Keeps the hair of each cut as two SVG fragments, one painted before the head and one after it,
 * so that the face sits between them. The shapes carry no fill and take their colour from the
 * group drawPersonPhoto wraps around them. Shared outlines are plain strings joined at load, so
 * they have to stand above the table.
 */
interface Hair {
  behind: string
  front: string
}

const bubbles = (at: [x: number, y: number, r: number][]) =>
  at.map(([x, y, r]) => `<circle cx="${x}" cy="${y}" r="${r}"/>`).join('')
const CLOSE = '<path d="M-55 4C-62-56-36-86 0-86S62-56 55 4C52 18 46 20 43 20H-43C-46 20-52 18-55 4Z"/>'
/**
 * The lower edge peaks at (-20, -50), left of the middle, and falls to y 4 at both sides.
 */
const PARTED =
  '<path d="M-53 4C-60-54-32-86 2-86S60-54 53 4C48-18 40-32 26-44C8-36-8-40-20-50C-26-28-40-14-53 4Z"/>'
/**
 * The lower edge sinks from y -27 at the sides to about -22 in the middle, still above the
 * eyebrows.
 */
const FRINGE =
  '<path d="M-53 0C-58-56-32-86 0-86S58-56 53 0C50-12 47-20 43-27C16-20-16-20-43-27C-47-20-50-12-53 0Z"/>'

/** Around a face whose middle is (0, 0) and whose chin is at 59. */
export const HAIR = {
  neat: {
    behind: CLOSE,
    front:
      '<path d="M-54-4C-62-60-36-90 6-90C46-90 62-58 54-4C50-16 47-26 42-34C18-32-6-38-22-54C-28-38-44-24-54-4Z"/>',
  },
  tousled: {
    behind: CLOSE,
    front:
      '<path d="M-54-2C-64-56-46-94 2-94C50-94 64-54 54-2C50-16 48-26 44-36L31-25L19-40L4-27L-11-42L-25-27L-38-38C-44-26-50-16-54-2Z"/>',
  },
  curls: {
    behind: CLOSE,
    front: `${bubbles([
      [-41, -52, 21],
      [-24, -76, 24],
      [6, -85, 26],
      [36, -74, 24],
      [52, -50, 19],
      [-49, -28, 13],
      [54, -26, 12],
    ])}<path d="M-48-44C-40-26-28-24-18-32C-10-22 6-22 14-32C24-22 40-26 50-44L34-82H-34Z"/>`,
  },
  long: {
    behind:
      '<path d="M-59-6C-64-62-34-92 0-92S64-62 59-6C60 30 66 64 62 96C58 118 30 116 30 96H-30C-30 116-58 118-62 96C-66 64-60 30-59-6Z"/>',
    front: PARTED,
  },
  waves: {
    behind: `<path d="M-58-6C-64-62-34-92 0-92S64-62 58-6V70H-58Z"/>${bubbles([
      [-56, 18, 17],
      [-60, 48, 18],
      [-52, 78, 19],
      [56, 18, 17],
      [60, 48, 18],
      [52, 78, 19],
    ])}`,
    front: FRINGE,
  },
  bob: {
    behind:
      '<path d="M-60-4C-64-64-34-92 0-92S64-64 60-4C63 20 62 40 54 50C42 58 30 56 28 46H-28C-30 56-42 58-54 50C-62 40-63 20-60-4Z"/>',
    front: FRINGE,
  },
  bun: { behind: `<circle cx="0" cy="-98" r="24"/>${CLOSE}`, front: PARTED },
  ponytail: {
    behind: `<path d="M36-62C92-60 92 16 70 82C64 94 52 86 54 74C60 34 52 0 34-20Z"/>${CLOSE}`,
    front: PARTED,
  },
} as const satisfies Record<string, Hair>

/**
 * A new cut also needs its wording in MENS or WOMENS, where describeLooks looks it up.
 */
export type HairCut = keyof typeof HAIR

/** A postage stamp, whose motif may also stand on a seal. */
export interface LetterStamp {
  key: string
  label: string
  /** One outline in a square of 48. */
  path: string
  /**
   * Three shades of one colour, palest first: `#adcddd`, `#7b9fb4` and `#3e6077` for the swallow.
   */
  light: string
  mid: string
  dark: string
}

/**
 * One path string may hold several shapes: the sailboat has three closed ones. The ginkgo ends at
 * 24 31 without returning to its start at 23 44, so a fill closes it with a straight edge and a
 * stroke leaves it open.
 */
export const LETTER_STAMPS: readonly LetterStamp[] = [
  {
    key: 'swallow',
    label: '燕子',
    path: 'M6 14c8 0 13 4 16 10 5-6 12-9 20-8-6 2-10 6-12 11-2 6-7 10-14 10l8-7-14 12 9-15c0-6-5-11-13-13z',
    light: '#adcddd',
    mid: '#7b9fb4',
    dark: '#3e6077',
  },
  {
    key: 'ginkgo',
    label: '银杏',
    path: 'M23 44c2-5 2-9 1-13L4 20C7 12 14 7 22 8l2 9 2-9c8-1 15 4 18 12L24 31',
    light: '#ead49d',
    mid: '#c5a365',
    dark: '#795e32',
  },
  {
    key: 'sailboat',
    label: '帆船',
    path: 'M23 5v27H8zM27 11c7 5 11 12 13 21H27zM5 36h38c-2 5-6 8-11 8H16c-5 0-9-3-11-8z',
    light: '#a7cfc7',
    mid: '#70a89f',
    dark: '#385f5d',
  },
  {
    key: 'butterfly',
    label: '蝴蝶',
    path: 'M24 15v24M24 20C19 8 8 5 5 11s4 14 19 13c-11 1-15 7-12 12s10 2 12-8c2 10 9 13 12 8s-1-11-12-12c15 1 22-7 19-13S29 8 24 20',
    light: '#e2bed5',
    mid: '#c194b2',
    dark: '#79566e',
  },
]

/**
 * Holds the fixed layout of the paper stars and works out how many of them lie in the bottle.
 * Compact tuples become star objects once, when the module loads, and each names its paper by a
 * key of the colour table. The progress then takes a part of the wishes from the front, so the
 * order of the table decides which appear first, and the motes are independent of it.
 */
export interface PaperStar {
  x: number
  y: number
  turn: number
  size: number
  paper: Paper
}

/** Each paper with its lit and its shaded side. */
export const PAPERS = {
  butter: ['#ffe24a', '#fff2a0', '#f2c72a'],
  sage: ['#bfdcae', '#e0f0d5', '#9fc48b'],
  milk: ['#fff6e2', '#ffffff', '#efdfc2'],
  rose: ['#f9b5bb', '#ffdadc', '#ec949d'],
  lilac: ['#cbbbeb', '#e8dff8', '#ac98d6'],
  peach: ['#ffc4a0', '#ffe2cf', '#f3a57c'],
  sky: ['#b3d3ec', '#dcecf8', '#8fb8d8'],
} as const
/**
 * Taken from the table, so a star can't name a paper that has no colours.
 */
type Paper = keyof typeof PAPERS

/**
 * The tuples passed in need their const assertion; without it they would widen to plain arrays
 * that don't fit this parameter.
 */
const star = ([x, y, turn, size, paper]: readonly [number, number, number, number, Paper]): PaperStar => ({
  x,
  y,
  turn,
  size,
  paper,
})

/** Where the folded wishes lie, in the order in which they fell. */
export const WISHES: readonly PaperStar[] = (
  [
    [162, 337, 8, 0.96, 'butter'],
    [131, 335, 34, 1.05, 'sky'],
    [192, 334, 27, 1.05, 'peach'],
    [102, 333, 40, 0.95, 'sky'],
    [217, 314, 25, 1.04, 'peach'],
    [81, 311, 8, 1.03, 'lilac'],
    [175, 310, 60, 1.01, 'rose'],
    [144, 306, 4, 1, 'lilac'],
    [112, 304, 3, 1.12, 'rose'],
    [198, 289, 16, 1.08, 'milk'],
    [233, 286, 37, 1.07, 'sage'],
    [66, 282, 58, 1.13, 'milk'],
    [165, 278, 31, 1.15, 'sage'],
    [130, 275, 72, 1.12, 'butter'],
    [97, 275, 67, 0.99, 'sky'],
    [212, 261, 31, 0.94, 'butter'],
    [241, 255, 61, 1.01, 'sky'],
    [77, 249, 37, 1.14, 'peach'],
    [150, 248, 49, 1.03, 'lilac'],
    [183, 248, 40, 1.14, 'peach'],
    [112, 247, 68, 1.09, 'lilac'],
    [220, 232, 48, 1.02, 'rose'],
    [132, 223, 0, 0.94, 'milk'],
    [164, 218, 63, 1.14, 'rose'],
    [93, 217, 25, 1.14, 'milk'],
    [197, 208, 60, 1.13, 'sage'],
    [119, 197, 69, 1, 'butter'],
    [160, 186, 12, 0.55, 'butter'],
    [190, 176, -10, 0.38, 'rose'],
    [122, 172, 40, 0.35, 'milk'],
  ] as const
).map(star)

/** Around the bottle, still on their way. */
export const MOTES: readonly PaperStar[] = (
  [
    [40, 86, 20, 0.72, 'rose'],
    [282, 50, 10, 0.56, 'butter'],
    [306, 140, -14, 0.4, 'sky'],
  ] as const
).map(star)

/** So full is the bottle with all of them in it. */
const FULL_AT = 0.52

/**
 * Progress below 0 shows none, and from 0.52 on all 30 lie there. Halfway, at 0.26, the share is
 * 0.5 and the first 15 are returned.
 */
export const wishesIn = (progress: number): readonly PaperStar[] =>
  WISHES.slice(0, Math.round(WISHES.length * Math.min(1, Math.max(0, progress) / FULL_AT)))

/*
 * Turns a portrait into what a chosen lens makes of it, by wrapping an SVG filter around the
 * finished drawing. drawThroughLens puts the portrait into an svg of its own and passes it to
 * throughLens, which takes other drawings too. portraitOf can supply the style, worked out from a
 * description.
 */
import { drawPortrait, type PortraitStyle } from './portraits'

export const LENS_EFFECTS = ['natural', 'film', 'mono', 'watercolour', 'neon'] as const
export type LensEffect = (typeof LENS_EFFECTS)[number]

/**
 * Twenty numbers: a row each for red, green, blue and alpha, with four factors and a constant. It
 * works on the result of the step before, or on the drawing itself when it comes first.
 */
const matrix = (values: string) => `<feColorMatrix values="${values}"/>`

/** What a lens does to a picture, as a chain of SVG filters. */
const EFFECTS: Record<LensEffect, string> = {
  natural: matrix('1 0 0 0 0  0 1 0 0 0  0 0 1 0 0  0 0 0 1 0'),
  film: `${matrix('.9 .15 .05 0 .03  .08 .82 .05 0 .03  .05 .1 .62 0 .05  0 0 0 1 0')}
<feTurbulence baseFrequency="1.1" numOctaves="2" result="n"/><feColorMatrix in="n" values="0 0 0 0 .4  0 0 0 0 .3  0 0 0 0 .2  0 0 0 .5 -.1" result="g"/>
<feMerge><feMergeNode in="SourceGraphic"/><feMergeNode in="g"/></feMerge>${matrix('.9 .15 .05 0 .03  .08 .82 .05 0 .03  .05 .1 .62 0 .05  0 0 0 1 0')}`,
  mono: `<feColorMatrix type="saturate" values="0"/><feComponentTransfer><feFuncR type="gamma" exponent="1.3"/><feFuncG type="gamma" exponent="1.3"/><feFuncB type="gamma" exponent="1.3"/></feComponentTransfer>`,
  watercolour: `<feTurbulence baseFrequency=".035" numOctaves="3" result="n"/><feDisplacementMap in="SourceGraphic" in2="n" scale="9"/><feGaussianBlur stdDeviation=".5"/>${matrix('.8 0 0 0 .2  0 .84 0 0 .18  0 0 .86 0 .18  0 0 0 1 0')}`,
  neon: matrix('.75 .1 .3 0 -.12  .05 .42 .35 0 -.12  .3 .15 .95 0 .06  0 0 0 1 0'),
}

/** The drawing as the lens sees it, a little larger than its frame: that hides what it does to the edges. */
export function throughLens(drawing: string, effect: LensEffect): string {
  // $& keeps the opening tag. The two groups opened here are closed by the second replace, so the
  // drawing has to start and end with its svg tags. A field of 400 grows to 428 and moves by -14,
  // which leaves 14 over at each edge.
  return drawing
    .replace(
      /^<svg[^>]*>/,
      `$&<filter id="lens" x="0" y="0" width="1" height="1">${EFFECTS[effect]}</filter>
<g filter="url(#lens)"><g transform="translate(-14 -14) scale(1.07)">`,
    )
    .replace(/<\/svg>\s*$/, '</g></g></svg>')
}

export function drawThroughLens(style: PortraitStyle, effect: LensEffect): string {
  const portrait = `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="800" viewBox="0 0 400 400">
${drawPortrait(style)}</svg>`
  return throughLens(portrait, effect)
}

const HAIR: [words: RegExp, colour: string][] = [
  [/金发|金色/, '#d9a441'],
  [/银|白发|灰发/, '#c9c6c4'],
  [/红发|红色/, '#a9452f'],
  [/棕|栗/, '#6d4330'],
  [/粉/, '#d98a94'],
  [/蓝/, '#4d6286'],
]
const GROUNDS = ['#fbe3a4', '#cfdfec', '#e6ddf5', '#d9e8cd', '#f9d9c6']
const TOPS = ['#f4b6b0', '#5f7d95', '#8c7bbf', '#7f9b6d', '#c98d5a']

/** Somebody as described: hair by its words, the rest by chance that stays the same for the same words. */
export function portraitOf(appearance: string): PortraitStyle {
  // The letter a gives 7 × 31 + 97 = 314: 314 % 5 picks the last ground, and 314 >> 3 = 39 the
  // last top. Without the shift, ground and top would change in step, as both lists have five
  // colours.
  const chance = [...appearance].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 9973, 7)
  // Words for short hair win over those for middle length; without either it is long.
  const cut = /短发|寸头|男/.test(appearance) ? 'short' : /齐肩|中长|波波/.test(appearance) ? 'bob' : 'long'
  return {
    ground: GROUNDS[chance % GROUNDS.length] ?? '#fbe3a4',
    hair: HAIR.find(([words]) => words.test(appearance))?.[1] ?? '#2c2422',
    top: TOPS[(chance >> 3) % TOPS.length] ?? '#f4b6b0',
    skin: '#fbdfcd',
    cut,
  }
}

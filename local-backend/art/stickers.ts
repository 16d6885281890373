/*
 * Composes a sticker as one SVG string from a body, a face, arms, extras and an optional looping
 * motion. Faces, arms and motions are tables of fragments made when the module loads; bodies and
 * extras come from their own modules. The caller names entries by key, and drawSticker nests them
 * so that the motion moves everything, the tilt turns everything within it, and the face is set at
 * the point its body gives. A filter around the whole adds the white rim.
 */
import { STICKER_BODIES, type StickerBody } from './sticker-bodies'
import { STICKER_THINGS, type StickerThing } from './sticker-things'

/** A little somebody with a mood; each sticker is one of these on transparent ground. */
export interface StickerArt {
  body: StickerBody
  eyes: keyof typeof EYES
  mouth: keyof typeof MOUTHS
  /**
   * Has an effect only on bodies with a limb colour; left out, the arms hang down.
   */
  arms?: keyof typeof ARMS
  /**
   * Those on the same side of the body are painted in the order given, later ones on top.
   */
  things?: StickerThing[]
  /** Degrees to the right. */
  tilt?: number
  moves?: keyof typeof MOVES
}

/**
 * Must stand before EYES and MOUTHS, which call line while the module loads and so read this value
 * at once. The functions line and move are hoisted and may stay at the end.
 */
const INK = '#4a342c'

/**
 * Drawn around the middle between the eyes, which lie about 20 to either side. Shapes without a
 * fill take INK from the face's group.
 */
const EYES = {
  dots: '<circle cx="-20" r="5.5"/><circle cx="20" r="5.5"/><g fill="#fff"><circle cx="-18" cy="-2" r="1.8"/><circle cx="22" cy="-2" r="1.8"/></g>',
  happy: line('M-28 2q8-11 16 0M12 2q8-11 16 0'),
  asleep: line('M-28-2q8 9 16 0M12-2q8 9 16 0'),
  squeezed: line('M-27-7l12 7-12 7M27-7l-12 7 12 7'),
  wide: `<g fill="#fff" stroke="${INK}" stroke-width="3.5"><circle cx="-20" r="9.5"/><circle cx="20" r="9.5"/></g><circle cx="-20" r="3.5"/><circle cx="20" r="3.5"/>`,
  shining:
    '<circle cx="-20" r="9.5"/><circle cx="20" r="9.5"/><g fill="#fff"><circle cx="-17" cy="-3.5" r="3.6"/><circle cx="23" cy="-3.5" r="3.6"/><circle cx="-23" cy="3.5" r="1.9"/><circle cx="17" cy="3.5" r="1.9"/></g>',
  aside: line('M-29-6h18M11-6h18') + '<path d="M-24-5a6 6 0 0 0 12 0zM16-5a6 6 0 0 0 12 0z"/>',
  cross: '<circle cx="-19" cy="2" r="5"/><circle cx="19" cy="2" r="5"/>' + line('M-30-12l17 6M30-12l-17 6'),
  wet: `<circle cx="-20" r="9"/><circle cx="20" r="9"/><g fill="#fff"><circle cx="-17" cy="-3" r="3.2"/><circle cx="23" cy="-3" r="3.2"/><path d="M-27 4q7 5 14 0q-3 5-7 5t-7-5zM13 4q7 5 14 0q-3 5-7 5t-7-5z" opacity=".85"/></g>`,
}

const MOUTHS = {
  smile: line('M-8 14q8 8 16 0'),
  cat: line('M-10 13q5 7 10 0q5 7 10 0'),
  laugh:
    '<path d="M-12 12h24q-1 17-12 17t-12-17z"/><path d="M-7 23q7-5 14 0q-3 6-7 6t-7-6z" fill="#f08f86"/>',
  oh: '<ellipse cy="19" rx="5.5" ry="7"/>',
  flat: line('M-8 17h16'),
  wobbly: line('M-13 18q4-6 8.5 0t9 0t8.5 0'),
  sad: line('M-9 20q9-9 18 0'),
  pout: line('M-6 18q6-6 12 0'),
  kiss: line('M-2 11q8 2 1 6q7 3-1 6'),
}

/** Left and right, from the shoulders at (±50, 22). */
const ARMS = {
  down: 'M-50 22q-13 7-15 20M50 22q13 7 15 20',
  up: 'M-50 20q-18-6-20-28M50 20q18-6 20-28',
  hello: 'M-50 22q-13 7-15 20M50 20q18-6 20-30',
  together: 'M-49 24q10 20 33 17M49 24q-10 20-33 17',
  cheeks: 'M-50 34q-1-13 14-15M50 34q1-13-14-15',
  hips: 'M-50 20q-22 10-2 24M50 20q22 10 2 24',
}

/**
 * Each list ends on the value it began with, so the loop has no jump. The sway names 100 170, near
 * the feet, as its centre, so the figure rocks from below.
 */
const MOVES = {
  bob: move('translate', '0 0;0 -7;0 0', '1.1s'),
  sway: move('rotate', '-5 100 170;5 100 170;-5 100 170', '1.6s'),
  jump: move('translate', '0 0;0 3;0 -16;0 0;0 0', '1s'),
  shiver: move('translate', '-1.5 0;1.5 0;-1.5 0', '.16s'),
}

export function drawSticker({
  body,
  eyes,
  mouth,
  arms = 'down',
  things = [],
  tilt = 0,
  moves,
}: StickerArt): string {
  const { shape, limb, face, size = 1, girth = 1 } = STICKER_BODIES[body]
  // Runs once for behind and once for in front. Boolean turns a missing flag into false; compared
  // as undefined, such a thing would end up in neither list.
  const [behind, before] = [true, false].map((isBehind) =>
    things
      .filter((thing) => Boolean(STICKER_THINGS[thing].behind) === isBehind)
      .map((thing) => STICKER_THINGS[thing].drawing)
      .join(''),
  )
  // The arms are drawn from shoulders at 50 to either side; a girth of 1.16 puts them at 58, which
  // is x 42 and 158.
  const hands = limb
    ? `<path d="${ARMS[arms]}" transform="translate(100 100) scale(${girth} 1)" fill="none" stroke="${limb}" stroke-width="12"/>`
    : ''
  // The filter blurs the outline, then makes it hard again with 40 * alpha - 2: 0.05 becomes 0 and
  // 0.075 already 1. That widened shape is coloured white and laid under the drawing. The motion
  // sits in a group outside the tilt, so animating its transform doesn't replace the tilt.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="240" height="240" viewBox="0 0 200 200">
<defs><filter id="cut" x="-15%" y="-15%" width="130%" height="130%"><feGaussianBlur in="SourceAlpha" stdDeviation="2.4"/><feComponentTransfer><feFuncA type="linear" slope="40" intercept="-2"/></feComponentTransfer><feColorMatrix values="0 0 0 0 1  0 0 0 0 1  0 0 0 0 1  0 0 0 1 0" result="edge"/><feMerge><feMergeNode in="edge"/><feMergeNode in="SourceGraphic"/></feMerge></filter></defs>
<g filter="url(#cut)" stroke-linecap="round" stroke-linejoin="round">
<g>${moves ? MOVES[moves] : ''}<g transform="rotate(${tilt} 100 110)">${behind}${shape}
<g transform="translate(${face.join(' ')}) scale(${size})" fill="${INK}"><g fill="#ff8f86" opacity=".55"><ellipse cx="-35" cy="13" rx="8" ry="5"/><ellipse cx="35" cy="13" rx="8" ry="5"/></g>${EYES[eyes]}${MOUTHS[mouth]}</g>
${hands}${before}</g></g></g></svg>`
}

function line(path: string): string {
  return `<path d="${path}" fill="none" stroke="${INK}" stroke-width="4.5"/>`
}

function move(type: 'translate' | 'rotate', values: string, duration: string): string {
  // Spline timing needs one curve for each step between values, one fewer than the values: the
  // jump lists five and gets four.
  const steps = values.split(';').length - 1
  const splines = Array.from({ length: steps }, () => '.4 0 .6 1').join(';')
  return `<animateTransform attributeName="transform" type="${type}" values="${values}" dur="${duration}" repeatCount="indefinite" calcMode="spline" keySplines="${splines}"/>`
}

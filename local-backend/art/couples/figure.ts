/*
 * Draws one person as SVG from body measures and a stance, in centimetres with the ground at 0.
 * Every height is derived from the person's own, so tall and short people share the same poses.
 * Body and arms come back separately, so that a caller can lay other things between them. The body
 * is moved by SVG transforms, but the arms are computed in the picture's coordinates, because
 * their hands are given there and may touch the other person.
 */
import { drawHead, type Expression, type PortraitStyle } from '../portraits'

/** In centimetres; the ground is at 0 and up is negative. */
export type Point = readonly [x: number, y: number]

export interface CouplePerson {
  looks: PortraitStyle
  isWoman: boolean
  color: string
  /** Centimetres. */
  height: number
}

export interface Stance extends Expression {
  x: number
  /** Cm that the feet are above the ground, or below the picture. */
  up?: number
  /** Degrees to the right. */
  lean?: number
  /**
   * Degrees that the head alone is turned, on top of the lean.
   */
  tilt?: number
  legs?: 'standing' | 'walking' | 'sitting' | 'kneeling'
  /** Where the hands are, by their side in the picture. */
  hands: { left: Point; right: Point }
}

/** To be laid over one another as the pose needs it. */
export interface Figure {
  body: string
  /** The arms, by their side in the picture. */
  left: string
  right: string
}

const HEAD_SCALE = 0.5
/**
 * Height of the hips above the ground for anyone who sits or kneels, whatever their size.
 */
const SEAT = 46

/**
 * These three are y values and so negative: at 170 cm the head is anchored at -146, the shoulders
 * are at -120 and the hips at -76.5.
 */
export const headOf = ({ height }: CouplePerson): number => -(height - 24)
export const shouldersOf = ({ height }: CouplePerson): number => -(height - 50)
export const hipsOf = ({ height }: CouplePerson): number => -height * 0.45
/** How much lower somebody is who sits. */
export const seatDrop = (person: CouplePerson): number => -hipsOf(person) - SEAT

/** The colour, darker below 1 and lighter above. */
export function shade(color: string, factor: number): string {
  // Needs the form `#rrggbb`; names and short forms don't parse. `#804020` at 0.5 gives `#402010`.
  // Only the top is clamped, so the factor must not be negative.
  const parts = [1, 3, 5].map((at) =>
    Math.min(255, Math.round(parseInt(color.slice(at, at + 2), 16) * factor)),
  )
  return `#${parts.map((part) => part.toString(16).padStart(2, '0')).join('')}`
}

const round = (value: number) => Math.round(value * 10) / 10
const line = (points: Point[], color: string, width: number) =>
  `<path d="M${points.map((point) => point.map(round).join(' ')).join('L')}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

export function drawFigure(person: CouplePerson, stance: Stance): Figure {
  const { looks, isWoman, color } = person
  const { x, up = 0, lean = 0, tilt = 0, legs = 'standing' } = stance
  const isLow = legs === 'sitting' || legs === 'kneeling'
  // Brings the hips down to the seat: at 170 cm, -76.5 + 30.5 = -46. Only the upper part is
  // shifted; drawLegs places low legs by SEAT itself.
  const drop = isLow ? seatDrop(person) : 0
  const [shoulders, hips] = [shouldersOf(person), hipsOf(person)]
  const width = isWoman ? 17 : 20
  // The head comes in two parts, because what is behind it has to be drawn before the torso and
  // the rest after it.
  const { behind, front } = drawHead(looks, stance)
  // Applied from right to left: the portrait's point (100, 94) is moved to the origin, halved in
  // size, turned about a point 16 below it, and raised to head height.
  const head = `translate(0 ${headOf(person)}) rotate(${tilt} 0 16) scale(${HEAD_SCALE}) translate(-100 -94)`
  const torso = `M${-width + 6} ${hips + 5}Q${-width + 2} ${hips + 5} ${-width + 2} ${hips}C${-width} ${shoulders + 24} ${-width - 3} ${shoulders + 3} -8 ${shoulders}H8C${width + 3} ${shoulders + 3} ${width} ${shoulders + 24} ${width - 2} ${hips}Q${width - 2} ${hips + 5} ${width - 6} ${hips + 5}z`
  const place = `translate(${x} ${-up})`

  return {
    body: `<g transform="${place}">${drawLegs(person, legs)}<g transform="translate(0 ${round(drop)}) rotate(${lean} 0 ${hips})">
<g transform="${head}">${behind}</g>
<path d="${torso}" fill="${color}"/>${isWoman && !isLow ? drawSkirt(person) : ''}
<g transform="${head}">${front}</g></g></g>`,
    left: drawArm(-1),
    right: drawArm(1),
  }

  // Usable above its declaration, since function declarations are hoisted.
  function drawArm(side: -1 | 1): string {
    const hand = side < 0 ? stance.hands.left : stance.hands.right
    const turn = (lean * Math.PI) / 180
    // Offset of the shoulder joint from the hips, the point about which the torso leans.
    const [fromHipX, fromHipY] = [side * (width - 5), shoulders + 11 - hips]
    // Repeats by hand what the transforms do to the torso: turn about the hips, then drop, then
    // place. If those transforms change, this must change with them, or the arms come off the
    // body.
    const shoulder: Point = [
      x + fromHipX * Math.cos(turn) - fromHipY * Math.sin(turn),
      -up + drop + hips + fromHipX * Math.sin(turn) + fromHipY * Math.cos(turn),
    ]
    return drawSleeve(person, shoulder, hand, side)
  }
}

/** The elbow gives way to the outside and down, the more the nearer the hand is. */
export function drawSleeve(
  { color, looks, height }: CouplePerson,
  from: Point,
  hand: Point,
  side: -1 | 1,
): string {
  const reach = Math.hypot(hand[0] - from[0], hand[1] - from[1])
  const length = height * 0.34
  // Zero when the hand is further away than the arm is long, which leaves a straight arm that
  // still ends at the hand. At 170 cm the arm is 57.8; with the hand 40 away the root is about 42
  // and the slack 23, so the elbow point moves 16 outwards and 16 down.
  const slack = Math.sqrt(Math.max(0, length ** 2 - reach ** 2)) * 0.55
  const elbow: Point = [(from[0] + hand[0]) / 2 + side * slack * 0.7, (from[1] + hand[1]) / 2 + slack * 0.7]
  // The elbow is the control point of a curve, so the sleeve bends towards it without reaching it.
  const path = `M${from.map(round).join(' ')}Q${elbow.map(round).join(' ')} ${hand.map(round).join(' ')}`
  return `<path d="${path}" fill="none" stroke="${shade(color, 0.9)}" stroke-width="11" stroke-linecap="round"/>
<circle cx="${round(hand[0])}" cy="${round(hand[1])}" r="5.8" fill="${looks.skin}"/>`
}

function drawSkirt(person: CouplePerson): string {
  const hips = hipsOf(person)
  // Hips are negative, so the hem is too: at 170 cm it hangs about 34 above the ground.
  const hem = hips * 0.44
  return `<path d="M-15 ${hips - 4}Q-22 ${hips + 18} -27 ${hem}Q0 ${hem + 7} 27 ${hem}Q22 ${hips + 18} 15 ${hips - 4}z" fill="${person.color}"/>
<path d="M-27 ${hem}Q0 ${hem + 7} 27 ${hem}" fill="none" stroke="${shade(person.color, 1.18)}" stroke-width="2.4"/>`
}

function drawLegs(person: CouplePerson, legs: NonNullable<Stance['legs']>): string {
  const { isWoman, color, looks } = person
  const hips = hipsOf(person)
  const cloth = isWoman ? looks.skin : shade(color, 0.55)
  const width = isWoman ? 9 : 14
  const shoe = (x: number, y = -3) => `<ellipse cx="${x}" cy="${y}" rx="8" ry="4.6" fill="#fff8ec"/>`
  if (legs === 'standing' || legs === 'walking') {
    // Spreads the feet by 5 each and lifts the right one by the same amount.
    const step = legs === 'walking' ? 5 : 0
    return [
      line(
        [
          [-8, hips],
          [-8 - step, -8],
        ],
        cloth,
        width,
      ),
      line(
        [
          [8, hips],
          [8 + step, -8 - step],
        ],
        cloth,
        width,
      ),
      shoe(-9 - step),
      shoe(9 + step, -3 - step),
    ].join('')
  }
  // A low stance has no skirt drawn, so a woman's thighs take the colour of her clothes instead of
  // her skin.
  const thighs = isWoman ? color : cloth
  // One knee is on the ground with the lower leg stretched to the left, the other foot stands at
  // the right, which is why there is only one shoe.
  if (legs === 'kneeling') {
    return [
      line(
        [
          [-8, -SEAT],
          [-14, -8],
          [-34, -6],
        ],
        cloth,
        width,
      ),
      line(
        [
          [8, -SEAT],
          [18, -44],
          [17, -8],
        ],
        cloth,
        width,
      ),
      line(
        [
          [-8, -SEAT],
          [-12, -24],
        ],
        thighs,
        17,
      ),
      line(
        [
          [8, -SEAT],
          [18, -44],
        ],
        thighs,
        17,
      ),
      shoe(19),
    ].join('')
  }
  // Seen from the front, so the thighs are just short thick strokes. They come last to cover the
  // upper ends of the shins.
  return [
    line(
      [
        [-12, -SEAT + 4],
        [-12, -8],
      ],
      cloth,
      width,
    ),
    line(
      [
        [12, -SEAT + 4],
        [12, -8],
      ],
      cloth,
      width,
    ),
    shoe(-12),
    shoe(12),
    line(
      [
        [-8, -SEAT - 4],
        [-12, -SEAT + 6],
      ],
      thighs,
      20,
    ),
    line(
      [
        [8, -SEAT - 4],
        [12, -SEAT + 6],
      ],
      thighs,
      20,
    ),
  ].join('')
}

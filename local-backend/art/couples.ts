/*
 * Builds an SVG photo of two people from a shot that names their pose, their looks and what they
 * hold. The hands are read out of a short text first, because a held thing moves the hand before
 * the arm is drawn. Figures, furniture and things are then stacked as layers, later ones covering
 * earlier ones, and scaled from centimetres onto the picture. If one of the two holds the camera,
 * only the other is drawn, nearer and without the named pose.
 */
import {
  drawFigure,
  headOf,
  hipsOf,
  seatDrop,
  shouldersOf,
  type CouplePerson,
  type Stance,
} from './couples/figure'
import { FURNITURE } from './couples/furniture'
import { drawThing, drawUmbrella } from './couples/held-things'
import { poseOf, type PairPose } from './couples/poses'
import { drawSurroundings } from './couples/surroundings'

export type { CouplePerson } from './couples/figure'

export interface CoupleShot {
  A: CouplePerson
  B: CouplePerson
  /** Who looks through the camera and isn't in the picture. */
  seenBy: 'A' | 'B' | null
  /** What the pose is called. */
  pose: string
  /** As in "面具左气球 对方右手机"; a person's left is the picture's right. */
  hands: string
  isNight: boolean
}

const SHADOW = '<ellipse cy="1" rx="58" ry="6" fill="#3c2a24" opacity=".16"/>'

interface Held {
  who: 'A' | 'B'
  side: 'left' | 'right'
  thing: string
}

/**
 * Swaps the sides, since a person's left is the picture's right: "面具左气球 对方右手机" gives A a balloon
 * at the picture's right and B a phone at its left. A thing's name runs to the next space, so
 * entries must be separated by one. Text that doesn't fit the pattern is skipped.
 */
const heldThings = (hands: string): Held[] =>
  [...hands.matchAll(/(面具|对方)(左|右)(\S+)/g)].map(([, who, side, thing = '']) => ({
    who: who === '面具' ? 'A' : 'B',
    side: side === '左' ? 'right' : 'left',
    thing,
  }))

/** A photo of the two, as the shot has placed and dressed them. */
export function drawCouple(shot: CoupleShot): string {
  const { behind, before } = drawSurroundings(shot)
  return `<svg xmlns="http://www.w3.org/2000/svg" width="1080" height="1920" viewBox="0 0 400 711">
${behind}${shot.seenBy ? drawPartner(shot) : drawPair(shot)}${before}</svg>`
}

function drawPair({ A, B, pose: name, hands }: CoupleShot): string {
  const pose = poseOf(name)(A, B)
  const held = heldThings(hands)
  const stances = {
    A: withThings('A', A, pose.A, held),
    B: withThings('B', B, pose.B, held),
  }
  const [a, b] = [drawFigure(A, stances.A), drawFigure(B, stances.B)]
  // Offers the arms of each person both together and singly, so a pose can lay one arm behind a
  // body and the other before it.
  const layers: Record<PairPose['layers'][number], string> = {
    A: a.body,
    B: b.body,
    armsA: a.left + a.right,
    armsB: b.left + b.right,
    leftA: a.left,
    rightA: a.right,
    leftB: b.left,
    rightB: b.right,
    ...FURNITURE,
  }
  // Height of the higher head above the ground: people of 160 raised by 10 and of 175 standing
  // give 175.
  const top = Math.max(A.height + (pose.A.up ?? 0), B.height + (pose.B.up ?? 0))
  // Found separately because it belongs behind the bodies, while other things are drawn after
  // them.
  const umbrella = held.find(({ thing }) => thing === '伞')
  return frame(pose.frame, top, [
    pose.frame === 'whole' ? SHADOW : '',
    umbrella ? drawUmbrella(stances[umbrella.who].hands[umbrella.side], top) : '',
    ...pose.layers.map((layer) => layers[layer]),
    ...held.map(({ who, side, thing }) =>
      drawThing(thing, stances[who].hands[side], (who === 'A' ? A : B).looks.skin),
    ),
    pose.hasHearts ? drawHearts(top) : '',
  ])
}

/** The one in front of the camera looks at whoever holds it, and waves. */
function drawPartner({ A, B, seenBy, hands }: CoupleShot): string {
  const who = seenBy === 'A' ? 'B' : 'A'
  const person = who === 'A' ? A : B
  // What the person behind the camera holds is left out.
  const held = heldThings(hands).filter((each) => each.who === who)
  const stance = withThings(
    who,
    person,
    {
      x: 0,
      tilt: -5,
      hands: { left: [-22, hipsOf(person)], right: [33, headOf(person) + 12] },
    },
    held,
  )
  const { body, left, right } = drawFigure(person, stance)
  const things = held.map(({ side, thing }) => drawThing(thing, stance.hands[side], person.looks.skin))
  return frame('half', person.height, [body, left, right, ...things])
}

/** A hand with something in it goes where that can be seen. */
function withThings(who: Held['who'], person: CouplePerson, stance: Stance, held: Held[]): Stance {
  // Copied, so that the pose's own stance keeps its hands.
  const hands = { ...stance.hands }
  // Sitting lowers the shoulders, so the hand must follow. At 170 cm it is 84 cm above the ground
  // when standing and 53.5 when seated, as seatDrop is 30.5.
  const lift = (stance.up ?? 0) - (stance.legs === 'sitting' ? seatDrop(person) : 0)
  for (const each of held.filter((one) => one.who === who)) {
    const x = stance.x + (each.side === 'left' ? -29 : 29)
    hands[each.side] = [x, shouldersOf(person) + 36 - lift]
  }
  return { ...stance, hands }
}

/** Centimetres onto the picture: from head to foot, or nearer. */
function frame(size: PairPose['frame'], top: number, layers: string[]): string {
  // The half frame shifts the ground with the height, so the top of the head always lands at 205:
  // the added `top * 3.7` is just what scaling takes away. The whole frame keeps the ground at
  // 612, so taller people reach higher; 170 cm ends at 612 - 425 = 187.
  const [scale, ground] = size === 'whole' ? [2.5, 612] : [3.7, 205 + top * 3.7]
  return `<g transform="translate(200 ${Math.round(ground)}) scale(${scale})">${layers.join('')}</g>`
}

function drawHearts(top: number): string {
  const heart = (x: number, y: number, size: number) =>
    `<path transform="translate(${x} ${-top - y}) scale(${size})" d="M0 3C-9 -4 -5 -11 0 -6.5C5 -11 9 -4 0 3z" fill="#f07f7f"/>`
  // Each is placed above the higher head; their upward shift is negative because y grows
  // downwards.
  return heart(2, 12, 1.1) + heart(13, 21, 0.7) + heart(-9, 23, 0.55)
}

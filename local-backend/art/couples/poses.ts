/*
 * Turns the name of a couple pose into places for two figures. poseOf finds the first word pattern
 * that fits and gives back a function; called with the two people, it returns their stances, the
 * order of painting and the framing. People differ in height, so hand targets mostly come from
 * shoulders, hips or head. Where a pose moves a figure with up, the hands that touch it subtract
 * the same up, or they would miss it.
 */
import type { FURNITURE } from './furniture'
import { headOf, hipsOf, seatDrop, shouldersOf, type CouplePerson, type Stance } from './figure'

/** By its side in the picture. */
type OneArm = `${'left' | 'right'}${'A' | 'B'}`

/**
 * In the poses below A has a negative x and B a positive one, so A stands on the left; layers and
 * single arms count on that.
 */
export interface PairPose {
  A: Stance
  B: Stance
  /** From the ground up, as it is laid. */
  layers: readonly ('A' | 'B' | 'armsA' | 'armsB' | OneArm | keyof typeof FURNITURE)[]
  /** What the picture shows of them. */
  frame: 'whole' | 'half'
  hasHearts?: boolean
}

type Pose = (A: CouplePerson, B: CouplePerson) => PairPose

/**
 * y grows downwards, so a larger below lies further down the body.
 */
const chest = (person: CouplePerson, below = 26) => shouldersOf(person) + below

/** Near, the feet don't show: the heads may be nearer to level, or further from it, than the heights make them. */
function bringHeads(A: CouplePerson, B: CouplePerson, least: number, most: number) {
  const difference = Math.abs(B.height - A.height)
  // The difference is held between least and most, and each figure takes half of the correction.
  // With least 24 and most 28, a difference of 10 gives a surplus of -14: the taller goes up 7,
  // the shorter down 7, and 24 remain. Equal heights count B as the taller.
  const surplus = difference - Math.min(most, Math.max(least, difference))
  const half = (surplus / 2) * (B.height >= A.height ? 1 : -1)
  return { upA: half, upB: -half }
}

const sideBySide: Pose = (A, B) => {
  // Both inner hands get this one point, so they meet. The larger y is the lower hip of the two.
  const joined = [0, Math.max(hipsOf(A), hipsOf(B)) + 4] as const
  return {
    A: { x: -23, tilt: 5, legs: 'walking', hands: { left: [-46, hipsOf(A) + 6], right: joined } },
    B: { x: 24, tilt: -5, legs: 'walking', hands: { left: joined, right: [48, hipsOf(B) + 6] } },
    layers: ['armsB', 'armsA', 'A', 'B'],
    frame: 'whole',
  }
}

const close: Pose = (A, B) => ({
  A: {
    x: -20,
    lean: 3,
    tilt: -4,
    turn: [0.8, B.height > A.height ? -0.5 : 0.4],
    hands: { left: [-34, hipsOf(A) + 4], right: [10, chest(B, 20)] },
  },
  B: {
    x: 21,
    lean: -3,
    tilt: -6,
    turn: [-0.8, B.height > A.height ? 0.5 : -0.4],
    hands: { left: [-2, headOf(A) + 8], right: [38, hipsOf(B) + 4] },
  },
  layers: ['B', 'A', 'armsA', 'armsB'],
  frame: 'whole',
})

const hug: Pose = (A, B) => {
  const { upA, upB } = bringHeads(A, B, 24, 28)
  // A tie makes A the lower one, as it does in bringHeads. The two have to agree, or the figure
  // pushed down would be the one that holds.
  const isLow = A.height <= B.height
  const [low, lowUp] = isLow ? [A, upA] : [B, upB]
  // The lower one leans on the other, who holds them.
  const side = isLow ? -1 : 1
  // Mirrors x by side and measures from the lower one's shoulders, for the holder's hands too,
  // since they rest on that body.
  const at = (x: number, below: number) => [side * x, chest(low, below) - lowUp] as const
  // A's outer hand is the left one and B's the right, so the mirrored pose has to swap them.
  const hands = (outer: readonly [number, number], inner: readonly [number, number]) =>
    isLow ? { left: outer, right: inner } : { left: inner, right: outer }
  const held: Stance = {
    x: side * 13,
    up: lowUp,
    tilt: side * -13,
    turn: [side * -0.6, 0.2],
    isDreaming: true,
    hands: hands(at(-4, 34), at(-24, 30)),
  }
  const holding: Stance = {
    x: side * -13,
    up: isLow ? upB : upA,
    tilt: side * 12,
    turn: [side * 0.7, 0.5],
    isDreaming: true,
    hands: isLow ? { left: at(24, 16), right: at(24, 38) } : { left: at(24, 38), right: at(24, 16) },
  }
  return {
    A: isLow ? held : holding,
    B: isLow ? holding : held,
    layers: isLow
      ? ['rightA', 'B', 'leftB', 'A', 'leftA', 'rightB']
      : ['leftB', 'A', 'rightA', 'B', 'rightB', 'leftA'],
    frame: 'half',
    hasHearts: true,
  }
}

const kiss: Pose = (A, B) => {
  // With least 0 the heads come nearer but are not pushed apart: a difference of 20 shrinks to 8,
  // 6 from each.
  const { upA, upB } = bringHeads(A, B, 0, 8)
  return {
    A: {
      x: -15,
      up: upA,
      tilt: 12,
      turn: [1, -0.3],
      isDreaming: true,
      hands: { left: [2, chest(A, 26) - upA], right: [18, shouldersOf(B) + 8 - upB] },
    },
    B: {
      x: 16,
      up: upB,
      tilt: -14,
      turn: [-1, 0.4],
      isDreaming: true,
      hands: { left: [-22, chest(A, 34) - upA], right: [-6, chest(A, 42) - upA] },
    },
    layers: ['armsA', 'A', 'B', 'armsB'],
    frame: 'half',
    hasHearts: true,
  }
}

const selfie: Pose = (A, B) => {
  const { upA, upB } = bringHeads(A, B, 4, 10)
  return {
    A: {
      x: -17,
      up: upA,
      tilt: 9,
      hands: { left: [-30, chest(A, 8) - upA], right: [14, chest(A, 30) - upA] },
    },
    B: {
      x: 18,
      up: upB,
      tilt: -9,
      hands: { left: [-26, shouldersOf(A) + 12 - upA], right: [66, chest(B, 34) - upB] },
    },
    layers: ['B', 'armsA', 'A', 'armsB'],
    frame: 'half',
  }
}

const sitting: Pose = (A, B) => {
  // Sitting moves the hips down by seatDrop; the hands rest 6 above that.
  const lap = (person: CouplePerson) => hipsOf(person) + seatDrop(person) - 6
  return {
    A: {
      x: -19,
      lean: 4,
      tilt: 12,
      legs: 'sitting',
      isDreaming: true,
      hands: { left: [-26, lap(A)], right: [2, lap(A) + 2] },
    },
    B: {
      x: 20,
      lean: -2,
      tilt: -7,
      turn: [-0.5, 0.3],
      legs: 'sitting',
      hands: { left: [4, lap(B)], right: [30, lap(B) + 2] },
    },
    layers: ['sofa', 'B', 'A', 'armsA', 'armsB'],
    frame: 'whole',
  }
}

const lying: Pose = (A, B) => {
  const { upA, upB } = bringHeads(A, B, 4, 12)
  return {
    A: {
      x: -19,
      up: upA,
      tilt: 12,
      turn: [0.7, 0.2],
      isDreaming: true,
      hands: { left: [-24, chest(A, 26) - upA], right: [12, chest(B, 26) - upB] },
    },
    B: {
      x: 20,
      up: upB,
      tilt: -10,
      turn: [-0.7, 0.2],
      isDreaming: true,
      hands: { left: [-12, chest(A, 18) - upA], right: [30, chest(B, 26) - upB] },
    },
    layers: ['pillows', 'B', 'A', 'blanket', 'armsA', 'armsB'],
    frame: 'half',
  }
}

const proposal: Pose = (A) => ({
  A: {
    x: -24,
    tilt: 7,
    turn: [0.7, 0.6],
    hands: { left: [-25, shouldersOf(A) + 12], right: [-14, shouldersOf(A) + 14] },
  },
  B: {
    x: 29,
    lean: -4,
    tilt: -4,
    turn: [-0.7, -0.7],
    legs: 'kneeling',
    hands: { left: [3, -88], right: [7, -80] },
  },
  layers: ['A', 'armsA', 'B', 'armsB'],
  frame: 'whole',
  hasHearts: true,
})

/** By what the pose is called. */
const POSES: [words: RegExp, pose: Pose][] = [
  [/吻/, kiss],
  [/单膝/, proposal],
  [/躺|睡|膝枕/, lying],
  [/拥抱|抱|背着|举高/, hug],
  [/边拍|大头贴|自拍/, selfie],
  [/坐|忙碌|摸摸头|电视|弹琴|装箱/, sitting],
  [/视角|身高|壁咚|牵手|捧脸|下巴|伸手/, close],
]

/**
 * The first pattern that fits wins, so the order of POSES matters: 牵手自拍 fits both selfie and close
 * and becomes a selfie. A name without a known word gives sideBySide.
 */
export const poseOf = (name: string): Pose => POSES.find(([words]) => words.test(name))?.[1] ?? sideBySide

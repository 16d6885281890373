/*
 * Fits the bicycle kiss to a couple whose heights differ from the default ones. Each round solves
 * the pose, aims the two heads at each other, measures heads and chests, and stops once the gaps
 * count as a kiss. Otherwise it changes lifts, torso pitch and sideways offsets in the rig by
 * small capped steps. The rig carries these changes from round to round, and they show up in the
 * measurement only after the next solve.
 */
import { MathUtils, Vector3 } from 'three'
import type { PersonId } from '../../../../engine/figures/person'
import { partnerOf, PERSON_IDS } from '../../../../engine/figures/person'
import { DEFAULT_POSE_SETTINGS } from '../../../../engine/figures/proportions'
import type { PoseRig } from '../../../../engine/layout/pose-rig'
import type { PoseState } from '../../../../engine/layout/pose-state'
import { headCenter } from '../../../../engine/measures/head-sphere'
import { type KissMeasurement, measureOfficialKiss } from '../../../../engine/measures/measure-official-kiss'
import { solvePose } from '../../../../engine/solve/solve-pose'
import { turnHeads } from '../../../cameras/gaze'
import { poseChanged } from '../../../people/pose-changed'
import type { Stage } from '../../../stage'
import { figureOf } from '../../figure-of'

/**
 * When no kiss is reached within these rounds, the last attempt stays as it is.
 */
const MAX_ROUNDS = 22
const MAX_LIFT = 0.24
/**
 * About 2 degrees short of a right angle.
 */
const MAX_YAW = Math.PI / 2 - 0.035

/** The pose was made for these two. */
export function isMadeForThem({ heightA, heightB }: Pick<PoseState, 'heightA' | 'heightB'>): boolean {
  // Heights come in metres and are compared in centimetres: with 165 wanted, 1.655 still passes
  // and 1.66 does not.
  const near = (height: number, wanted: number) => Math.abs(100 * height - wanted) <= 0.51
  return near(heightA, DEFAULT_POSE_SETTINGS.heightA) && near(heightB, DEFAULT_POSE_SETTINGS.heightB)
}

function faceEachOther(stage: Stage): void {
  const { pose } = stage
  // Both centres are read before either head edit is written, so both aim from the same solved
  // pose.
  const centers = { A: headCenter(pose.personA), B: headCenter(pose.personB) }
  for (const person of PERSON_IDS) {
    const body = figureOf(pose, person).userData.head.parent!
    // worldToLocal writes into the vector it is given; the clone keeps the centres in world space
    // for the partner's turn.
    const inBody = (point: Vector3) => body.worldToLocal(point.clone())
    const { x, y, z } = inBody(centers[partnerOf(person)]).sub(inBody(centers[person]))
    // Centres that coincide give no direction to look in, so the old edit stays.
    if (x * x + y * y + z * z < 1e-10) continue
    // A partner lower down has negative y, which gives a positive pitch. The floor of 0.04 for z
    // keeps the pitch from flipping over when the partner is beside or behind: x 0.3, y -0.1, z 0
    // gives atan2(0.1, 0.04) = 1.19, clamped to 1.15, and a yaw of 1.25.
    Object.assign(pose.rig.headEdits[person], {
      pitch: MathUtils.clamp(Math.atan2(-y, Math.max(0.04, z)), -1.15, 1.15),
      yaw: MathUtils.clamp(Math.atan2(x, Math.hypot(y, z)), -MAX_YAW, MAX_YAW),
      roll: 0,
    })
  }
  turnHeads(stage, 0)
}

interface KissGaps {
  readonly gap: number
  /** Between the chests; null when they aren't beside each other. */
  readonly chest: number | null
  /** How much too high one mouth is over the other. */
  readonly tooHigh: number
  readonly lower: PersonId
  readonly elevation: number
}

function readGaps({ headA, headB, rA, rB, headGapM, chestGapM }: KissMeasurement): KissGaps {
  const level = Math.hypot(headB[0] - headA[0], headB[2] - headA[2])
  const up = headB[1] - headA[1]
  const touch = rA + rB + 0.0015
  // Two spheres that touch may differ in height by the other leg of a right triangle. With radii
  // of 0.1 and a level distance of 0.2 that is about 0.025, so a difference of 0.05 is 0.025 too
  // high. Heads farther apart than touching get no allowance.
  const allowed = level < touch ? Math.sqrt(touch ** 2 - level ** 2) : 0
  return {
    gap: headGapM,
    chest: chestGapM,
    tooHigh: Math.max(0, Math.abs(up) - allowed),
    lower: up > 0 ? 'A' : 'B',
    elevation: Math.atan2(Math.abs(up), Math.max(level, 0.000001)),
  }
}

const chestsTouch = ({ chest }: KissGaps): boolean => chest !== null && chest < 0.002

const isKiss = (gaps: KissGaps): boolean =>
  gaps.gap >= 0 && gaps.gap <= 0.01 && gaps.tooHigh <= 0.008 && !chestsTouch(gaps)

/** Brings the mouths to one height: the lower one on tiptoe, or the higher one down. */
function levelMouths({ manualBody }: PoseRig, { tooHigh, lower }: KissGaps): void {
  if (tooHigh <= 0.002) return
  const [below, above] = [manualBody[lower], manualBody[partnerOf(lower)]]
  // An excess of 0.02 gives a step of 0.009; from about 0.036 on the cap holds, so that a round
  // can't overshoot.
  const step = Math.min(0.016, 0.45 * tooHigh)
  if (below.liftY < MAX_LIFT) {
    below.anklePitch = 0
    below.liftY = Math.min(MAX_LIFT, below.liftY + step)
  } else if (above.liftY > 0.01) above.liftY = Math.max(0, above.liftY - step)
  else if (tooHigh > 0.04) {
    // The higher one bends further only when neither lift has room left.
    above.torsoPitch = Math.min(0.95, above.torsoPitch + Math.min(0.02, 0.15 * tooHigh))
  }
}

/** Above 0 when the two have to come nearer, below 0 when they stand in each other. */
function nearer({ gap, chest, elevation }: KissGaps): number {
  const isLevel = elevation < 0.7
  // Covers 55% of the way to a gap of 0.0015: a gap of 0.03 gives a step of 0.0157. Chests within
  // 0.04 of each other block it.
  if (gap > 0.01 && isLevel && (chest === null || chest > 0.04)) return Math.min(0.022, 0.55 * (gap - 0.0015))
  // Heads that overlap are parted at any elevation, chests that nearly touch only when the heads
  // are about level.
  if (gap < -0.0005 || (chest !== null && chest < 0.008 && isLevel))
    return -Math.min(0.016, 0.55 * (Math.max(-gap, 0) + 0.0015))
  return 0
}

/** The kiss beside the bicycles, for two of other heights: until mouths meet and chests don't. */
export function fitBikeKiss(stage: Stage): void {
  const { pose, userEdited, heightAnimation } = stage
  const { rig, heightA, heightB } = pose
  // While heights are on their way the last step of them is soon enough.
  if (rig.actionId !== 'scene-bike-kiss' || userEdited || heightAnimation || isMadeForThem(pose)) return
  const taller = heightA >= heightB ? 'A' : 'B'
  for (let round = 0; round < MAX_ROUNDS; round++) {
    solvePose(pose)
    turnHeads(stage, 0)
    faceEachOther(stage)
    const kiss = measureOfficialKiss(pose)
    if (!kiss) break
    const gaps = readGaps(kiss)
    // Leaves before anything is changed, so the rig stays exactly as it was measured.
    if (isKiss(gaps)) break
    levelMouths(rig, gaps)
    if (chestsTouch(gaps)) {
      const below = rig.manualBody[gaps.lower]
      rig.manualBody[taller].torsoPitch = Math.max(0, rig.manualBody[taller].torsoPitch - 0.02)
      below.anklePitch = 0
      below.liftY = Math.min(MAX_LIFT, below.liftY + 0.016)
    }
    // Whoever stands at the smaller x moves towards larger x to come nearer. Each takes half: a
    // step of 0.01 shifts both by 0.005.
    const towards = (pose.personA.position.x <= pose.personB.position.x ? 1 : -1) * nearer(gaps)
    rig.offsets.A.x += towards / 2
    rig.offsets.B.x -= towards / 2
  }
  // After the last round its changes haven't been solved yet, so the pose is solved once more
  // before the stage hears of it.
  solvePose(pose)
  turnHeads(stage, 0)
  poseChanged(stage)
}

/*
 * Generates possible arm poses for one side of a person and ranks those that hit nothing. One
 * search lays the palm on a grid of points on the partner's torso and swings the elbow around the
 * shoulder-wrist line; the other lets a straight arm hang at several tilts. Both build arms with
 * `makeKissArm`, filter them with `kissArmCollision` and return them sorted, lowest score first.
 * Scores of the two kinds come from different formulas.
 */
import { Vector3 } from 'three'
import type { Side } from '../figures/person'
import { kissArmCollision, type KissArm, type KissArmCollision, makeKissArm } from './kiss-arm'
import type { KissArmBody } from './kiss-arm-body'
import { KISS_CONTACT_BANDS, type KissBand } from './kiss-contact-bands'

/** An arm that is clear of both bodies; the lower its score, the gladder it is taken. */
export interface KissArmCandidate {
  readonly arm: KissArm
  readonly score: number
  readonly region: KissBand | 'hang'
  /** Metres between the palm and the partner; null when it touches nobody. */
  readonly contact: number | null
}

export interface BandSearch {
  readonly candidates: readonly KissArmCandidate[]
  readonly tried: number
  /**
   * Counts rejected arms by the first reason found, so an arm adds to a single entry.
   */
  readonly blocked: Partial<Record<KissArmCollision | 'palmContact', number>>
  /** How far the wrist has to come at least, and how far it can. */
  readonly nearest: number
  readonly reach: number
}

const MAX_PALM_GAP = 0.006
const PALM_STAND_OFF = 0.0015
const ELBOW_TURNS = 32
const FOREARM_REFINEMENTS = 4
const DOWN = new Vector3(0, -1, 0)

const byScore = (a: KissArmCandidate, b: KissArmCandidate): number => a.score - b.score

/** The elbow of two equal bones, turned about the line from shoulder to wrist; at 0 it points to the pole. */
export function elbowOnCircle(
  shoulder: Vector3,
  wrist: Vector3,
  bone: number,
  pole: Vector3,
  angle: number,
): Vector3 {
  const axis = wrist.clone().sub(shoulder)
  const length = axis.length()
  axis.normalize()
  const across = (direction: Vector3) => direction.clone().addScaledVector(axis, -direction.dot(axis))
  let up = across(pole)
  // When the pole runs along the arm nothing of it is left across, so straight down takes its
  // place.
  if (up.lengthSq() < 1e-10) up = across(DOWN)
  up.normalize()
  // Half the shoulder-wrist line and one bone form a right triangle: bone 0.3 and length 0.48 give
  // √(0.09 - 0.0576) = 0.18. A fully stretched arm gives 0.
  const radius = Math.sqrt(Math.max(0, bone ** 2 - (length / 2) ** 2))
  const sideways = axis.clone().cross(up).normalize()
  return shoulder
    .clone()
    .addScaledVector(axis, length / 2)
    .addScaledVector(up, radius * Math.cos(angle))
    .addScaledVector(sideways, radius * Math.sin(angle))
}

/** The arm whose palm comes to a point; the forearm's own direction decides where its wrist is. */
function armToPalm(self: KissArmBody, side: Side, shoulder: Vector3, palm: Vector3, angle: number) {
  const bone = self.reach / 2
  const outward = self.outward(side)
  const forearm = palm.clone().sub(shoulder).normalize()
  let wrist = palm
  let elbow = shoulder
  // Wrist, elbow and forearm direction depend on each other. Starting from the line shoulder to
  // palm, each round corrects the direction, so the palm ends close to the wanted point, not
  // exactly on it.
  for (let round = 0; round < FOREARM_REFINEMENTS; round++) {
    wrist = palm.clone().addScaledVector(forearm, -self.palmOffset)
    // Two bones can't span this distance, so no elbow position exists.
    if (wrist.distanceTo(shoulder) >= self.reach - 1e-6) return null
    elbow = elbowOnCircle(shoulder, wrist, bone, outward, angle)
    forearm.copy(wrist).sub(elbow).normalize()
  }
  return makeKissArm(self, side, shoulder, elbow, wrist)
}

/** Arms whose palm rests on one part of the partner's back. */
export function bandArmCandidates(
  self: KissArmBody,
  partner: KissArmBody,
  side: Side,
  band: KissBand,
): BandSearch {
  const { torso } = partner
  const { half } = torso
  const { x, y, z, preferred } = KISS_CONTACT_BANDS[band]
  const { reach, palmOffset, palmR } = self
  const shoulder = self.shoulder(side)
  const outward = self.outward(side)
  // Mirrors the band so that positive `across` lies on the shoulder's side of the partner; a
  // shoulder exactly in the middle counts as positive.
  const shoulderSide = Math.sign(torso.toLocal(shoulder).x) || 1
  const candidates: KissArmCandidate[] = []
  const blocked: Partial<Record<KissArmCollision | 'palmContact', number>> = {}
  let tried = 0
  let nearest = Infinity

  const consider = (arm: KissArm, misplaced: number) => {
    tried++
    // Measured on the finished arm, since the refinement may have shifted the palm off its
    // intended stand-off.
    const contact = torso.distance(arm.palm) - palmR
    const collision =
      contact < 0 || contact > MAX_PALM_GAP ? 'palmContact' : kissArmCollision(arm, self, partner)
    if (collision) {
      blocked[collision] = (blocked[collision] ?? 0) + 1
      return
    }
    const bend = arm.elbow
      .clone()
      .sub(shoulder)
      .divideScalar(reach / 2)
    const stretch = arm.wrist.distanceTo(shoulder) / reach
    // Rewards an elbow pointing outward, and penalises one above the shoulder, a palm away from
    // the preferred spot and a nearly straight arm. A stretch of 0.97 adds 20 · 0.02 = 0.4.
    const score =
      -2 * bend.dot(outward) + 1.5 * Math.max(0, bend.y) + misplaced + 20 * Math.max(0, stretch - 0.95)
    candidates.push({ arm, score, region: band, contact })
  }

  for (const height of y) {
    for (const across of x) {
      for (const depth of z) {
        const { point, normal } = torso.surface(
          torso.fromLocal(shoulderSide * across * half.x, height, depth * half.z),
        )
        const palm = point.addScaledVector(normal, palmR + PALM_STAND_OFF)
        const distance = palm.distanceTo(shoulder)
        // Taken before the reach test, so it also tells how far off an unreachable band is.
        nearest = Math.min(nearest, distance - palmOffset)
        // The wrist sits `palmOffset` from the palm, so a palm further away than this is out of
        // reach whatever the elbow does.
        if (distance > reach + palmOffset) continue
        // `across` and `depth` are shares of the torso's half size and are scaled back to lengths;
        // `height` already is one. Depth is best at -1.
        const misplaced =
          8 * Math.abs(height - preferred.y) +
          4 * half.z * Math.abs(depth + 1) +
          4 * half.x * Math.abs(across - preferred.x)
        for (let k = 0; k < ELBOW_TURNS; k++) {
          const arm = armToPalm(self, side, shoulder, palm, (2 * Math.PI * k) / ELBOW_TURNS)
          if (arm) consider(arm, misplaced)
        }
      }
    }
  }
  return { candidates: candidates.sort(byScore), tried, blocked, nearest, reach }
}

/**
 * Sideways share per unit of drop. The first entry is the preferred tilt, as scores count the
 * distance from it, so reordering the list changes the ranking.
 */
const OUTWARD_TILTS = [0.12, 0.18, 0.08, 0.24, 0.32, 0.4, 0.5, 0.6]
const FORWARD_TILTS = [0, 0.02, 0.06, 0.1]

/** Straight arms that hang a little away from the body. */
export function hangingArmCandidates(
  self: KissArmBody,
  partner: KissArmBody,
  side: Side,
): readonly KissArmCandidate[] {
  const shoulder = self.shoulder(side)
  const outward = self.outward(side)
  const forward = new Vector3(0, 0, 1).applyQuaternion(self.torsoTurn)
  return OUTWARD_TILTS.flatMap((out) =>
    FORWARD_TILTS.flatMap((ahead): KissArmCandidate[] => {
      const direction = DOWN.clone().addScaledVector(outward, out).addScaledVector(forward, ahead).normalize()
      const at = (length: number) => shoulder.clone().addScaledVector(direction, length)
      const arm = makeKissArm(self, side, shoulder, at(self.reach / 2), at(self.reach))
      if (kissArmCollision(arm, self, partner)) return []
      // Leaning forward costs double: `out` 0.18 with `ahead` 0.02 scores 0.04 + 0.06 = 0.1.
      return [{ arm, score: 2 * ahead + Math.abs(out - OUTWARD_TILTS[0]), region: 'hang', contact: null }]
    }),
  ).sort(byScore)
}

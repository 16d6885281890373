/*
 * Measures how close the couple is to each other and to the floor, and judges whether a change
 * made that worse. The gap comes from simplified bodies, the floor height from the vertices of the
 * visible meshes. Callers measure before and after a change and compare the two results.
 */
import type { Figure } from '../../../engine/figures/figure'
import { type Both, PERSON_IDS } from '../../../engine/figures/person'
import type { PoseState } from '../../../engine/layout/pose-state'
import { eachVisibleMesh } from '../props/prop-clearance'
import { contactBody, type ContactBody } from './contact-bodies'

export interface FreeContact {
  /** Metres between the two; below 0 where they are in each other. */
  readonly pair: number
  /** How high the lowest point of each is. */
  readonly floor: Both<number>
}

/**
 * Infinity when either side has no parts. It must run both ways, because a hand has only balls.
 */
function gapBetween({ balls }: ContactBody, { solids }: ContactBody): number {
  let gap = Infinity
  for (const { center, radius } of balls)
    for (const solid of solids) gap = Math.min(gap, solid(center) - radius)
  return gap
}

function lowestPoint(figure: Figure): number {
  let lowest = Infinity
  eachVisibleMesh(figure, ({ geometry, matrixWorld: { elements: m } }) => {
    const points = geometry.getAttribute('position')
    if (!points) return
    // Reads a sample of large meshes: 1000 points give a step of 2, so 500 are read.
    const step = Math.max(1, Math.floor(points.count / 400))
    for (let i = 0; i < points.count; i += step) {
      lowest = Math.min(lowest, m[1] * points.getX(i) + m[5] * points.getY(i) + m[9] * points.getZ(i) + m[13])
    }
  })
  return lowest
}

export function measureFreeContact(pose: PoseState): FreeContact {
  const { pair, personA, personB } = pose
  // What follows reads matrixWorld directly, so parents and children must be current first.
  pair.updateWorldMatrix(true, true)
  const [a, b] = [contactBody(pose, personA), contactBody(pose, personB)]
  return {
    pair: Math.min(gapBetween(a, b), gapBetween(b, a)),
    floor: { A: lowestPoint(personA), B: lowestPoint(personB) },
  }
}

/**
 * Depths in metres that are tolerated. Beyond them a change must also exceed WORSE: from -0.020, a
 * pair gap of -0.0203 passes and -0.021 doesn't.
 */
const DEEPEST = { pair: -0.012, floor: -0.008 }
const WORSE = 0.0005

export const pairGotWorse = (before: FreeContact, after: FreeContact): boolean =>
  after.pair < DEEPEST.pair && after.pair < before.pair - WORSE

/** Only contact that is new or deeper counts: what was there may stay. */
export const contactGotWorse = (before: FreeContact, after: FreeContact): boolean =>
  pairGotWorse(before, after) ||
  PERSON_IDS.some((id) => after.floor[id] < DEEPEST.floor && after.floor[id] < before.floor[id] - WORSE)

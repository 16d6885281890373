import { Vector3 } from 'three'
import { boxGap } from '../geometry/boxes'
import { collisionBox } from '../layout/collision-box'
import type { TorsoMeasure } from '../layout/kiss-record'
import { nudgeFigure } from '../layout/place-pair'
import type { PoseState } from '../layout/pose-state'
import { chestFront, lowerTorsoFront, profileSpanAt, projectTorsoProfile } from './torso-profile'

type People = Pick<PoseState, 'personA' | 'personB'>

/** Metres that stay free between two who stand as near as they can. */
const FRONT_GAP = 0.002
const PROFILE_GAP = 0.001

/** From A to B, level. */
export function pairAxis({ personA, personB }: People): Vector3 {
  const axis = new Vector3()
    .setFromMatrixPosition(personB.matrixWorld)
    .sub(new Vector3().setFromMatrixPosition(personA.matrixWorld))
    .setY(0)
  return axis.length() <= 1e-5 ? axis.set(1, 0, 0) : axis.normalize()
}

export const gapAlong = (a: Vector3 | null, b: Vector3 | null, axis: Vector3): number | null =>
  a && b && (b.x - a.x) * axis.x + (b.z - a.z) * axis.z

/** Moves each along the line between them, in an unturned pair: positive is from A towards B. */
export function shiftPair(state: People & Pick<PoseState, 'rig'>, shiftA: number, shiftB: number): void {
  const { x, z } = pairAxis(state)
  const { personA, personB, rig } = state
  nudgeFigure(personA, rig.offsets.A, x * shiftA, z * shiftA)
  nudgeFigure(personB, rig.offsets.B, x * shiftB, z * shiftB)
  personA.updateWorldMatrix(true, true)
  personB.updateWorldMatrix(true, true)
}

/** Between the bellies and between the chests, in metres. */
export function torsoFrontGaps(people: People): Pick<TorsoMeasure, 'lowerGap' | 'chestGap'> {
  const { personA, personB } = people
  const axis = pairAxis(people)
  return {
    lowerGap: gapAlong(lowerTorsoFront(personA), lowerTorsoFront(personB), axis),
    chestGap: gapAlong(chestFront(personA), chestFront(personB), axis),
  }
}

export function measureTorsos(people: People): TorsoMeasure {
  const [a, b] = [people.personA, people.personB].map((figure) => collisionBox(figure, ['torso']))
  return { overlap: a.intersectsBox(b), clearance: boxGap(a, b), ...torsoFrontGaps(people) }
}

/** How deep the torsos' outlines stand in each other; -infinity when they share no height. */
export function torsoPenetration(people: People): number | null {
  const { personA, personB } = people
  const axis = pairAxis(people)
  const [a, b] = [projectTorsoProfile(personA, axis), projectTorsoProfile(personB, axis)]
  if (!a || !b) return null
  const [heightsA, heightsB] = [a, b].map((profile) => profile.map(([height]) => height))
  const low = Math.max(Math.min(...heightsA), Math.min(...heightsB))
  const high = Math.min(Math.max(...heightsA), Math.max(...heightsB))
  if (low > high) return -Infinity
  const between = [...heightsA, ...heightsB].filter((height) => height > low && height < high)
  let deepest = -Infinity
  for (const height of [low, high, ...between]) {
    const [spanA, spanB] = [profileSpanAt(a, height), profileSpanAt(b, height)]
    if (spanA && spanB) deepest = Math.max(deepest, spanA[1] - spanB[0])
  }
  return deepest
}

export interface TorsoSeat {
  /** Metres by which the two moved apart. */
  readonly shift: number
  /** The chests' gap if only bellies and profiles decided how near the two stand. */
  readonly chestFree: number | null
}

/** Moves the two together, or apart, until their torsos just don't touch. */
export function seatTorsos(state: People & Pick<PoseState, 'rig'>): TorsoSeat {
  const { lowerGap, chestGap } = torsoFrontGaps(state)
  const withoutChest = Math.max(
    lowerGap === null ? -Infinity : FRONT_GAP - lowerGap,
    (torsoPenetration(state) ?? -Infinity) + PROFILE_GAP,
  )
  const wanted = Math.max(withoutChest, chestGap === null ? -Infinity : FRONT_GAP - chestGap)
  const shift = Number.isFinite(wanted) ? wanted : 0
  if (Math.abs(shift) > 1e-7) shiftPair(state, -shift / 2, shift / 2)
  const chestFree = chestGap === null || !Number.isFinite(withoutChest) ? null : chestGap + withoutChest
  return { shift, chestFree }
}

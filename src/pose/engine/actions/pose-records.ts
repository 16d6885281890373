import type { PersonId, Side } from '../figures/person'
import type { ArmTarget } from '../layout/arm-target'
import { LAYOUT_YAW_BIAS } from '../layout/place-pair'
import type { ActionLookAt } from '../layout/action-records'
import type { ActionPlacement } from './action-types'
import { BodyFrame } from './body-frame'
import type { Triple } from '../geometry/triple'
import { toTriple } from './points'
import type { Vector3 } from 'three'

/** Headings in the pair's space; the camera stands in front. */
export const FACING = Object.freeze({ front: 0, back: Math.PI, right: Math.PI / 2, left: -Math.PI / 2 })

type Point = Vector3 | Triple

export const perPerson = <T>(a: T, b: T): { A: T; B: T } => ({ A: a, B: b })

/** One value for each side of the body; the sign is that of the side's own x. */
export const perSide = <T>(make: (sign: 1 | -1, side: Side) => T): { left: T; right: T } => ({
  left: make(1, 'left'),
  right: make(-1, 'right'),
})

export const standingFrame = (id: PersonId, h: number, x: number, z: number, yaw = 0): BodyFrame =>
  new BodyFrame(id, h, { yaw }).at(x, 0, z)

export const placementAt = (id: PersonId, x: number, z: number, yaw = 0, y = 0): ActionPlacement => ({
  x,
  y,
  z,
  yaw: yaw - LAYOUT_YAW_BIAS[id],
  pitch: 0,
  roll: 0,
})

const exactArm = (elbow: Triple | undefined) => ({ exact: true, ...(elbow && { elbow }) })

/** A hand on somebody's body, at a point of that torso. `elbow` is the direction in which the arm bends. */
export const armToTorso = (
  owner: PersonId,
  side: Side,
  person: PersonId,
  point: Point,
  elbow?: Triple,
): ArmTarget => ({ owner, side, kind: 'torso', person, point: toTriple(point), ...exactArm(elbow) })

export const armToHead = (
  owner: PersonId,
  side: Side,
  person: PersonId,
  point: Point,
  elbow?: Triple,
): ArmTarget => ({ owner, side, kind: 'head', person, point: toTriple(point), ...exactArm(elbow) })

/** A hand at a point of the pair's space, in metres. */
export const armToPoint = (owner: PersonId, side: Side, point: Point, elbow?: Triple): ArmTarget => ({
  owner,
  side,
  kind: 'pair',
  point: toTriple(point),
  ...exactArm(elbow),
})

export const lookAtPartnerFace = (weight = 0.9): ActionLookAt => ({ target: 'partnerFace', weight })
export const lookAtPoint = (point: Triple, weight: number): ActionLookAt => ({ point, weight })

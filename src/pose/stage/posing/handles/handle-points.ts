/*
 * Works out where in the world each kind of handle sits. Handles of limbs, head and chest take the
 * place of a joint or anchor, while those for hip, turn and move are set off from the figure or
 * its name tag. Only the turn handle depends on the camera, because it gives way to heads on the
 * screen. The points are new vectors, so callers may change them.
 */
import { type PerspectiveCamera, Vector3 } from 'three'
import { PERSON_IDS, type PersonId } from '../../../engine/figures/person'
import { rootSize } from '../../cameras/fit-aspect'
import type { HandleDescriptor } from '../../handles/handle-table'
import { projectToRect } from '../../pointer/screen-points'
import { jointsInWorld } from '../../reports/arm-world'
import type { Stage } from '../../stage'
import { figureOf, legOf } from '../figure-of'

const HEAD_DISTANCE = 46
const TURN_STEP = 0.05
const TURN_FARTHEST = 0.58

const placeOf = (node: { getWorldPosition(point: Vector3): Vector3 }) => node.getWorldPosition(new Vector3())

const inFigure = ({ pose }: Stage, person: PersonId, x: number, y: number, z: number): Vector3 =>
  figureOf(pose, person).localToWorld(new Vector3(x, y, z))

/**
 * Sideways offset is mirrored between the two persons, and the height follows the hip height set
 * by hand.
 */
export const hipPoint = (stage: Stage, person: PersonId): Vector3 =>
  inFigure(
    stage,
    person,
    person === 'A' ? 0.055 : -0.055,
    stage.pose.rig.manualBody[person].hipY - 0.035,
    -0.14,
  )

/** Before the feet, and further out while a head is in the way. */
export function turnPoint(stage: Stage, person: PersonId, camera: PerspectiveCamera): Vector3 {
  // Only distances between projected points are compared, so the size is enough and the canvas
  // position isn't needed.
  const size = rootSize(stage)
  const onScreen = (point: Vector3) => projectToRect(point, camera, size)
  const heads = PERSON_IDS.map((id) => onScreen(placeOf(figureOf(stage.pose, id).userData.headAnchor)))
  // Tries 0.23, 0.28 and so on up to 0.58, eight places at most, and takes the last one even if a
  // head still covers it. The half step in the check keeps rounding in the repeated sum from
  // adding a ninth.
  for (let z = 0.23; ; z += TURN_STEP) {
    const point = inFigure(stage, person, 0, 0.055, z)
    const { x, y } = onScreen(point)
    const isFree = heads.every((head) => Math.hypot(head.x - x, head.y - y) >= HEAD_DISTANCE)
    if (isFree || z > TURN_FARTHEST - TURN_STEP / 2) return point
  }
}

/** Over the name tag, where there is one. */
export function movePoint(stage: Stage, person: PersonId): Vector3 {
  const { sprite, visible } = stage.labels[person]
  // Without a visible tag the handle floats at a fixed height in the figure's own frame.
  if (!visible || !sprite.visible) return inFigure(stage, person, 0, 1.12, 0)
  return sprite.position.clone().setY(sprite.position.y + 0.72 * sprite.scale.y)
}

/** Where a handle belongs in the world; null without the joint that it moves. */
export function handlePoint(
  stage: Stage,
  { kind, owner, side, limb }: HandleDescriptor,
  camera: PerspectiveCamera,
): Vector3 | null {
  const { pose } = stage
  const figure = figureOf(pose, owner)
  switch (kind) {
    case 'hand':
    case 'shoulder': {
      const arm = limb && pose.armStates[limb]
      if (!arm) return null
      return kind === 'hand' ? placeOf(arm.hand) : jointsInWorld(pose, arm).shoulder
    }
    case 'foot':
      // Foot and knee handles must carry a side: legOf would take a missing one for the right leg.
      return placeOf(legOf(figure, side!).ankle)
    case 'knee':
      return placeOf(legOf(figure, side!).knee)
    case 'head':
      return placeOf(figure.userData.headAnchor)
    case 'chest':
      return placeOf(figure.userData.poseRig.torsoAnchor)
    case 'hip':
      return hipPoint(stage, owner)
    case 'turn':
      return turnPoint(stage, owner, camera)
    case 'move':
      return movePoint(stage, owner)
  }
}

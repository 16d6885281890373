/*
 * Finds places for the name and height tags while a parasol is open, so that they sit below its
 * cloth and clear of the faces. For each person it measures the head, the direction away from the
 * partner and the height of the cloth, then tries spots with an ever smaller tag until one is free
 * and in view. It overrides position and scale on the sprite, so it has to run after the labels'
 * own update for the same frame, as placeLabels does.
 */
import { Box3, type Object3D, type PerspectiveCamera, type Sprite, Vector3 } from 'three'
import type { Figure } from '../../engine/figures/figure'
import { PERSON_IDS, partnerOf, type PersonId } from '../../engine/figures/person'
import { collisionBox } from '../../engine/layout/collision-box'
import type { ParasolParts } from '../../engine/props/hand/parasol/parasol'
import type { Stage } from '../stage'
import { fitsView, pullIntoView } from './label-in-view'

const TRIES = 8
const UP = 0.32
const ACROSS = 0.36

/**
 * Takes the first prop whose parasol parts have both a canopy group and a non-zero dome radius.
 */
function openParasol({ pose }: Stage): Object3D | null {
  for (const prop of Object.values(pose.propObjects)) {
    const parts: ParasolParts | undefined = prop.userData.parasol
    if (parts?.canopyGroup && parts.domeRadius) return parts.canopyGroup
  }
  return null
}

/**
 * Changes the vector it is given. A vector without horizontal length comes out as zero, which
 * roomOf tests for.
 */
const flat = (vector: Vector3): Vector3 => vector.setY(0).normalize()

/**
 * Half the box's extent along a horizontal direction. Half sizes of 0.1 in x and 0.12 in z along
 * (0.6, 0, 0.8) give 0.06 + 0.096 = 0.156.
 */
function farthestAlong(box: Box3, direction: Vector3): number {
  const half = box.getSize(new Vector3()).multiplyScalar(0.5)
  return Math.abs(half.x * direction.x) + Math.abs(half.z * direction.z)
}

interface Room {
  readonly head: Box3
  readonly center: Vector3
  /** Away from the partner. */
  readonly outward: Vector3
  readonly forward: Vector3
  /** From the head's middle to its side. */
  readonly side: number
  readonly rim: number
}

function roomOf(figure: Figure, partner: Figure, rim: number): Room | null {
  const head = collisionBox(figure, ['head'])
  if (head.isEmpty()) return null
  const center = head.getCenter(new Vector3())
  const outward = flat(center.clone().sub(collisionBox(partner, ['head']).getCenter(new Vector3())))
  // Heads exactly above each other give no direction, so A's tag goes towards +x and B's towards
  // -x.
  if (outward.lengthSq() === 0) outward.set(figure.userData.id === 'A' ? 1 : -1, 0, 0)
  const { torsoPivot } = figure.userData.poseRig
  const forward = flat(new Vector3(0, 0, 1).transformDirection(torsoPivot.matrixWorld))
  return { head, center, outward, forward, side: Math.max(0.075, farthestAlong(head, outward)), rim }
}

/** Puts a tag between head and cloth, or beside the head. False when it covers the face or leaves the picture. */
function tryPlace(label: Sprite, camera: PerspectiveCamera, room: Room): boolean {
  const { head, center, outward, forward, side, rim } = room
  const [width, height] = [ACROSS * label.scale.x, UP * label.scale.y]
  const top = head.max.y
  // Needs the tag's full height plus the two gaps used below, 0.01 over the head and 0.014 under
  // the cloth. With the head's top at 1.70 and a half height of 0.05, the rim must be at 1.824 or
  // higher.
  const isAbove = rim - top >= 2 * height + 0.024
  const y = isAbove
    ? Math.min(top + 0.01 + height, rim - height - 0.014)
    : Math.max(Math.min(center.y + 0.42 * side, rim - height - 0.016), center.y + 0.02)
  label.position
    .copy(center)
    .addScaledVector(outward, isAbove ? 0.055 : side + width + 0.032)
    .addScaledVector(forward, 0.04)
    .setY(y)
  pullIntoView(label, camera, 0.08)
  const away = label.position.clone().sub(center).dot(outward)
  // Pulling the tag into view may have pushed it back over the face, so its lower edge or its
  // inner edge must still clear the head.
  const isFree = y - height >= top - 0.004 || away - width >= side + 0.008
  return isFree && fitsView(label, camera, 0.06)
}

function placeUnder(label: Sprite, camera: PerspectiveCamera, room: Room): void {
  const { x, y } = label.scale
  for (let attempt = 0; attempt < TRIES; attempt++) {
    // Shrinks from the scale read at the start, so steps don't compound: 1, 0.93, 0.86 and so on
    // down to 0.51. If no size fits, the smallest stays where the last try left it and is only
    // pulled into view.
    const smaller = 1 - 0.07 * attempt
    label.scale.set(x * smaller, y * smaller, 1)
    if (tryPlace(label, camera, room)) return
  }
  pullIntoView(label, camera, 0.06)
}

/** An open parasol would hide the tags, so they find room below its cloth. */
export function placeLabelsUnderParasol(stage: Stage, camera: PerspectiveCamera): void {
  const { labels, pose } = stage
  const canopy = openParasol(stage)
  // Without a parasol the rim is infinitely high, which also turns the depth test off below.
  const rim = canopy?.getWorldPosition(new Vector3()).y ?? Infinity
  const people: Record<PersonId, Figure> = { A: pose.personA, B: pose.personB }
  for (const person of PERSON_IDS) {
    const label = labels[person]
    // Seen from above, the cloth covers them as it covers the two.
    label.material.depthTest = camera.position.y > rim + 0.08
    if (label.umbrellaContrast !== Boolean(canopy)) {
      label.umbrellaContrast = Boolean(canopy)
      label.redraw()
    }
    // Comes after the depth test and contrast are set, so that both also return to normal once the
    // parasol is gone.
    if (!canopy || !label.sprite.visible) continue
    const room = roomOf(people[person], people[partnerOf(person)], rim)
    if (room) placeUnder(label.sprite, camera, room)
  }
}

/*
 * Describes a figure twice for contact tests: as solids, which answer how far a point is from a
 * part, and as balls, which stand for the volume of the parts. A caller tests the balls of one
 * figure against the solids of another. The torso is a rounded box, the head a ball, and arms and
 * legs are capsules. Positions and matrices are taken when contactBody runs, so a changed pose
 * needs a new body, built after the world matrices are up to date.
 */
import { Line3, type Matrix4, type Mesh, Vector3 } from 'three'
import type { Figure } from '../../../engine/figures/figure'
import { FIGURE_PROPORTIONS } from '../../../engine/figures/proportions'
import type { PoseState } from '../../../engine/layout/pose-state'
import { armRadius } from '../../../engine/measures/arm-capsules'
import { headSphereMesh } from '../../../engine/measures/head-sphere'
import { jointsInWorld } from '../../reports/arm-world'
import { eachVisibleMesh } from '../props/prop-clearance'

interface Ball {
  readonly center: Vector3
  readonly radius: number
}

/** Metres from a point of the world to a part of a body; below 0 within it. */
type Solid = (point: Vector3) => number

/** A body as solids, and as balls that fill them. */
export interface ContactBody {
  readonly solids: readonly Solid[]
  readonly balls: readonly Ball[]
}

/**
 * Scratch for the limb solids: each call overwrites it and is finished with it before it returns.
 */
const nearest = new Vector3()

/**
 * Shrinks the box by the corner radius, measures to that, and takes the radius off again. With
 * half.x 0.1 and a corner of 0.015, a point 0.12 out along x has dx 0.035, so it lies 0.035 -
 * 0.015 = 0.02 outside, before scale turns mesh units into metres.
 */
function roundedBox(toMesh: Matrix4, center: Vector3, half: Vector3, scale: number): Solid {
  const corner = 0.3 * Math.min(half.x, half.z)
  const local = new Vector3()
  return (point) => {
    const { x, y, z } = local.copy(point).applyMatrix4(toMesh).sub(center)
    const dx = Math.abs(x) - half.x + corner
    const dy = Math.abs(y) - half.y + corner
    const dz = Math.abs(z) - half.z + corner
    const outside = Math.hypot(Math.max(dx, 0), Math.max(dy, 0), Math.max(dz, 0))
    return scale * (Math.min(Math.max(dx, dy, dz), 0) + outside - corner)
  }
}

function torso(mesh: Mesh, height: number): ContactBody {
  mesh.geometry.computeBoundingBox()
  const box = mesh.geometry.boundingBox!
  const center = box.getCenter(new Vector3())
  const half = box.getSize(new Vector3()).multiplyScalar(0.5)
  // How far ball centers may lie from the middle, so that balls of radius half.z end at the box's
  // sides. With half.x 0.12 and half.z 0.08 the columns run from -0.04 to 0.04. A box deeper than
  // it is wide gets 0 and not a negative spread.
  const [wide, tall] = [Math.max(0, half.x - half.z), Math.max(0, half.y - half.z)]
  const balls = [0, 1, 2, 3].flatMap((i) =>
    [0, 1, 2, 3, 4].map((j) => {
      const place = new Vector3(((2 * i) / 3 - 1) * wide, (j / 2 - 1) * tall, 0).add(center)
      return { center: place.applyMatrix4(mesh.matrixWorld), radius: half.z * height }
    }),
  )
  return { solids: [roundedBox(mesh.matrixWorld.clone().invert(), center, half, height)], balls }
}

function head(figure: Figure): ContactBody {
  const skull = headSphereMesh(figure)
  if (!skull) return { solids: [], balls: [] }
  const center = skull.getWorldPosition(new Vector3())
  const { x, y, z } = skull.getWorldScale(new Vector3())
  // The smallest scale counts, so a stretched skull is measured by its narrowest axis.
  const radius = FIGURE_PROPORTIONS.headRadius * Math.min(x, y, z)
  return { solids: [(point) => point.distanceTo(center) - radius], balls: [{ center, radius }] }
}

function limb(start: Vector3, end: Vector3, radius: number, steps: number): ContactBody {
  const line = new Line3(start, end)
  return {
    solids: [(point) => line.closestPointToPoint(point, true, nearest).distanceTo(point) - radius],
    balls: Array.from({ length: steps + 1 }, (_, step) => ({
      center: line.at(step / steps, new Vector3()),
      radius,
    })),
  }
}

function legs({ userData: { height, poseRig } }: Figure): ContactBody[] {
  return poseRig.legs.flatMap((leg) => {
    const [hip, knee, ankle] = [leg.root, leg.knee, leg.ankle].map((joint) =>
      joint.getWorldPosition(new Vector3()),
    )
    return [limb(hip, knee, 0.034 * height, 6), limb(knee, ankle, 0.03 * height, 6)]
  })
}

function arms(pose: PoseState, figure: Figure): ContactBody[] {
  const radius = armRadius(figure)
  return Object.values(pose.armStates)
    .filter(({ owner }) => owner === figure)
    .flatMap((arm) => {
      const { shoulder, elbow, wrist } = jointsInWorld(pose, arm)
      // The hand has a ball but no solid: it is tested against the other body, while nothing is
      // measured to it.
      const palm = { solids: [], balls: [{ center: wrist, radius: arm.handRadius }] }
      return [limb(shoulder, elbow, radius, 4), limb(elbow, wrist, radius, 4), palm]
    })
}

export function contactBody(pose: PoseState, figure: Figure): ContactBody {
  const parts = [head(figure), ...legs(figure), ...arms(pose, figure)]
  eachVisibleMesh(figure, (mesh) => {
    if (mesh.userData.collisionPart === 'torso') parts.push(torso(mesh, figure.userData.height))
  })
  return { solids: parts.flatMap(({ solids }) => solids), balls: parts.flatMap(({ balls }) => balls) }
}

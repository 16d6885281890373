/*
 * Builds the list of obstacles around one person's arm, each reduced to a function from a world
 * point to a signed distance. Torsos become rounded boxes, heads spheres, the partner's legs thick
 * segments, and the floor and bed horizontal planes. Positions are taken when the list is built,
 * so it has to be built again once a figure moves. Only the bed's anchor has its world matrix
 * refreshed here; the figures' matrices are read as they stand.
 */
import { type Mesh, type Object3D, Vector3 } from 'three'
import { segmentDistance } from '../geometry/segment-distance'
import type { Figure } from '../figures/figure'
import type { PoseRig } from '../layout/pose-rig'
import { RoundedBox } from './rounded-box'

/** Something an arm keeps clear of; the distance is negative inside it. */
export interface ArmCollider {
  readonly distance: (point: Vector3) => number
  /** An upper arm starts at its own torso. */
  readonly isOwnTorso?: boolean
}

const placeOf = (node: Object3D): Vector3 => new Vector3().setFromMatrixPosition(node.matrixWorld)

const BED = { halfWidth: 0.95, halfLength: 1.175, sink: 0.01 }

function bedPlane(anchor: Object3D): ArmCollider {
  anchor.updateWorldMatrix(true, false)
  const center = placeOf(anchor)
  return {
    // Beside the bed the distance is infinite, so a minimum over all colliders ignores it. The
    // rectangle follows the world's axes, whatever the anchor's turn. With the anchor at 0.5 the
    // surface lies at 0.49, and a point at 0.52 is 0.03 above it.
    distance: ({ x, y, z }) =>
      Math.abs(x - center.x) > BED.halfWidth || Math.abs(z - center.z) > BED.halfLength
        ? Infinity
        : y - (center.y - BED.sink),
  }
}

const ROUNDNESS = 0.3

function torsoBox(torso: Mesh, isOwnTorso: boolean): ArmCollider {
  const box = new RoundedBox(torso, ROUNDNESS)
  return { isOwnTorso, distance: (point) => box.distance(point) }
}

function sphere(center: Vector3, radius: number): ArmCollider {
  return { distance: (world) => world.distanceTo(center) - radius }
}

function segment(from: Vector3, to: Vector3, radius: number): ArmCollider {
  // The point serves as both ends of a segment without length, which turns the segment distance
  // into a point-to-segment distance.
  return { distance: (world) => segmentDistance(world, world, from, to) - radius }
}

/** The smallest radius of a head; eyes and nose are less. */
const HEAD_AT_LEAST = 0.05

function bodyColliders(figure: Figure, isOwn: boolean): ArmCollider[] {
  const colliders: ArmCollider[] = []
  figure.traverseVisible((node) => {
    const mesh = node as Mesh
    if (mesh.isMesh && mesh.userData.collisionPart === 'torso') {
      colliders.push(torsoBox(mesh, isOwn))
    }
  })
  const { head } = figure.userData
  if (figure.visible && head.visible) {
    head.traverseVisible((node) => {
      const mesh = node as Mesh
      if (!mesh.isMesh) return
      if (!mesh.geometry.boundingSphere) mesh.geometry.computeBoundingSphere()
      const { radius } = mesh.geometry.boundingSphere!
      // Compares the geometry's own radius, before any world scale.
      if (radius > HEAD_AT_LEAST) {
        // The largest axis scale is used, so a stretched head gets a sphere as wide as its longest
        // axis: 0.1 scaled by at most 1.2 gives 0.12.
        colliders.push(sphere(placeOf(mesh), radius * mesh.matrixWorld.getMaxScaleOnAxis()))
      }
    })
  }
  return colliders
}

/**
 * Thickness follows height: at 1.7 the thigh gets a radius of 0.0578 and the shin 0.051.
 */
function legColliders({ userData: { height, poseRig } }: Figure): ArmCollider[] {
  return poseRig.legs.flatMap(({ root, knee, ankle }) => {
    const [hip, middle, foot] = [root, knee, ankle].map(placeOf)
    return [segment(hip, middle, 0.034 * height), segment(middle, foot, 0.03 * height)]
  })
}

/** Floor, bed and both bodies, as an arm of this person meets them. */
export function armColliders(owner: Figure, { sceneAnchors }: Pick<PoseRig, 'sceneAnchors'>): ArmCollider[] {
  const { partner } = owner.userData
  const bed = sceneAnchors.get('bed.center')
  // The owner's own legs are left out, and the floor is the plane at height zero.
  return [
    ...(bed ? [bedPlane(bed)] : []),
    { distance: ({ y }) => y },
    ...bodyColliders(owner, true),
    ...(partner ? [...bodyColliders(partner, false), ...legColliders(partner)] : []),
  ]
}

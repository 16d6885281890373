import { Group, Mesh, type Object3D, Vector3 } from 'three'
import type { Figure } from '../../figures/figure'

/** A group that lies where the other node lies in the world. */
export function copyWorldPlace<T extends Object3D>(copy: T, original: Object3D): T {
  original.updateWorldMatrix(true, false)
  original.matrixWorld.decompose(copy.position, copy.quaternion, copy.scale)
  return copy
}

/** For what sits on the torso: its lengths are fractions of the figure's height. */
export const torsoFrame = (figure: Figure): Group =>
  copyWorldPlace(new Group(), figure.userData.poseRig.torsoPivot)

export const torsoPoint = (figure: Figure, x: number, y: number, z: number): Vector3 =>
  figure.userData.poseRig.torsoPivot.localToWorld(new Vector3(x, y, z))

export const headPoint = (figure: Figure, x: number, y: number, z: number): Vector3 =>
  figure.userData.head.localToWorld(new Vector3(x, y, z))

/** Towards the figure's left. */
export const torsoSideAxis = (figure: Figure): Vector3 =>
  torsoPoint(figure, 1, 0, 0)
    .sub(torsoPoint(figure, 0, 0, 0))
    .normalize()

export function findTorsoMesh(figure: Figure): Mesh | null {
  let torso: Mesh | null = null
  figure.userData.poseRig.torsoPivot.traverse((node) => {
    if (node instanceof Mesh && node.userData.collisionPart === 'torso') torso ??= node
  })
  return torso
}

const NECK_POINTS = 14

/** A loop around the neck that dips in front. */
export function neckRingPoints(figure: Figure, radius: number, height = 0.238): Vector3[] {
  return Array.from({ length: NECK_POINTS }, (_, index) => {
    const angle = (2 * Math.PI * index) / NECK_POINTS
    const [x, z] = [Math.sin(angle) * radius, Math.cos(angle) * radius]
    return torsoPoint(figure, x, height - Math.cos(angle) * 0.01, 0.9 * z + 0.004)
  })
}

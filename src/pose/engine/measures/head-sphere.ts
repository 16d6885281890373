import { type Mesh, Vector3 } from 'three'
import type { Figure } from '../figures/figure'
import { FIGURE_PROPORTIONS } from '../figures/proportions'
import { findMesh } from './find-mesh'

/** The skull: what else is round in a face comes after it. */
export const headSphereMesh = ({ userData: { head } }: Figure): Mesh | null =>
  findMesh(head, ({ geometry }) => geometry.type === 'SphereGeometry')

export const headCenter = (figure: Figure): Vector3 =>
  new Vector3().setFromMatrixPosition((headSphereMesh(figure) ?? figure.userData.head).matrixWorld)

const inHead = new Vector3()

/** From the head's centre to its skin in a direction of the world, in metres. */
export function faceRadiusToward(figure: Figure, direction: Vector3): number {
  const { height, preset } = figure.userData
  const radius = FIGURE_PROPORTIONS.headRadius * height
  const depth = radius * preset.headScaleZ
  const sphere = headSphereMesh(figure)
  if (!sphere || direction.length() < 1e-6) return depth
  inHead.copy(direction).transformDirection(sphere.matrixWorld.clone().invert())
  if (inHead.lengthSq() === 0) return depth
  return 1 / Math.hypot(inHead.x / radius, inHead.y / (radius * preset.headScaleY), inHead.z / depth)
}

/** How high on its face somebody is kissed: degrees above the middle of the head. */
export function latitudeOnHead(figure: Figure, point: Vector3): number {
  const sphere = headSphereMesh(figure)
  if (!sphere) return 0
  const { x, y, z } = sphere.worldToLocal(point.clone())
  return (Math.atan2(y, Math.hypot(x, z)) * 180) / Math.PI
}

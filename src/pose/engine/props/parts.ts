import {
  type BufferGeometry,
  type ColorRepresentation,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  type Object3D,
  SphereGeometry,
  type Vector3,
} from 'three'
import { sharedGeometry } from '../figures/shared-resources'
import type { Triple } from '../geometry/triple'
import { tubeThrough } from '../geometry/tube'

export interface PartPlace {
  readonly at?: Triple
  readonly turn?: Triple
  readonly scale?: Triple
  readonly name?: string
}

export function addPart<G extends BufferGeometry>(
  parent: Object3D,
  geometry: G,
  material: Material,
  { at, turn, scale, name }: PartPlace = {},
): Mesh<G> {
  const part = new Mesh(geometry, material)
  if (at) part.position.set(...at)
  if (turn) part.rotation.set(...turn)
  if (scale) part.scale.set(...scale)
  if (name) part.name = name
  parent.add(part)
  return part
}

/** `sides` counts around and from pole to pole. All balls are one unit ball, scaled. */
export function addBall(
  parent: Object3D,
  radius: number,
  sides: readonly [number, number],
  material: Material,
  { scale: [x, y, z] = [1, 1, 1], ...place }: PartPlace = {},
): Mesh<SphereGeometry> {
  const ball = sharedGeometry(`ball ${sides}`, () => new SphereGeometry(1, ...sides))
  return addPart(parent, ball, material, { ...place, scale: [radius * x, radius * y, radius * z] })
}

/** For what is too fine or too thin to throw a shadow of its own. */
export function receivesShadow<M extends Mesh>(mesh: M): M {
  mesh.receiveShadow = true
  mesh.castShadow = false
  return mesh
}

/** For stripes and lace: too thin to need many sides or a shadow. */
export const thinTube = (points: readonly Vector3[], radius: number, material: Material) =>
  receivesShadow(tubeThrough(points, radius, material, { segments: 2 * points.length, sides: 6 }))

/** Freed with the prop that it is made for. */
export function propMaterial(
  color: ColorRepresentation,
  roughness = 0.72,
  extra: MeshStandardMaterialParameters = {},
): MeshStandardMaterial {
  return new MeshStandardMaterial({ color, roughness, metalness: 0, ...extra })
}

/*
 * Makes a mesh both cast and receive shadows, then returns it.
 */
import type { Mesh } from 'three'

export function castsShadow<M extends Mesh>(mesh: M): M {
  mesh.castShadow = mesh.receiveShadow = true
  return mesh
}

import { DirectionalLight, HemisphereLight, type Object3D } from 'three'
import type { Triple } from '../../geometry/triple'

/** Light of sky and ground on everything. */
export function addSkyLight(
  parent: Object3D,
  sky: number,
  ground: number,
  intensity: number,
): HemisphereLight {
  const light = new HemisphereLight(sky, ground, intensity)
  parent.add(light)
  return light
}

/** A lamp that shines at the couple's feet; its aim belongs to the same parent. */
export function addLamp(
  parent: Object3D,
  color: number,
  intensity: number,
  position: Triple,
): DirectionalLight {
  const light = new DirectionalLight(color, intensity)
  light.position.set(...position)
  parent.add(light, light.target)
  return light
}

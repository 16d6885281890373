/*
 * Hands out materials by colour and settings, and makes one only when that pair is asked for the
 * first time. Callers with equal requests share one instance, so changing a material after getting
 * it changes it for the others too.
 */
import {
  type Material,
  MeshPhysicalMaterial,
  type MeshPhysicalMaterialParameters,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
} from 'three'
import { keepForPage } from '../../figures/shared-resources'

/** Accessories are built anew in each solve; their materials stay. */
function cached<S, M extends Material>(make: (color: string, settings?: S) => M) {
  // One map for each call of cached(), so standard and physical materials with the same key don't
  // mix.
  const known = new Map<string, M>()
  return (color: string, settings?: S): M => {
    // The settings count as text: the same ones in another order make a second material.
    const key = `${color} ${JSON.stringify(settings)}`
    const material = known.get(key) ?? keepForPage(make(color, settings))
    known.set(key, material)
    return material
  }
}

export const cachedStandardMaterial = cached(
  (color, settings?: MeshStandardMaterialParameters) =>
    new MeshStandardMaterial({ color, roughness: 0.85, metalness: 0, ...settings }),
)

/** Satin. */
export const cachedPhysicalMaterial = cached(
  (color, settings?: MeshPhysicalMaterialParameters) =>
    new MeshPhysicalMaterial({
      color,
      roughness: 0.4,
      metalness: 0.07,
      sheen: 1,
      sheenColor: '#FFF4EA',
      sheenRoughness: 0.44,
      ...settings,
    }),
)

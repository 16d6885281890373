/*
 * Adds a sky light and three lamps to the scene for either studio look; only the first lamp, the
 * key, is set up to cast shadows.
 */
import type { Object3D } from 'three'
import { getQuality } from '@/pose/composer/quality/quality'
import { setUpKeyShadow } from './key-shadow'
import { addLamp, addSkyLight } from './lamps'

export function addLegacyLights(scene: Object3D): void {
  addSkyLight(scene, 0xfff8ef, 0xc2b3a6, 2.35)
  const key = addLamp(scene, 0xfff0de, 3.2, [-2.2, 4.4, 3.8])
  // The quality tier decides whether this key casts, while the film key below casts on every tier.
  key.castShadow = getQuality().shadowMap
  setUpKeyShadow(key, { bias: -0.00035, radius: 4 }, 'legacy')
  addLamp(scene, 0xe6efec, 1.45, [3, 2.5, 2.5])
  addLamp(scene, 0xffe4cd, 1.25, [-1, 2.7, -2.8])
}

export function addFilmLights(scene: Object3D): void {
  addSkyLight(scene, 0xfff5f1, 0xc9c2ba, 2.12)
  const key = addLamp(scene, 0xfff1ea, 2.55, [-2.2, 4.4, 3.8])
  key.castShadow = true
  setUpKeyShadow(key, { bias: -0.00028, normalBias: 0.018, radius: 10 }, 'film')
  addLamp(scene, 0xe4e8ee, 1.48, [3, 2.5, 2.5])
  addLamp(scene, 0xffefe8, 0.72, [-1, 2.7, -2.8])
}

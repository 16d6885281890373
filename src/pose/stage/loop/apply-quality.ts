import type { DirectionalLight } from 'three'
import { getQuality } from '../../composer/quality/quality'
import type { QualityProfile } from '../../composer/quality/quality-profiles'
import { fitKeyShadow } from '../../engine/look/lights/key-shadow'
import { castKeyShadows } from '../night/night-look'
import type { Stage } from '../stage'

/** Lets lamps and floor follow a profile. Maps of another size are let go, so all shadows come anew. */
export function fitShadows(stage: Stage, quality: QualityProfile): void {
  stage.scene.traverse((node) => {
    const light = node as DirectionalLight
    if (!light.isDirectionalLight || light.userData.shadowBlur === undefined) return
    fitKeyShadow(light, quality, stage.theme)
    if (!stage.night) light.castShadow = quality.shadowMap
  })
  castKeyShadows(stage, quality.shadowMap)
  stage.floor.fitQuality(quality)
  stage.shadowsDirty = true
}

/** Applies the tier that holds now. */
export function applyQuality(stage: Stage): void {
  if (stage.disposed) return
  const quality = getQuality()
  stage.renderer.shadowMap.enabled = quality.shadowMap
  fitShadows(stage, quality)
  stage.resize()
}

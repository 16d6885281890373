import type { DirectionalLight } from 'three'
import { getQuality } from '@/pose/composer/quality/quality'
import type { QualityProfile } from '@/pose/composer/quality/quality-profiles'
import { STAGE_THEME, type StageTheme } from '../stage-theme'

export interface KeyShadow {
  readonly bias: number
  readonly normalBias?: number
  readonly radius: number
}

/** The rigs name their blur for an older filter; in today's the same number leaves grain on the skin. */
const BLUR_SCALE = 0.3
const PLAIN_RADIUS = 1

/** Gives a key light its shadow box and filter, whether it casts or not. */
export function setUpKeyShadow(
  key: DirectionalLight,
  settings: KeyShadow,
  theme: StageTheme = STAGE_THEME,
): void {
  const { shadow } = key
  Object.assign(shadow.camera, { left: -2, right: 2, top: 2.7, bottom: -1.5, near: 0.1, far: 8 })
  shadow.camera.updateProjectionMatrix()
  shadow.bias = settings.bias
  shadow.normalBias = settings.normalBias ?? 0
  key.userData.shadowBlur = settings.radius
  fitKeyShadow(key, getQuality(), theme)
}

/** Follows a change of quality. A map of another size is let go, so the shadows must be drawn anew. */
export function fitKeyShadow(
  key: DirectionalLight,
  { shadowMapSize, shadowType }: QualityProfile,
  theme: StageTheme = STAGE_THEME,
): void {
  const { shadow } = key
  const blur = Number(key.userData.shadowBlur)
  shadow.radius = shadowType === 'soft' && theme !== 'legacy' ? blur * BLUR_SCALE : PLAIN_RADIUS
  if (shadow.mapSize.x === shadowMapSize) return
  shadow.mapSize.set(shadowMapSize, shadowMapSize)
  shadow.map?.depthTexture?.dispose()
  shadow.dispose()
  shadow.map = null
}

import { ACESFilmicToneMapping, PCFShadowMap, SRGBColorSpace, WebGLRenderer } from 'three'
import { getQuality } from '@/pose/composer/quality/quality'
import type { QualityProfile } from '@/pose/composer/quality/quality-profiles'
import { STAGE_THEME, type StageTheme } from '../stage-theme'

export interface StageRendererOptions {
  readonly preserveDrawingBuffer?: boolean
  readonly quality?: QualityProfile
  readonly theme?: StageTheme
}

/** Size and pixel ratio are the caller's; so is asking for new shadows after the first ones. */
export function createStageRenderer({
  preserveDrawingBuffer = false,
  quality = getQuality(),
  theme = STAGE_THEME,
}: StageRendererOptions = {}): WebGLRenderer {
  const renderer = new WebGLRenderer({
    antialias: quality.antialias,
    alpha: false,
    preserveDrawingBuffer,
    powerPreference: quality.powerPreference,
    failIfMajorPerformanceCaveat: false,
  })
  renderer.setPixelRatio(1)
  renderer.outputColorSpace = SRGBColorSpace
  renderer.toneMapping = ACESFilmicToneMapping
  renderer.toneMappingExposure = theme === 'dezaz' ? 1.05 : 1
  const { shadowMap } = renderer
  shadowMap.enabled = quality.shadowMap
  // One filter serves all; each light's radius makes it soft or plain.
  shadowMap.type = PCFShadowMap
  shadowMap.autoUpdate = false
  shadowMap.needsUpdate = quality.shadowMap
  return renderer
}

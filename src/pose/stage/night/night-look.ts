/*
 * Blends the stage between day and night by one number, from 0 to 1. A turn stores a tween, the
 * loop steps it each frame, and its amount drives lamps, skies, background, fog and floor until
 * the tween is dropped. At rest the amount comes from the theme's night state instead. Stages
 * without a night count as day throughout.
 */
import { Color, MathUtils } from 'three'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'
import { getQuality } from '../../composer/quality/quality'
import { getQualityRoot } from '../../composer/quality/quality-root'
import { DEZAZ_DAY_PALETTE, DEZAZ_NIGHT_PALETTE } from '../../engine/look/dezaz-palettes'
import type { SkyDome } from '../../engine/look/sky/sky-dome'
import { isDezazNight, setDezazNightState } from '../../engine/look/stage-theme'
import type { Timed, Tween } from '../animations'
import type { Stage } from '../stage'
import { lightSceneLamps } from './scene-lamps'

export const DAY_FOG = { near: 4.8, far: 9.5 }
const NIGHT_FOG = { near: 10, far: 18 }
const BLEND_MS = 360

/** The evening or morning that goes on, and how bright the lamps are when it is over. */
export interface NightLook {
  /**
   * Null while nothing turns.
   */
  blend: Tween | null
  readonly dayLamps: readonly number[]
  readonly nightLamps: readonly number[]
}

type Lit = Pick<Stage, 'dayLights' | 'night'>

/**
 * The order here and in nightLamps must stay fixed, because applyNight pairs each lamp with its
 * remembered intensity by index.
 */
const dayLamps = ({ dayLights }: Lit) =>
  dayLights ? [dayLights.hemi, dayLights.key, dayLights.fill, dayLights.rim] : []

function nightLamps({ night }: Lit) {
  if (!night) return []
  const { hemi, key, fill, rim, ambient, camFill } = night.lights
  return [hemi, key, fill, rim, ambient, camFill]
}

/** Remembers the lamps as they were made. */
export const createNightLook = (lit: Lit): NightLook => ({
  blend: null,
  dayLamps: dayLamps(lit).map(({ intensity }) => intensity),
  nightLamps: nightLamps(lit).map(({ intensity }) => intensity),
})

/**
 * Slow at both ends: a quarter of the time gives 0.0625 and three quarters give 0.9375. Times
 * outside the tween are held at 0 or 1.
 */
function easeInOutCubic({ start, duration }: Timed, now: number): number {
  const p = MathUtils.clamp((now - start) / duration, 0, 1)
  return p < 0.5 ? 4 * p ** 3 : 1 - (2 - 2 * p) ** 3 / 2
}

/** From 0, the day, to 1, the night. */
export function nightAmount({ night, nightLook: { blend } }: Stage, now = performance.now()): number {
  if (!night) return 0
  if (!blend) return isDezazNight() ? 1 : 0
  return MathUtils.lerp(blend.from, blend.to, easeInOutCubic(blend, now))
}

/** Whichever key light leads casts the shadows. */
export function castKeyShadows(stage: Stage, hasShadows = getQuality().shadowMap): void {
  const { night, dayLights } = stage
  if (!night || !dayLights) return
  // The shadows change over at the halfway point, so the two key lights don't cast at once.
  const isNight = nightAmount(stage) >= 0.5
  dayLights.key.castShadow = hasShadows && !isNight
  night.lights.key.castShadow = hasShadows && isNight
}

function fadeSky(dome: SkyDome, opacity: number): void {
  dome.material.uniforms.uOpacity.value = opacity
  // Blended only while it fades: a full sky is drawn as opaque, and one that is gone is not drawn
  // at all.
  dome.material.transparent = opacity > 0.001 && opacity < 0.999
  dome.visible = opacity > 0.001
}

/** Paints the sky, the lamps and the floor for an amount of night. */
export function applyNight(stage: Stage, amount: number): void {
  const { night, dayLights, nightLook, scene, fog, environment } = stage
  if (!night || !dayLights) return
  dayLamps(stage).forEach((lamp, index) => {
    // Hiding lamps changes how many lights the shaders count, which is why compileLooks prepares
    // 1, 0.5 and 0 separately.
    lamp.visible = amount < 0.999
    // Starts from the remembered intensity, not the current one, so repeated calls don't dim the
    // lamp further. A lamp made at 2 shines at 1.5 for an amount of 0.25.
    lamp.intensity = nightLook.dayLamps[index] * (1 - amount)
  })
  nightLamps(stage).forEach((lamp, index) => {
    lamp.intensity = nightLook.nightLamps[index] * amount
  })
  night.lights.group.visible = amount > 0.001
  castKeyShadows(stage)
  fadeSky(stage.backdrop, 1 - amount)
  fadeSky(night.backdrop, amount)
  const blend = (part: 'background' | 'fog') =>
    new Color(DEZAZ_DAY_PALETTE[part]).lerp(new Color(DEZAZ_NIGHT_PALETTE[part]), amount)
  scene.background = blend('background')
  fog.color.copy(blend('fog'))
  stage.floor.setNight(amount)
  if (environment) lightSceneLamps(environment, amount)
  stage.shadowsDirty = true
}

/** Fog stands behind the couple, however far away the camera is. */
export function updateFog(stage: Stage): void {
  const { fog, orbitCamera, controls, referenceOrbitDistance: usual } = stage
  const amount = nightAmount(stage)
  const away = orbitCamera.position.distanceTo(controls.target)
  // Grows only beyond the usual distance, and a usual distance near zero is not divided by. At 6
  // away instead of 4 the stretch is 1.5, and the day's fog runs from 7.2 to 14.25.
  const stretch = usual > 1e-6 && away > usual ? away / usual : 1
  fog.near = MathUtils.lerp(DAY_FOG.near, NIGHT_FOG.near, amount) * stretch
  fog.far = MathUtils.lerp(DAY_FOG.far, NIGHT_FOG.far, amount) * stretch
}

export function settleNight(stage: Stage): void {
  // Dropped first, so that nightAmount gives exactly 0 or 1 from the theme's state. compileLooks
  // relies on this to undo the amounts it tried.
  stage.nightLook.blend = null
  applyNight(stage, nightAmount(stage))
}

export function stepNight(stage: Stage, now: number): void {
  const { blend } = stage.nightLook
  if (!blend) return
  if (now >= blend.start + blend.duration) settleNight(stage)
  else applyNight(stage, nightAmount(stage, now))
}

/** Turns day into night or back; a turn on its way goes back from where it is. */
export function setDezazNight(stage: Stage, isNight: boolean, { animate = true } = {}): boolean {
  if (!stage.night) return false
  // Must be read before the state changes, since without a tween the amount comes from that state.
  // Turning back at 0.3 starts from 0.3 and takes the full duration again.
  const from = nightAmount(stage)
  const isNew = isNight !== isDezazNight()
  setDezazNightState(isNight)
  getQualityRoot().classList.toggle('dezaz-night', isNight)
  for (const label of Object.values(stage.labels)) label.redraw()
  if (isNew && animate && !prefersReducedMotion()) {
    const blend = { start: performance.now(), duration: BLEND_MS, from, to: isNight ? 1 : 0 }
    stage.nightLook.blend = blend
    stepNight(stage, blend.start)
  } else settleNight(stage)
  stage.requestRender()
  return isNight
}

/** At night a lamp goes with the camera that draws. */
export function aimCameraFill({ night }: Stage, camera: Stage['orbitCamera']): void {
  if (!night?.lights.group.visible) return
  const { camFill } = night.lights
  camera.updateMatrixWorld()
  // Half a unit above the camera, aimed at a point 6 units ahead of it, as cameras look along -z.
  camFill.position.set(0, 0.5, 0).applyMatrix4(camera.matrixWorld)
  camFill.target.position.set(0, 0, -6).applyMatrix4(camera.matrixWorld)
}

/*
 * Takes a snapshot of how the stage is drawing, without changing anything or asking for a picture.
 * The values come from four places: the quality profile in use, the loop's own state, the renderer
 * with its counters, and the orbit camera with its controls.
 */
import { getQuality, isQualityForced } from '../../composer/quality/quality'
import type { QualityProfile } from '../../composer/quality/quality-profiles'
import type { Triple } from '../../engine/geometry/triple'
import type { StageLoop } from '../loop/stage-loop'
import type { Stage } from '../stage'

export interface StagePerformance {
  readonly quality: QualityProfile['tier']
  readonly forced: boolean
  /**
   * The ratio the renderer uses now. Set it against fullPixelRatio, which the loop's size holds,
   * to see whether the picture is drawn coarser.
   */
  readonly pixelRatio: number
  readonly fullPixelRatio: number
  readonly renderCount: number
  readonly rafScheduled: boolean
  readonly orbitInteracting: boolean
  /** While the stage warms up. */
  readonly probing: boolean
  readonly interactiveRes: boolean
  readonly shadowsDirty: boolean
  /**
   * Size of the drawing buffer, not of the element on the page, so it grows with the pixel ratio.
   */
  readonly canvas: { readonly width: number; readonly height: number }
  readonly shadowMap: boolean
  /**
   * One of the numeric shadow map constants of three.js.
   */
  readonly shadowType: number
  readonly antialias: boolean
  readonly blobShadow: boolean
  /**
   * Draw calls and triangles count from the last reset of the renderer's info, which three.js by
   * default does at each render call.
   */
  readonly calls: number
  readonly triangles: number
  /**
   * Geometries and textures are those the renderer holds now, not those in the last picture.
   */
  readonly geometries: number
  readonly textures: number
  readonly programs: number
  /**
   * Describes the orbit camera whichever view is on the screen. dist is measured from pos to
   * target.
   */
  readonly cam: {
    readonly aspect: number
    readonly fov: number
    readonly pos: Triple
    readonly target: Triple
    readonly dist: number
  }
}

/** What the last pictures cost. */
export function reportPerformance(stage: Stage, loop: StageLoop): StagePerformance {
  const { renderer, orbitCamera, controls } = stage
  const { info, shadowMap, domElement } = renderer
  const { tier, antialias, blobShadow } = getQuality()
  return {
    quality: tier,
    forced: isQualityForced(),
    pixelRatio: renderer.getPixelRatio(),
    fullPixelRatio: loop.size.fullPixelRatio,
    renderCount: loop.renderCount,
    rafScheduled: loop.isBooked,
    orbitInteracting: loop.isOrbiting,
    probing: loop.isWarmingUp,
    interactiveRes: loop.isReduced,
    shadowsDirty: stage.shadowsDirty,
    canvas: { width: domElement.width, height: domElement.height },
    shadowMap: shadowMap.enabled,
    shadowType: shadowMap.type,
    antialias,
    blobShadow,
    calls: info.render.calls,
    triangles: info.render.triangles,
    geometries: info.memory.geometries,
    textures: info.memory.textures,
    programs: info.programs?.length ?? 0,
    cam: {
      aspect: orbitCamera.aspect,
      fov: orbitCamera.fov,
      pos: orbitCamera.position.toArray(),
      target: controls.target.toArray(),
      dist: orbitCamera.position.distanceTo(controls.target),
    },
  }
}

/*
 * Builds the object through which the composer works the stage, by binding free functions to one
 * `stage`. Operations that change the picture go through `shown`, which runs them first and then
 * requests a render. Reports and measurements are passed on without such a request. Quality is
 * kept outside the stage, so a new tier is set there first and then applied to this stage.
 */
import { getQuality, isQualityForced, setQualityTier } from '../composer/quality/quality'
import { measureOfficialKiss } from '../engine/measures/measure-official-kiss'
import { fitAspects } from './cameras/fit-aspect'
import { resetOrbitCamera, setOrbitCamera, setOrbitEnabled } from './cameras/orbit-framing'
import { setView } from './cameras/switch-view'
import { paintHeadMasks } from './highlights/head-masks'
import { clearHighlights, setHandMarker, setPersonHighlight } from './highlights/highlights'
import { showLabels } from './labels/labels'
import { applyQuality } from './loop/apply-quality'
import type { StageLoop } from './loop/stage-loop'
import { setDezazNight } from './night/night-look'
import { setColors } from './people/colors'
import { setHeights } from './people/heights'
import type { StageApi } from './pose-stage-api'
import { reportArmWorld } from './reports/arm-world'
import { captureExactOrbit } from './reports/exact-orbit'
import { reportHeightTags } from './reports/height-tag-report'
import { reportPerformance } from './reports/performance-report'
import { reportSelfie } from './reports/selfie-report'
import type { ShotRenderer } from './shot/shot-renderer'
import { takeShot } from './shot/take-shot'
import type { Stage } from './stage'
import { takeSnapshot } from './stage-snapshot'

/** The record's operations as the composer sees them. */
export function stageApi(stage: Stage, loop: StageLoop, shots: ShotRenderer, dispose: () => void): StageApi {
  /** Whatever changes what is seen asks for a picture of it. */
  const shown =
    <Args extends unknown[], Result>(operation: (stage: Stage, ...args: Args) => Result) =>
    (...args: Args): Result => {
      // The request comes after the change, and an operation that throws asks for no picture.
      // Several calls in a row are cheap, because requests before the next frame end in one
      // picture.
      const result = operation(stage, ...args)
      stage.requestRender()
      return result
    }

  return {
    getState: () => takeSnapshot(stage),
    setHeights: shown(setHeights),
    setColors: shown(setColors),
    setView: shown(setView),
    setHeightLabelsVisible: shown((_, isVisible: boolean) => {
      // The flag must be set first: `showLabels` gets nothing but the stage to go by.
      stage.heightLabelsVisible = isVisible
      showLabels(stage)
    }),
    setNameLabelsVisible: shown((_, isVisible: boolean) => {
      stage.nameLabelsVisible = isVisible
      showLabels(stage)
    }),
    // Not wrapped in `shown`: this call by itself asks for no picture.
    setOrbitEnabled: (isEnabled) => setOrbitEnabled(stage, isEnabled),
    resetOrbitCamera: shown(resetOrbitCamera),
    setOrbitCamera: shown(setOrbitCamera),
    setDezazNight: shown(setDezazNight),
    refreshFilmView: shown(fitAspects),
    setPersonHighlight: shown(setPersonHighlight),
    setHandMarker: shown(setHandMarker),
    clearHighlights: shown(clearHighlights),
    paintHeadMasks: (isOn) => paintHeadMasks(stage, isOn),
    // No wrapper is needed, since `takeShot` requests a render itself once the stage is restored,
    // also after a failure.
    exportBlob: () => takeShot(stage, shots),
    // The spread makes a new object, so adding `forced` leaves the shared quality object as it is.
    getQuality: () => ({ ...getQuality(), forced: isQualityForced() }),
    setQualityTier(tier, source = 'api') {
      // This calls the imported function, not itself: a shorthand method puts no name of its own
      // into scope.
      setQualityTier(tier, source)
      applyQuality(stage)
      return getQuality()
    },
    requestRender: () => stage.requestRender(),
    dispose,
    getPerf: () => reportPerformance(stage, loop),
    getArmWorld: () => reportArmWorld(stage.pose),
    captureExactOrbit: (options) => captureExactOrbit(stage, options),
    measureOfficialSelfiePort: () => reportSelfie(stage),
    measureOfficialKiss: () => measureOfficialKiss(stage.pose),
    measureHeightTags: () => reportHeightTags(stage),
  }
}

/*
 * Puts a stage together, starts it and returns it with its API. runStage creates the stage, the
 * loop and the shot renderer, sets up controls, set, labels and view without animation, and only
 * then lets startStage connect input and page events. The function startStage returns is kept for
 * dispose, which ends all of it once.
 */
import { startFpsProbe } from '../composer/quality/fps-probe'
import { setView } from './cameras/switch-view'
import { fitOrbitDefault } from './cameras/orbit-framing'
import { createStage, type StageOptions, type StageSettings } from './create-stage'
import { disposeStage } from './dispose-stage'
import { showLabels } from './labels/labels'
import { compileLooks } from './loop/compile-looks'
import { StageLoop } from './loop/stage-loop'
import { watchPage } from './loop/watch-page'
import { listenToPointers } from './pointer/listen-to-pointers'
import type { StageApi } from './pose-stage-api'
import { useScene } from './scene/use-scene'
import { ShotRenderer } from './shot/shot-renderer'
import type { Stage } from './stage'
import { stageApi } from './stage-api'

/** Lets the stage run. What it returns ends it. */
function startStage(stage: Stage, loop: StageLoop): () => void {
  const { renderer, controls } = stage
  // One signal for what watchPage sets up, so a single abort ends it.
  const life = new AbortController()
  const canvas = renderer.domElement
  const stopPointers = listenToPointers(stage, canvas)
  controls.connect(canvas)
  watchPage(stage, loop, life.signal)
  const stopProbe = startFpsProbe(loop.recentFrames)
  // The probe, the loop and the listeners are ended here, before dispose goes on to free what they
  // work with.
  return () => {
    stopProbe?.()
    loop.stop()
    life.abort()
    stopPointers()
  }
}

/** Builds a stage without posing, and lets it run. */
export function runStage(
  root: HTMLElement,
  settings: StageSettings = {},
  options: StageOptions = {},
): { readonly stage: Stage; readonly api: StageApi } {
  // Stage and loop need each other. The callbacks look loop up only when called, so createStage
  // must not call them itself: loop is not yet initialised at that point.
  const stage = createStage(root, settings, options, {
    requestRender: () => loop.requestRender(),
    resize: () => loop.resize(),
  })
  const loop = new StageLoop(stage)
  const shots = new ShotRenderer(stage)
  // The polar limits let the camera go from 30 degrees off straight above down to 95, a little
  // below level with its target.
  Object.assign(stage.controls, {
    enableDamping: true,
    dampingFactor: 0.055,
    enablePan: false,
    minPolarAngle: Math.PI / 6,
    maxPolarAngle: (95 * Math.PI) / 180,
  })
  loop.size.fit(false)
  useScene(stage, 'studio')
  fitOrbitDefault(stage)
  stage.labels.A.setValue(stage.settings.heightA, false)
  stage.labels.B.setValue(stage.settings.heightB, false)
  showLabels(stage, { animate: false })
  setView(stage, 'orbit', { animate: false })
  const stop = startStage(stage, loop)
  stage.renderer.domElement.style.cursor = 'grab'
  compileLooks(stage)
  stage.requestRender()

  const dispose = (): void => {
    if (stage.disposed) return
    // Set before the teardown, so a second call, even one made during it, returns at once.
    stage.disposed = true
    stop()
    shots.dispose()
    disposeStage(stage)
  }
  return { stage, api: stageApi(stage, loop, shots, dispose) }
}

/*
 * Turns events of the page, the orbit controls and the canvas into requests for a new size, a new
 * quality or just a new picture. Nothing is drawn here: the handlers set state and leave the
 * drawing to the loop's next frame.
 */
import { queryInQualityRoot } from '../../composer/quality/quality-root'
import { onQualityChange } from '../../composer/quality/quality'
import type { Stage } from '../stage'
import { applyQuality } from './apply-quality'
import type { StageLoop } from './stage-loop'

/** Follows the page's size, its visibility, the quality tier and the graphics card, until the signal ends it. */
export function watchPage(stage: Stage, loop: StageLoop, signal: AbortSignal): void {
  const { root, renderer, controls, theme } = stage
  const sizes = new ResizeObserver(() => stage.resize())
  sizes.observe(root)
  const pageControls = theme === 'legacy' ? null : queryInQualityRoot('.controls')
  if (pageControls) sizes.observe(pageControls)
  // The first report of the tier is no change, so it is passed over.
  const stopQuality = onQualityChange((_, source) => {
    if (source !== 'init') applyQuality(stage)
  })
  signal.addEventListener('abort', () => {
    sizes.disconnect()
    stopQuality()
  })

  // Makes a listener. The flag is set before the request, so the frame that follows already picks
  // its sharpness by it.
  const orbit = (isOrbiting: boolean) => () => {
    loop.isOrbiting = isOrbiting
    stage.requestRender()
  }
  controls.addEventListener('change', () => stage.requestRender())
  controls.addEventListener('start', orbit(true))
  controls.addEventListener('end', orbit(false))

  document.addEventListener(
    'visibilitychange',
    () => document.visibilityState === 'visible' && stage.requestRender(),
    { signal },
  )
  const canvas = renderer.domElement
  canvas.addEventListener(
    'webglcontextlost',
    (event) => {
      // Without this the browser would not restore the context, and the handler below would not
      // run.
      event.preventDefault()
      loop.pause()
      console.info('[quality] WebGL context lost — rendering paused')
    },
    { signal },
  )
  canvas.addEventListener(
    'webglcontextrestored',
    () => {
      console.info('[quality] WebGL context restored — resizing and redrawing')
      // Besides fitting the size, this marks the shadows as dirty, since their maps must be drawn
      // again.
      applyQuality(stage)
    },
    { signal },
  )
}

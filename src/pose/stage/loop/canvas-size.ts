import { getQuality } from '../../composer/quality/quality'
import { fitAspects, rootSize } from '../cameras/fit-aspect'
import type { Stage } from '../stage'

const MAX_PIXELS = 1920 * 1080
/** While the camera moves nobody sees single pixels. */
const MOVING_SHARE = 0.6
const LOWEST_MOVING_RATIO = 0.75

/** As sharp as the screen, within what a phone's graphics card draws in time. */
export function canvasPixelRatio(
  width: number,
  height: number,
  deviceRatio = window.devicePixelRatio || 1,
): number {
  const ratio = Math.min(deviceRatio, getQuality().pixelRatioMax)
  const pixels = Math.max(1, width * height) * ratio ** 2
  return pixels <= MAX_PIXELS ? ratio : Math.max(1, ratio * Math.sqrt(MAX_PIXELS / pixels))
}

/** Keeps canvas and cameras as large as the room for them. */
export class CanvasSize {
  fullPixelRatio = 1

  constructor(private readonly stage: Stage) {}

  /** The height of the whole picture, at full sharpness. */
  get pixelHeight(): number {
    return rootSize(this.stage).height * this.fullPixelRatio
  }

  /** Empties the canvas when its size changes, so draw at once. */
  fit(isMoving: boolean): void {
    const { renderer } = this.stage
    const { width, height } = rootSize(this.stage)
    this.fullPixelRatio = canvasPixelRatio(width, height)
    const ratio = isMoving
      ? Math.max(LOWEST_MOVING_RATIO, this.fullPixelRatio * MOVING_SHARE)
      : this.fullPixelRatio
    const { domElement: canvas } = renderer
    const isSame = canvas.width === Math.floor(width * ratio) && canvas.height === Math.floor(height * ratio)
    if (!isSame) renderer.setDrawingBufferSize(width, height, ratio)
    fitAspects(this.stage)
  }
}

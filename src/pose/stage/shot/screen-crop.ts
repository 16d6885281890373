/*
 * Narrows a camera to a 9 : 16 window of the live picture through a view offset, so perspective
 * and scale stay the same.
 */
import type { PerspectiveCamera } from 'three'
import { MathUtils } from 'three'
import type { RootSize } from '../cameras/fit-aspect'

/** Makes `shot` see the largest 9 : 16 part of what `live` shows on the screen. */
export function cropToShot(shot: PerspectiveCamera, live: PerspectiveCamera, screen: RootSize): void {
  const view = live.view?.enabled
    ? live.view
    : { fullWidth: screen.width, fullHeight: screen.height, offsetX: 0, offsetY: 0, ...screen }
  const { fullWidth, fullHeight, offsetX, offsetY, width, height } = view
  // A 1440 by 900 view gives min(160, 56.25), so the crop is 506.25 by 900.
  const part = Math.min(width / 9, height / 16)
  const [cropWidth, cropHeight] = [9 * part, 16 * part]
  shot.copy(live, false)
  // Centred on the full view, then pushed back inside the window live shows.
  shot.setViewOffset(
    fullWidth,
    fullHeight,
    MathUtils.clamp((fullWidth - cropWidth) / 2, offsetX, offsetX + width - cropWidth),
    MathUtils.clamp((fullHeight - cropHeight) / 2, offsetY, offsetY + height - cropHeight),
    cropWidth,
    cropHeight,
  )
  shot.updateMatrixWorld()
}

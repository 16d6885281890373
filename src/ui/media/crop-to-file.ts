/*
 * Turns a crop state into a JPEG file: the frame is translated into photo pixels, drawn at no more
 * than `maxEdge`, then encoded.
 */
import { framedPart, reconcileCropState, type CropState } from './crop-geometry'
import { drawImage, encodeCanvas, fitEdge } from './draw-image'

const JPEG = 'image/jpeg'

/** Cuts the framed part out of the full photo. */
export async function cropToFile(
  image: HTMLImageElement,
  state: CropState,
  fileName = 'cropped.jpg',
  { maxEdge = 2048 }: { maxEdge?: number } = {},
): Promise<File> {
  // An offset or zoom out of range is pulled back first, so the frame lies on the photo.
  const part = framedPart(reconcileCropState(state))
  // Written as a negation so that NaN fails here as well.
  if (!(part.width > 0 && part.height > 0)) throw new Error('fixed_aspect_crop_empty_selection')
  const canvas = drawImage(image, part, fitEdge(part.width, part.height, maxEdge), JPEG)
  if (!canvas) throw new Error('fixed_aspect_crop_canvas_unavailable')
  const blob = await encodeCanvas(canvas, JPEG, 0.92)
  if (!blob) throw new Error('fixed_aspect_crop_export_failed')
  return new File([blob], fileName, { type: blob.type || JPEG })
}

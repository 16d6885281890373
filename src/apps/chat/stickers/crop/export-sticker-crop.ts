/*
 * Turns a crop state into an image file. The cut is converted from px of the stage to px of the
 * picture, that part is drawn on a canvas, and the canvas is encoded. Each step that yields
 * nothing ends in an error with its own code.
 */
import { drawImage, encodeCanvas, fitEdge } from '@/ui/media/draw-image'
import { displayedPicture, normalizeCropState, pictureScale, type StickerCropState } from './crop-state'

const MAX_EDGE = 512
const JPEG = 'image/jpeg'

/** The cut in px of the picture. */
export function cutPart(given: StickerCropState) {
  const state = normalizeCropState(given)
  const picture = displayedPicture(state)
  const scale = pictureScale(state)
  const { x, y, width, height } = state.cropRect
  // Taking off the picture's corner and dividing by the scale gives px of the picture.
  const across = overlap((x - picture.x) / scale, width / scale, state.imageWidth)
  const down = overlap((y - picture.y) / scale, height / scale, state.imageHeight)
  return { x: across.start, width: across.length, y: down.start, height: down.length }
}

function overlap(from: number, length: number, size: number): { start: number; length: number } {
  // The cut can jut out of a thin picture. From -10 with length 48 on a size of 20, the start
  // becomes 0, 38 px remain, and the picture's end leaves 20.
  const start = Math.min(size, Math.max(0, from))
  return { start, length: Math.min(size - start, Math.max(0, length - (start - from))) }
}

export async function exportStickerCrop(
  picture: HTMLImageElement,
  state: StickerCropState,
  mime = JPEG,
  quality = 0.92,
): Promise<Blob> {
  const part = cutPart(state)
  // Written as a negation so that NaN is refused too.
  if (!(part.width > 0 && part.height > 0)) throw new Error('sticker_crop_empty_selection')
  const canvas = drawImage(picture, part, fitEdge(part.width, part.height, MAX_EDGE), mime)
  if (!canvas) throw new Error('sticker_crop_canvas_unavailable')
  const blob = await encodeCanvas(canvas, mime, quality)
  if (!blob) throw new Error('sticker_crop_export_failed')
  return blob
}

export async function exportStickerCropFile(
  picture: HTMLImageElement,
  state: StickerCropState,
  fileName = 'standalone-sticker.jpg',
): Promise<File> {
  const blob = await exportStickerCrop(picture, state)
  return new File([blob], fileName, { type: blob.type || JPEG })
}

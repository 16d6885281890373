/*
 * Decodes a picture, draws it once at its final size and then encodes that one canvas again and
 * again at falling quality. The pixel size is fixed before the first encoding, so the byte budget
 * is met through quality alone.
 */
import { decodeImage } from './decode-image'
import { drawImage, encodeCanvas, fitEdge } from './draw-image'

export interface CompressSettings {
  targetBytes: number
  /** Longest edge of the result, in px. */
  maxEdge: number
  mime: string
  initialQuality: number
  minQuality: number
  qualityStep: number
}

export interface CompressedImage {
  blob: Blob
  width: number
  height: number
  mime: string
  originalBytes: number
  bytes: number
}

/** Scales a picture down and lowers its quality until it fits the budget, or the lowest quality is reached. */
export async function compressImageToTarget(
  file: Blob,
  settings: CompressSettings,
): Promise<CompressedImage> {
  const { mime, maxEdge } = settings
  const image = await decodeImage(file)
  const size = fitEdge(image.width, image.height, maxEdge)
  const whole = { x: 0, y: 0, width: image.width, height: image.height }
  const canvas = drawImage(image.source, whole, size, mime)
  // The canvas holds its own pixels by now, and releasing before the check frees the source when
  // no canvas came, too.
  image.release()
  if (!canvas) throw new Error('image_canvas_unavailable')
  const blob = await encodeWithin(canvas, settings)
  if (!blob) throw new Error('image_compress_failed')
  return { blob, ...size, mime, originalBytes: file.size, bytes: blob.size }
}

async function encodeWithin(canvas: HTMLCanvasElement, settings: CompressSettings): Promise<Blob | null> {
  const { mime, targetBytes, initialQuality, minQuality, qualityStep } = settings
  let blob: Blob | null = null
  // Without rounding, 0.3 - 0.1 gives 0.19999999999999998 and a lowest quality of 0.2 would be
  // skipped. A step under 0.005 would be rounded away, so steps should be whole hundredths.
  for (let quality = initialQuality; quality >= minQuality; quality = hundredths(quality - qualityStep)) {
    blob = await encodeCanvas(canvas, mime, quality)
    if (!blob || blob.size <= targetBytes) break
  }
  // May still be over budget after the lowest quality; callers can compare `bytes` with their
  // target.
  return blob
}

const hundredths = (value: number): number => Math.round(value * 100) / 100

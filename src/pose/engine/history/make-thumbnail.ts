/*
 * Decodes a picture, draws the whole of it at the size fitEdge gives for maxEdge, and encodes that
 * as a JPEG.
 */
import { decodeImage } from '@/ui/media/decode-image'
import { drawImage, encodeCanvas, fitEdge } from '@/ui/media/draw-image'

const MIME = 'image/jpeg'
const QUALITY = 0.82

export async function makeThumbnail(blob: Blob, maxEdge = 360): Promise<Blob> {
  const image = await decodeImage(blob)
  const whole = { x: 0, y: 0, width: image.width, height: image.height }
  const canvas = drawImage(image.source, whole, fitEdge(image.width, image.height, maxEdge), MIME)
  image.release()
  const thumb = canvas && (await encodeCanvas(canvas, MIME, QUALITY))
  // A missing canvas and a failed encoding end in the same error.
  if (!thumb) throw new Error('thumbnail failed')
  return thumb
}

/*
 * Prepares a picked picture for upload and reports its final size. Still pictures are normalized
 * towards fixed limits, while a GIF is only checked against its own. Broken limits and unreadable
 * files end in a `StickerImageError`, whose code tells them apart.
 */
import { decodeImage } from '@/ui/media/decode-image'
import { normalizePickedImage } from '@/ui/media/normalize-picked-image'

export interface PickedSticker {
  file: File
  width: number
  height: number
  isAnimated: boolean
}

export type StickerImageCode =
  'sticker_image_decode_failed' | 'sticker_gif_dimensions_too_large' | 'sticker_gif_too_large'

export class StickerImageError extends Error {
  constructor(
    readonly code: StickerImageCode,
    message: string = code,
  ) {
    // Without a sentence of its own, the error carries its code as the message.
    super(message)
  }
}

const GIF_MAX_EDGE = 240
const GIF_MAX_BYTES = 500 * 1024
const STILL = { targetBytes: 256 * 1024, maxEdge: 512 }

/** What is uploaded for a picked or cut picture. A GIF stays as it is, so it has to be small already. */
export async function normalizePickedSticker(picked: File): Promise<PickedSticker> {
  const isAnimated = picked.type === 'image/gif'
  const file = isAnimated ? picked : await normalizePickedImage(picked, STILL)
  // Measured after normalizing, so width and height belong to the file that is returned.
  const { width, height } = await sizeOf(file)
  // An edge of exactly 240 passes. A GIF that breaks both limits is reported for its dimensions,
  // since they are checked first.
  if (isAnimated && Math.max(width, height) > GIF_MAX_EDGE) {
    throw new StickerImageError('sticker_gif_dimensions_too_large', '动图尺寸不能超过 240×240')
  }
  if (isAnimated && file.size > GIF_MAX_BYTES) {
    throw new StickerImageError('sticker_gif_too_large', '动图不能超过 500KB')
  }
  return { file, width, height, isAnimated }
}

async function sizeOf(file: File): Promise<{ width: number; height: number }> {
  const { width, height, release } = await decodeImage(file).catch(() => {
    throw new StickerImageError('sticker_image_decode_failed')
  })
  // The size has been read by now, so the decoded picture is no longer needed.
  release()
  return { width, height }
}

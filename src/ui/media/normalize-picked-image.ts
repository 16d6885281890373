import { compressImageToTarget } from './compress-image'
import { fileBaseName } from './file-base-name'

export interface PickedImageSize {
  /** Byte budget of the result, 2 MiB unless given. */
  targetBytes?: number
  /** Longest edge of the result in px, 2048 unless given. */
  maxEdge?: number
}

export interface FinalizeOptions extends PickedImageSize {
  /** A GIF stays as it is, and moves. */
  preserveAnimatedGifs?: boolean
  /** The file stays as it is. */
  skipNormalize?: boolean
}

/** Every picture becomes a JPEG of bounded size before it leaves the device. */
export async function normalizePickedImage(
  file: File,
  { targetBytes = 2 * 1024 * 1024, maxEdge = 2048 }: PickedImageSize = {},
): Promise<File> {
  const mime = 'image/jpeg'
  const quality = { initialQuality: 0.88, minQuality: 0.5, qualityStep: 0.08 }
  const { blob } = await compressImageToTarget(file, { targetBytes, maxEdge, mime, ...quality })
  return new File([blob], `${fileBaseName(file.name)}.jpg`, { type: mime })
}

export async function finalizePickedImage(
  file: File | null | undefined,
  options: FinalizeOptions = {},
): Promise<File | null> {
  if (!file) return null
  const keptGif = options.preserveAnimatedGifs === true && file.type === 'image/gif'
  return options.skipNormalize === true || keptGif ? file : normalizePickedImage(file, options)
}

/*
 * Gets one picture with enough pixels to be cut, then measures it and gives it an object URL for
 * the crop screen. Picking may end in null, and that passes straight through.
 */
import { detectPlatformRuntime } from '@/platform/bridge'
import { decodeImage } from './decode-image'
import { fileBaseName } from './file-base-name'
import { normalizePickedImage } from './normalize-picked-image'
import { pickImage, type ImagePickOptions } from './pick-image'

/** Leaves enough pixels for a cut, and keeps the canvas within bounds. */
const SIZE = { maxEdge: 4096, targetBytes: 8 * 1024 * 1024 }

export async function pickImageForFixedCrop({
  accept,
  source,
}: Pick<ImagePickOptions, 'accept' | 'source'> = {}): Promise<File | null> {
  if (detectPlatformRuntime().platform === 'android') return pickImage({ accept, source, ...SIZE })
  // The unchanged file is asked for, which lifts an iPhone's photo quality from 90 to 100, so the
  // shrinking happens once, in the next step.
  const file = await pickImage({ accept, source, skipNormalize: true })
  return file && normalizePickedImage(file, SIZE)
}

/** The caller releases `url` when the crop screen has closed. */
export async function readImageForCrop(file: File): Promise<{ width: number; height: number; url: string }> {
  const { width, height, release } = await decodeImage(file)
  // Only the size is needed from the decoded image; the URL below is made from the file itself.
  release()
  return { width, height, url: URL.createObjectURL(file) }
}

/**
 * An empty name takes the fallback before the extension is replaced, so `a.png` gives `a.jpg` and
 * an empty name gives `image.jpg`.
 */
export function jpgFileName(name: string, fallback = 'image.jpg'): string {
  return `${fileBaseName(name || fallback)}.jpg`
}

/**
 * Decodes a picture file into something a canvas can draw, along with its size. The bitmap decoder
 * goes first and an image element takes over when it fails. Whoever receives the result calls
 * `release` once the pixels are drawn.
 */
export interface DecodedImage {
  source: CanvasImageSource
  width: number
  height: number
  /** Gives the pixels' memory back. */
  release: () => void
}

/** Upright, whatever way the camera was held. Anything but a picture fails with `image_decode_failed`. */
export async function decodeImage(file: Blob): Promise<DecodedImage> {
  // A browser without `createImageBitmap` also ends up in the fallback, since an async function
  // turns the throw into a rejection.
  const decoded = await decodeBitmap(file).catch(() => decodeElement(file))
  // A picture may load and yet have no size of its own; nothing could be drawn from it.
  if (decoded.width && decoded.height) return decoded
  decoded.release()
  throw new Error('image_decode_failed')
}

async function decodeBitmap(file: Blob): Promise<DecodedImage> {
  const source = await createImageBitmap(file)
  return { source, width: source.width, height: source.height, release: () => source.close() }
}

async function decodeElement(file: Blob): Promise<DecodedImage> {
  const url = URL.createObjectURL(file)
  try {
    const source = await loadImage(url)
    return { source, width: source.naturalWidth, height: source.naturalHeight, release: () => undefined }
  } finally {
    // Runs only after loading has ended, well or badly; revoked earlier, the address could not be
    // read.
    URL.revokeObjectURL(url)
  }
}

function loadImage(url: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image()
    image.onload = () => resolve(image)
    image.onerror = () => reject(new Error('image_decode_failed'))
    image.src = url
  })
}

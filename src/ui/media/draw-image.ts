interface DrawnPart {
  x: number
  y: number
  width: number
  height: number
}

/** A new canvas with this part of the picture, or null when the device has no canvas left to give. */
export function drawImage(
  source: CanvasImageSource,
  part: DrawnPart,
  size: { width: number; height: number },
  mime: string,
): HTMLCanvasElement | null {
  const canvas = document.createElement('canvas')
  canvas.width = size.width
  canvas.height = size.height
  const context = canvas.getContext('2d')
  if (!context) return null
  if (mime === 'image/jpeg') {
    // A JPEG has no transparency: what shows through a sticker would turn black.
    context.fillStyle = '#fff'
    context.fillRect(0, 0, size.width, size.height)
  }
  context.imageSmoothingQuality = 'high'
  context.drawImage(source, part.x, part.y, part.width, part.height, 0, 0, size.width, size.height)
  return canvas
}

export function encodeCanvas(canvas: HTMLCanvasElement, mime: string, quality: number): Promise<Blob | null> {
  return new Promise((resolve) => canvas.toBlob(resolve, mime, quality))
}

/** The size of a picture whose longer side may have at most this many pixels. Never larger than it was. */
export function fitEdge(width: number, height: number, maxEdge: number): { width: number; height: number } {
  const scale = Math.min(1, maxEdge / Math.max(width, height))
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) }
}

/*
 * Paints a radial gradient of one brown, fading only in alpha, and wraps it as a texture.
 */
import type { CanvasTexture } from 'three'
import { createDrawing, drawnTexture } from './drawing'

const SIZE = 256

/** A soft dark patch for under somebody's feet. */
export function createBlobShadowTexture(): CanvasTexture {
  const drawing = createDrawing(SIZE, SIZE)
  const { context } = drawing
  // The outer circle ends at 118, short of the edge at 128, so no square border shows.
  const patch = context.createRadialGradient(128, 136, 6, 128, 128, 118)
  patch.addColorStop(0, 'rgba(70, 52, 36, 0.78)')
  patch.addColorStop(0.22, 'rgba(70, 52, 36, 0.45)')
  patch.addColorStop(0.52, 'rgba(70, 52, 36, 0.18)')
  patch.addColorStop(1, 'rgba(70, 52, 36, 0)')
  context.fillStyle = patch
  context.fillRect(0, 0, SIZE, SIZE)
  return drawnTexture(drawing)
}

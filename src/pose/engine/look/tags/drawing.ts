/*
 * Creates a canvas with its 2D context, and wraps a painted canvas as an sRGB texture. The texture
 * keeps that same canvas, so later painting shows once `needsUpdate` is set.
 */
import { CanvasTexture, SRGBColorSpace } from 'three'

export interface Drawing {
  readonly canvas: HTMLCanvasElement
  readonly context: CanvasRenderingContext2D
}

export function createDrawing(width: number, height: number): Drawing {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  const context = canvas.getContext('2d')
  if (!context) throw new Error('This browser draws no pictures')
  return { canvas, context }
}

export function drawnTexture({ canvas }: Drawing): CanvasTexture {
  const texture = new CanvasTexture(canvas)
  texture.colorSpace = SRGBColorSpace
  return texture
}

import { type PerspectiveCamera, Vector2, type Vector3 } from 'three'

/** Where a pointer is in the picture, from -1 to 1 with y upwards. */
export function pointerToNdc(
  { clientX, clientY }: Pick<PointerEvent, 'clientX' | 'clientY'>,
  { left, top, width, height }: DOMRect,
): Vector2 {
  return new Vector2(((clientX - left) / width) * 2 - 1, 1 - ((clientY - top) / height) * 2)
}

export interface ScreenPoint {
  readonly x: number
  readonly y: number
  /** False behind the lens. */
  readonly visible: boolean
}

/** Where a point of the world is on the canvas, in pixels from its corner. */
export function projectToRect(
  point: Vector3,
  camera: PerspectiveCamera,
  { width, height }: Pick<DOMRect, 'width' | 'height'>,
): ScreenPoint {
  const { x, y, z } = point.clone().project(camera)
  return { x: (x * 0.5 + 0.5) * width, y: (0.5 - y * 0.5) * height, visible: z > -1 && z < 1 }
}

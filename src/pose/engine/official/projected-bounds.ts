import { Box3, Matrix4, type Mesh, type Object3D, type PerspectiveCamera } from 'three'

/** In the frame's own measure: -1 to 1 from edge to edge. */
export interface ScreenRect {
  readonly left: number
  readonly right: number
  readonly bottom: number
  readonly top: number
}

/** Nearer to the camera than this, or further outside the frame, a point says nothing. */
const NEAREST = 0.08
const FURTHEST_OUT = 2.5

const toCamera = new Matrix4()

/** The rectangle that an object fills in the frame, from its exact vertices. Runs many times a frame. */
export function projectedBounds(camera: PerspectiveCamera, object: Object3D): ScreenRect | null {
  let [left, right, bottom, top] = [Infinity, -Infinity, Infinity, -Infinity]
  const [scaleX, , , , , scaleY, , , shiftX, shiftY] = camera.projectionMatrix.elements
  object.updateWorldMatrix(true, true)
  object.traverse((node) => {
    const { isMesh, geometry, matrixWorld } = node as Mesh
    const points = isMesh ? geometry.getAttribute('position') : undefined
    if (!points) return
    const m = toCamera.multiplyMatrices(camera.matrixWorldInverse, matrixWorld).elements
    for (let i = 0; i < points.count; i++) {
      const px = points.getX(i)
      const py = points.getY(i)
      const pz = points.getZ(i)
      const depth = -(m[2] * px + m[6] * py + m[10] * pz + m[14])
      if (!(depth >= NEAREST)) continue
      const x = (scaleX * (m[0] * px + m[4] * py + m[8] * pz + m[12])) / depth - shiftX
      const y = (scaleY * (m[1] * px + m[5] * py + m[9] * pz + m[13])) / depth - shiftY
      if (!(Math.abs(x) <= FURTHEST_OUT && Math.abs(y) <= FURTHEST_OUT)) continue
      if (x < left) left = x
      if (x > right) right = x
      if (y < bottom) bottom = y
      if (y > top) top = y
    }
  })
  return left <= right ? { left, right, bottom, top } : null
}

export const unionRect = (a: ScreenRect, b: ScreenRect): ScreenRect => ({
  left: Math.min(a.left, b.left),
  right: Math.max(a.right, b.right),
  bottom: Math.min(a.bottom, b.bottom),
  top: Math.max(a.top, b.top),
})

export interface ProjectedHeads {
  readonly A: ScreenRect
  readonly B: ScreenRect
  readonly box: ScreenRect
}

export function projectHeads(
  camera: PerspectiveCamera,
  headA: Object3D,
  headB: Object3D,
): ProjectedHeads | null {
  const A = projectedBounds(camera, headA)
  const B = A && projectedBounds(camera, headB)
  return A && B && { A, B, box: unionRect(A, B) }
}

export type FrameMargins = ScreenRect

/** The free share of the frame on each side; below 0 where the rectangle crosses the edge. */
export const frameMargins = ({ left, right, bottom, top }: ScreenRect): FrameMargins => ({
  left: (1 + left) / 2,
  right: (1 - right) / 2,
  bottom: (1 + bottom) / 2,
  top: (1 - top) / 2,
})

export const worldBox = (object: Object3D): Box3 => new Box3().setFromObject(object)

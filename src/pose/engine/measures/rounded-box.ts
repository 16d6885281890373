import { Matrix4, type Mesh, Vector3 } from 'three'

const STEP = 1e-4
const AXES = [new Vector3(1, 0, 0), new Vector3(0, 1, 0), new Vector3(0, 0, 1)]

/** A torso as a box with round edges. Searches ask it thousands of times; it holds while the mesh stands still. */
export class RoundedBox {
  readonly center: Vector3
  readonly half: Vector3
  readonly matrix: Matrix4
  private readonly inverse: Matrix4
  private readonly rounding: number
  private readonly scale: number
  private readonly local = new Vector3()

  /** `roundness` 1 rounds the thinnest side off entirely. */
  constructor({ geometry, matrixWorld }: Mesh, roundness: number) {
    if (!geometry.boundingBox) geometry.computeBoundingBox()
    const box = geometry.boundingBox!
    this.center = box.getCenter(new Vector3())
    this.half = box.getSize(new Vector3()).multiplyScalar(0.5)
    this.rounding = roundness * Math.min(this.half.x, this.half.y, this.half.z)
    this.matrix = matrixWorld.clone()
    this.inverse = matrixWorld.clone().invert()
    this.scale = new Vector3().setFromMatrixColumn(matrixWorld, 0).length()
  }

  /** From the box's middle, in the mesh's own measure. */
  toLocal(point: Vector3, result = new Vector3()): Vector3 {
    return result.copy(point).applyMatrix4(this.inverse).sub(this.center)
  }

  fromLocal(x: number, y: number, z: number): Vector3 {
    return new Vector3(x, y, z).add(this.center).applyMatrix4(this.matrix)
  }

  /** Metres from the surface to a point of the world; negative inside. */
  distance(point: Vector3): number {
    const local = this.toLocal(point, this.local)
    const x = Math.abs(local.x) - this.half.x + this.rounding
    const y = Math.abs(local.y) - this.half.y + this.rounding
    const z = Math.abs(local.z) - this.half.z + this.rounding
    const [outX, outY, outZ] = [Math.max(x, 0), Math.max(y, 0), Math.max(z, 0)]
    const outside = Math.sqrt(outX * outX + outY * outY + outZ * outZ)
    return (outside + Math.min(Math.max(x, y, z), 0) - this.rounding) * this.scale
  }

  /** The point of the surface nearest to another, and where the surface faces there. */
  surface(point: Vector3): { readonly point: Vector3; readonly normal: Vector3 } {
    const [x, y, z] = AXES.map(
      (axis) =>
        this.distance(point.clone().addScaledVector(axis, STEP)) -
        this.distance(point.clone().addScaledVector(axis, -STEP)),
    )
    const normal = new Vector3(x, y, z).normalize()
    return { point: point.clone().addScaledVector(normal, -this.distance(point)), normal }
  }
}

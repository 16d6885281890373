/*
 * Runs a centripetal Catmull-Rom curve through the points and wraps a shadow-casting tube mesh
 * around it.
 */
import { CatmullRomCurve3, type Material, Mesh, TubeGeometry, type Vector3 } from 'three'

export interface TubeOptions {
  readonly closed?: boolean
  readonly segments?: number
  readonly sides?: number
}

/** A tube of one thickness along a smooth curve through the points. */
export function tubeThrough(
  points: readonly Vector3[],
  radius: number,
  material: Material,
  { closed = false, segments = Math.max(24, 10 * points.length), sides = 10 }: TubeOptions = {},
): Mesh<TubeGeometry> {
  // `closed` goes to the curve and to the geometry alike, so that path and surface both join up.
  // By default 2 points give 24 segments and 5 give 50.
  const curve = new CatmullRomCurve3([...points], closed, 'centripetal')
  const tube = new Mesh(new TubeGeometry(curve, segments, radius, sides, closed), material)
  tube.castShadow = tube.receiveShadow = true
  return tube
}

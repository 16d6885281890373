/*
 * Lays two thin parallel tubes on the trouser cloth of one leg. Points are sampled along the leg's
 * centre line, a ray shot in from outside finds the cloth at each, and the hits are shifted aside
 * into two lines. The work is done in world coordinates, so the tubes come out in them too.
 */
import { CatmullRomCurve3, LineCurve3, type Material, type Mesh, Raycaster, Vector3 } from 'three'
import type { Figure, LegJoints } from '../../figures/figure'
import { thinTube } from '../parts'

const FROM = 0.14
const SPAN = 0.8
const HALF_GAP = 0.006
const FEWEST_POINTS = 4
/** Farther out than any leg is thick. */
const OUTSIDE = 0.3

/** Two that lie on the cloth, down the outside of the leg. */
export function buildTrouserStripes(
  figure: Figure,
  leg: LegJoints,
  cloth: readonly Mesh[],
  material: Material,
): Mesh[] {
  // Rays are tested against world matrices, which would be stale on freshly made cloth.
  for (const mesh of cloth) mesh.updateMatrixWorld()
  const body = figure.userData.poseRig.bodyRoot.getWorldPosition(new Vector3())
  const points = pointsAlong(leg)
  const lines: [Vector3[], Vector3[]] = [[], []]
  points.forEach((point, index) => {
    // The last point has no successor, so it takes the direction of the segment before it.
    const from = Math.min(index, points.length - 2)
    const along = points[from + 1].clone().sub(points[from]).normalize()
    const out = point.clone().sub(body).setY(0).projectOnPlane(along)
    if (along.lengthSq() === 0 || out.lengthSq() < 1e-10) return
    out.normalize()
    const start = point.clone().addScaledVector(out, OUTSIDE)
    // Starts 0.3 out and reaches no deeper than the centre line, so the far side of the leg can't
    // be hit.
    const [hit] = new Raycaster(start, out.clone().negate(), 0, OUTSIDE).intersectObjects([...cloth], false)
    if (!hit) return
    const aside = along.clone().cross(out).normalize()
    const base = hit.point.addScaledVector(out, 0.002)
    lines[0].push(base.clone().addScaledVector(aside, HALF_GAP))
    lines[1].push(base.clone().addScaledVector(aside, -HALF_GAP))
  })
  return lines.filter((line) => line.length >= FEWEST_POINTS).map((line) => thinTube(line, 0.0032, material))
}

function pointsAlong(leg: LegJoints): Vector3[] {
  const [root, knee, ankle, foot] = [leg.root, leg.knee, leg.ankle, leg.standingFoot].map((node) =>
    node.getWorldPosition(new Vector3()),
  )
  const [curve, steps] = leg.articulated.visible
    ? [new CatmullRomCurve3([root, knee, ankle], false, 'centripetal'), 14]
    : [new LineCurve3(root, foot), 12]
  return Array.from({ length: steps + 1 }, (_, step) => curve.getPoint(FROM + (step / steps) * SPAN))
}

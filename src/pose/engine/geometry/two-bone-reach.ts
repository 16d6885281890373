import { Vector3 } from 'three'

/** Where the wrist ends, and the circle on which the elbow can lie. Both bones are half the reach. */
export interface ElbowCircle {
  readonly wrist: Vector3
  readonly elbowCenter: Vector3
  /** The circle's radius. */
  readonly bend: number
}

const DOWN = new Vector3(0, -1, 0)
const SHORT = 1e-7

const unitOr = (vector: Vector3, fallback: Vector3): Vector3 =>
  (vector.lengthSq() < SHORT ? vector.copy(fallback) : vector).normalize()

/** Towards the target, no nearer than a fifth of the reach and just short of a straight arm. */
export function reachWrist(
  shoulder: Vector3,
  target: Vector3,
  maxReach: number,
  wrist = new Vector3(),
): Vector3 {
  wrist.subVectors(target, shoulder)
  let length = wrist.length()
  if (length < 1e-4) {
    wrist.set(0, 0, 1)
    length = 1e-4
  } else wrist.divideScalar(length)
  return wrist.multiplyScalar(Math.min(maxReach - 0.002, Math.max(0.2 * maxReach, length))).add(shoulder)
}

function elbowCircle(shoulder: Vector3, target: Vector3, maxReach: number): ElbowCircle & { axis: Vector3 } {
  const wrist = reachWrist(shoulder, target, maxReach)
  const axis = wrist.clone().sub(shoulder)
  const along = axis.length() / 2
  axis.normalize()
  return {
    wrist,
    axis,
    elbowCenter: shoulder.clone().addScaledVector(axis, along),
    bend: Math.sqrt(Math.max(0, (maxReach / 2) ** 2 - along ** 2)),
  }
}

const ACROSS = new Vector3(0, 0, 1)

/** Eight elbows around the circle: towards the hint and away from it, across it, then the diagonals. */
export function twoBoneElbowCandidates(
  shoulder: Vector3,
  elbowHint: Vector3,
  target: Vector3,
  maxReach: number,
): ElbowCircle & { readonly candidates: readonly Vector3[] } {
  const { axis, ...circle } = elbowCircle(shoulder, target, maxReach)
  const hint = elbowHint.clone().sub(shoulder)
  const p = unitOr(hint.addScaledVector(axis, -hint.dot(axis)), DOWN)
  const m = unitOr(axis.clone().cross(p), ACROSS)
  const h = p.clone().add(m).normalize()
  const g = p.clone().sub(m).normalize()
  const candidates = [p, m, h, g].flatMap((direction) =>
    [circle.bend, -circle.bend].map((bend) => circle.elbowCenter.clone().addScaledVector(direction, bend)),
  )
  return { ...circle, candidates }
}

/** The candidates on the side away from the hint; an elbow there is the last resort. */
const FAR_SIDE: ReadonlySet<number> = new Set([1, 5, 7])
const FAR_SIDE_PENALTY = 2_000_000

export interface ElbowChoice {
  readonly shoulder: Vector3
  readonly elbowHint: Vector3
  readonly target: Vector3
  readonly maxReach: number
  /** The lowest score wins. */
  readonly scoreElbow: (elbow: Vector3, wrist: Vector3, index: number) => number
}

export function chooseElbow({ shoulder, elbowHint, target, maxReach, scoreElbow }: ElbowChoice): {
  elbow: Vector3
  wrist: Vector3
} {
  const { wrist, bend, candidates } = twoBoneElbowCandidates(shoulder, elbowHint, target, maxReach)
  let elbow = candidates[0]
  let best = Infinity
  candidates.forEach((candidate, index) => {
    const far = FAR_SIDE.has(index) ? FAR_SIDE_PENALTY + bend * bend : 0
    if (far >= best) return
    const score = scoreElbow(candidate, wrist, index) + far
    if (score >= best) return
    best = score
    elbow = candidate
  })
  return { elbow, wrist }
}

/** Elbows evenly spread over the whole circle. */
export function elbowRing(
  shoulder: Vector3,
  target: Vector3,
  maxReach: number,
  count = 24,
): ElbowCircle & { readonly elbows: readonly Vector3[] } {
  const { axis, ...circle } = elbowCircle(shoulder, target, maxReach)
  const reference = Math.abs(axis.y) < 0.9 ? new Vector3(0, 1, 0) : new Vector3(1, 0, 0)
  const u = axis.clone().cross(reference).normalize()
  const v = axis.clone().cross(u).normalize()
  const elbows = Array.from({ length: count }, (_, k) => {
    const angle = (2 * Math.PI * k) / count
    return circle.elbowCenter
      .clone()
      .addScaledVector(u, circle.bend * Math.cos(angle))
      .addScaledVector(v, circle.bend * Math.sin(angle))
  })
  return { ...circle, elbows }
}

import { MathUtils, Vector3 } from 'three'

export interface Knee {
  knee: Vector3
  /** The given fraction of the way from the knee to the ankle. */
  shinPoint: Vector3
}

/** Where the knee of a leg from hip to ankle lies when it bends as hinted. */
export function kneeOf(
  hip: Vector3,
  ankle: Vector3,
  thigh: number,
  shin: number,
  bend: Vector3,
  fraction: number,
): Knee {
  const line = ankle.clone().sub(hip)
  const span = MathUtils.clamp(line.length(), 0.02, thigh + shin - 0.01)
  line.normalize()
  const along = (span ** 2 + thigh ** 2 - shin ** 2) / (2 * span)
  const aside = bend.clone().projectOnPlane(line)
  if (aside.lengthSq() < 1e-8) aside.set(0, 1, 0)
  const knee = hip
    .clone()
    .addScaledVector(line, along)
    .addScaledVector(aside.normalize(), Math.sqrt(Math.max(0, thigh ** 2 - along ** 2)))
  return { knee, shinPoint: knee.clone().lerp(ankle, fraction) }
}

import { MathUtils } from 'three'

/** The roots of two people may come no nearer than this. Heights and result in metres. */
export const minimumPairDistance = (hA: number, hB: number): number => (hA + hB) * 0.09

/** How far apart two people stand at rest. */
export const pairDistance = (hA: number, hB: number): number =>
  MathUtils.clamp(
    ((0.102 * 0.9 + 0.033) * hA + (0.102 * 0.92 + 0.033) * hB) * 0.72,
    minimumPairDistance(hA, hB),
    0.53,
  )

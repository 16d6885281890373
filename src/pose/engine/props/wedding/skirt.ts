/*
 * Computes the surface of a skirt from a handful of measurements. Rows run from waist to hem and
 * columns once around; each point gets its radius from the flare, a train at the back and narrow
 * folds pressed inward, and its height from a straight fall that the train can lower.
 */
import { type BufferGeometry, MathUtils, Vector3 } from 'three'
import { surfaceThrough } from '../../geometry/surface'
import { superellipsePoint } from '../accessories/superellipse-point'

/** Metres. */
export interface SkirtCut {
  readonly waistY: number
  readonly hemY: number
  readonly waistR?: number
  readonly hemR?: number
  /** In place of the radii, along one axis. */
  readonly waistRx?: number
  readonly waistRz?: number
  readonly hemRx?: number
  readonly hemRz?: number
  readonly cols?: number
  readonly rows?: number
  readonly folds?: number
  readonly foldAmp?: number
  readonly foldPhase?: number
  readonly trainR?: number
  readonly trainDrop?: number
  /** How far down the skirt stays narrow. */
  readonly flareLate?: number
  /** How square the waist is. */
  readonly squircle?: number
}

const FOLD_WIDTH = 0.16

export function buildSkirtGeometry(cut: SkirtCut): BufferGeometry {
  const { waistY, hemY, waistR = 0, hemR = 0, cols = 56, rows = 16, squircle = 2 } = cut
  // A radius for one axis wins over the common one; with neither given it is 0.
  const { waistRx = waistR, waistRz = waistR, hemRx = hemR, hemRz = hemR } = cut
  const { folds = 12, foldAmp = 0.065, foldPhase = 0, trainR = 0.11, trainDrop = 0, flareLate = 0 } = cut
  return surfaceThrough({ rows: rows + 1, columns: cols + 1, closed: true }, (row, column) => {
    const down = row / rows
    const angle = (2 * Math.PI * column) / cols
    const flare = flareAt(down, flareLate)
    const back = Math.max(0, -Math.cos(angle))
    const train = trainR * back ** 1.55 * down ** 1.25
    // `folds` should be whole, or the last column, at 2π, won't meet the first.
    const inFold = MathUtils.euclideanModulo((folds * angle + foldPhase) / (2 * Math.PI), 1)
    const pleat = inFold < FOLD_WIDTH ? Math.sin((inFold / FOLD_WIDTH) * Math.PI) : 0
    // At the crest of a fold with `foldAmp` 0.065 the hem draws in by 6.5%, the waist by only
    // 0.26%.
    const gather = 1 - foldAmp * pleat * (0.04 + 0.96 * flare)
    const { x, z } = superellipsePoint(
      angle,
      (MathUtils.lerp(waistRx, hemRx, flare) + train) * gather,
      MathUtils.lerp(waistRz, hemRz, flare) * gather,
      MathUtils.lerp(squircle, 2.3, flare),
    )
    const y = MathUtils.lerp(waistY, hemY, down) - trainDrop * back ** 1.45 * down ** 1.7
    // A long train is flattened 3 mm above the floor.
    return new Vector3(x, Math.max(0.003, y), z)
  })
}

function flareAt(down: number, late: number): number {
  if (late <= 0) return down ** 0.82
  // With `late` 0.48, halfway to it gives 0.05. Both branches meet at 0.1, and `late` must stay
  // below 1.
  if (down < late) return (down / late) * 0.1
  return 0.1 + 0.9 * ((down - late) / (1 - late)) ** 1.45
}

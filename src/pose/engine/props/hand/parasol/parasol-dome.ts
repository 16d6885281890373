/*
 * Bends a spherical cap into a scalloped dome one point at a time, so that the mesh and anything
 * laid along the cloth follow the same formula.
 */
import { type BufferGeometry, MathUtils, Vector3 } from 'three'
import { surfaceThrough } from '../../../geometry/surface'

export interface DomeShape {
  readonly radius: number
  readonly depth: number
  readonly scallops: number
}

export const PARASOL_DOME: DomeShape = { radius: 0.56, depth: 0.2, scallops: 8 }

/** `fraction` runs from the top, 0, to the rim, 1. The rim bulges at the ribs and hangs between them. */
export function parasolDomePoint(
  { radius, depth, scallops }: DomeShape,
  fraction: number,
  azimuth: number,
): Vector3 {
  // Radius of the sphere whose cap has this rim and depth: (0.3136 + 0.04) / 0.4 = 0.884. It
  // divides by the depth, which must not be zero.
  const sphere = (radius ** 2 + depth ** 2) / (2 * depth)
  const angle = fraction * Math.acos(MathUtils.clamp((sphere - depth) / sphere, -1, 1))
  const wave = Math.cos(scallops * azimuth)
  const atRim = fraction ** 3
  const out = sphere * Math.sin(angle) * (1 + 0.048 * atRim * wave)
  // At the rim a rib, wave 1, ends at y 0, and the middle between two ribs, wave -1, at -0.022.
  const y = depth - sphere + sphere * Math.cos(angle) - 0.022 * atRim * (1 - wave) * 0.5
  return new Vector3(out * Math.cos(azimuth), y, out * Math.sin(azimuth))
}

const AROUND = 80
const DOWN = 16

export function buildParasolDomeGeometry(shape = PARASOL_DOME): BufferGeometry {
  // Row 0 is the rim and the last row the top. With 80 columns for 8 scallops, ribs and hollows
  // both fall on vertices.
  return surfaceThrough({ rows: DOWN + 1, columns: AROUND + 1, closed: true }, (row, column) =>
    parasolDomePoint(shape, 1 - row / DOWN, (2 * Math.PI * column) / AROUND),
  )
}

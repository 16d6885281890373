/*
 * Builds a blanket as one grid of points, rows running from head to feet and columns from side to
 * side. Its place comes from the world positions of hip, head and feet, and its measures scale
 * with the person's height.
 */
import { DoubleSide, Mesh, Vector3 } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import { surfaceThrough } from '../../geometry/surface'
import { type AccessoryContext, colorOption, numberOption } from './accessory'
import { cachedStandardMaterial } from './cached-materials'

const ROWS = 17
const COLUMNS = 25

/** Lies over somebody who lies along z, and falls off at both sides. */
export function buildBlanket({ personA, personB, options }: AccessoryContext): Mesh {
  const person = options.person === 'B' ? personB : personA
  const { height, head, poseRig } = person.userData
  const hip = poseRig.bodyRoot.getWorldPosition(new Vector3())
  const headZ = head.getWorldPosition(new Vector3()).z
  const feetZ = person.getWorldPosition(new Vector3()).z
  // A share of the way from head to feet: with the head at z -0.8, the feet at 0.8 and 0.32, it
  // starts at -0.288. The signed difference makes this work whichever way the person lies.
  const start = headZ + (feetZ - headZ) * numberOption(options.from, 0.32)
  const end = feetZ - Math.sign(feetZ - headZ) * 0.07 * height
  const [top, edge] = [hip.y + 0.062 * height, hip.y - 0.05 * height]
  const [flat, half] = [0.13 * height, 0.3 * height]

  const surface = surfaceThrough({ rows: ROWS, columns: COLUMNS }, (row, column) => {
    const along = row / (ROWS - 1)
    const aside = -half + (2 * half * column) / (COLUMNS - 1)
    // 0 on the flat middle, 1 at the hem. At 0.215 of the height aside, halfway between 0.13 and
    // 0.3, it is 0.5, and the cosine below gives half the rise.
    const fall = Math.min(1, Math.max(0, (Math.abs(aside) - flat) / (half - flat)))
    const rise = (top - edge) * (0.5 + 0.5 * Math.cos(Math.PI * fall))
    // Over the last 40 % towards the feet the cloth sinks to 0.8 of its rise; the hem stays level,
    // as only the rise is scaled.
    const relaxed = 1 - 0.2 * Math.max(0, (along - 0.6) / 0.4)
    return new Vector3(hip.x + aside, edge + rise * relaxed, start + (end - start) * along)
  })
  const cotton = cachedStandardMaterial(colorOption(options, '#BFD0E4'), { side: DoubleSide })
  return castsShadow(new Mesh(surface, cotton))
}

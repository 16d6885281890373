/*
 * Builds an open umbrella around the y axis, with a fixed length and the origin low on the shaft,
 * where its grip is near.
 */
import { ConeGeometry, CylinderGeometry, Group, TorusGeometry } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import type { FigureMaterials } from '../../figures/figure-materials'
import { addPart } from '../parts'

export function buildUmbrellaProp({ umbrellaShaft, umbrellaFabric }: FigureMaterials): Group {
  const umbrella = new Group()
  // Spans y -0.09 to 0.63, so its top ends under the cloth, whose peak is at 0.685.
  addPart(umbrella, new CylinderGeometry(0.0075, 0.0075, 0.72, 10), umbrellaShaft, { at: [0, 0.27, 0] })
  // The last argument leaves the cone without a base, so that one can look in from below.
  castsShadow(
    addPart(umbrella, new ConeGeometry(0.48, 0.17, 24, 1, true), umbrellaFabric, { at: [0, 0.6, 0] }),
  )
  addPart(umbrella, new CylinderGeometry(0.0045, 0.0045, 0.065, 8), umbrellaShaft, { at: [0, 0.7, 0] })
  // The half ring hangs from the height of the shaft's lower end, and its inner end meets the axis
  // there.
  addPart(umbrella, new TorusGeometry(0.032, 0.007, 8, 18, Math.PI), umbrellaShaft, {
    at: [0.03, -0.09, 0],
    turn: [0, 0, Math.PI],
  })
  return umbrella
}

/*
 * Sets a gold ring with a gem upright on a small box, its parts overlapping slightly so that no
 * gap shows between them.
 */
import { Group, OctahedronGeometry, TorusGeometry } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import type { FigureMaterials } from '../../figures/figure-materials'
import { addPart } from '../parts'
import { roundedBox } from '../rounded-box'

/** Stands on its box, large enough to be seen from where the couple is seen whole. */
export function buildRingProp(materials: FigureMaterials): Group {
  const ring = new Group()
  castsShadow(addPart(ring, roundedBox(0.085, 0.052, 0.06, 5, 0.012), materials.ringBox))
  addPart(ring, roundedBox(0.087, 0.012, 0.062, 5, 0.006), materials.ringBoxLid, {
    at: [0, 0.027, 0],
    turn: [-0.16, 0, 0],
  })
  // The ring's lowest point is 0.056 - 0.03 - 0.0058 = 0.0202, below the box's top at 0.026, so it
  // looks stuck into the lid. The turn about y shows it at an angle.
  addPart(ring, new TorusGeometry(0.03, 0.0058, 10, 28), materials.gold, {
    at: [0, 0.056, 0.012],
    turn: [0, 0.8, 0],
  })
  // Shares x and z with the ring's centre, so the ring's turn does not move its top away from
  // under the gem.
  addPart(ring, new OctahedronGeometry(0.015), materials.gem, { at: [0, 0.093, 0.012] })
  return ring
}

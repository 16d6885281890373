/*
 * A gift box with a ribbon band and a flattened loop on top, coloured by the figure materials.
 */
import { BoxGeometry, Group, TorusGeometry } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import type { FigureMaterials } from '../../figures/figure-materials'
import { addPart } from '../parts'
import { roundedBox } from '../rounded-box'

export function buildChocolateProp({ chocolateBox, chocolateRibbon }: FigureMaterials): Group {
  const chocolate = new Group()
  castsShadow(addPart(chocolate, roundedBox(0.09, 0.07, 0.032, 5, 0.012), chocolateBox))
  // Slightly deeper than the box, so the band stands 0.001 clear of the front and back instead of
  // sharing their surfaces.
  addPart(chocolate, new BoxGeometry(0.012, 0.074, 0.034), chocolateRibbon, { at: [0, 0.002, 0] })
  addPart(chocolate, new TorusGeometry(0.014, 0.004, 8, 16), chocolateRibbon, {
    at: [0, 0.043, 0.018],
    scale: [1.2, 0.72, 0.7],
  })
  return chocolate
}

/*
 * Stacks a phone from rounded boxes along z, each layer placed so that it touches or slightly
 * enters the one beneath. The body alone is passed to `castsShadow`, as the rest lies close
 * against it.
 */
import { CylinderGeometry, Group } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import type { FigureMaterials } from '../../figures/figure-materials'
import { addPart } from '../parts'
import { roundedBox } from '../rounded-box'

/**
 * Arguments for `roundedBox`. Front and back use the same numbers and therefore share one
 * geometry.
 */
const FACE = [0.137, 0.071, 0.004, 5, 0.014] as const

/** Lies on its long side: the camera looks towards +z, the display towards -z. */
export function buildPhoneProp(materials: FigureMaterials): Group {
  const phone = new Group()
  castsShadow(addPart(phone, roundedBox(0.155, 0.086, 0.018, 6, 0.017), materials.phone))
  // The body ends at z 0.009, and this slab, 0.004 thick, covers 0.009 to 0.013.
  addPart(phone, roundedBox(...FACE), materials.phoneScreen, { at: [0, 0, 0.011] })
  addPart(phone, roundedBox(...FACE), materials.phoneDisplay, { at: [0, 0, -0.011] })
  addPart(phone, roundedBox(0.034, 0.034, 0.008, 5, 0.008), materials.phone, {
    at: [-0.049, 0.017, 0.016],
  })
  // A cylinder stands along y, so a quarter turn about x points it along z. It begins at 0.020,
  // where the plate under it ends.
  addPart(phone, new CylinderGeometry(0.008, 0.008, 0.006, 20), materials.lens, {
    at: [-0.049, 0.017, 0.023],
    turn: [Math.PI / 2, 0, 0],
  })
  return phone
}

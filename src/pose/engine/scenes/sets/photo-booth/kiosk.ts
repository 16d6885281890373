/*
 * Builds the camera housing, its controls and its pole in a group whose origin is the housing's
 * centre, 1.55 above the floor. All coordinates are therefore local: the floor is at y = -1.55,
 * and the front faces -z, so parts that stick out further have a smaller z.
 */
import type { Object3D } from 'three'
import type { Triple } from '../../../geometry/triple'
import { pieceGroup } from '../../pieces/piece-group'
import { sceneMaterial } from '../../scene-materials'
import { addBox, addCylinder, castNoShadow } from '../../scene-mesh'

const ALONG_Z: Triple = [Math.PI / 2, 0, 0]
const HEIGHT = 1.55

/** The camera on its pole; screen and lens look into the booth. */
export function addKiosk(root: Object3D): void {
  const kiosk = pieceGroup(root, [0.72, HEIGHT, 0.92], 0.42)
  const body = sceneMaterial(0xf4efe8, 0.9)
  const trim = sceneMaterial(0xe8d8c8, 0.8)
  const dark = sceneMaterial(0x3a3940, 0.55)
  const metal = sceneMaterial(0xb9b2aa, 0.5, { metalness: 0.3 })
  addBox(kiosk, [0.5, 0.72, 0.12], body, [0, 0, 0])
  // Larger than the body but thinner, so only a rim of 0.02 shows around it.
  addBox(kiosk, [0.54, 0.76, 0.04], trim, [0, 0, 0])

  castNoShadow(addBox(kiosk, [0.44, 0.32, 0.01], dark, [0, 0.18, -0.058]))
  const screen = sceneMaterial(0x6ea7c9, 0.25, { emissive: 0x3a6e8c, emissiveIntensity: 0.45 })
  castNoShadow(addBox(kiosk, [0.4, 0.28, 0.012], screen, [0, 0.18, -0.065]))
  castNoShadow(addBox(kiosk, [0.36, 0.24, 0.012], screen, [0, 0.18, -0.068]))

  const round = { segments: 28, rotation: ALONG_Z }
  addCylinder(kiosk, [0.055, 0.055, 0.024], metal, [0.08, -0.12, -0.066], round)
  castNoShadow(
    addCylinder(kiosk, [0.038, 0.038, 0.006], sceneMaterial(0x14161c, 0.12), [0.08, -0.12, -0.08], round),
  )
  const flash = sceneMaterial(0xfff6e0, 0.4, { emissive: 0xffedc0, emissiveIntensity: 0.8 })
  castNoShadow(addBox(kiosk, [0.1, 0.045, 0.02], flash, [-0.08, -0.12, -0.066]))
  castNoShadow(addBox(kiosk, [0.28, 0.05, 0.008], dark, [0, -0.26, -0.062]))

  // The pole's upper end sits at -0.255, which is 0.105 inside the housing, and its length of
  // 1.295 brings the lower end down to the floor.
  const pole = HEIGHT - 0.255
  addCylinder(kiosk, [0.03, 0.035, pole], metal, [0, -0.255 - pole / 2, 0])
  addCylinder(kiosk, [0.14, 0.16, 0.03], metal, [0, 0.015 - HEIGHT, 0], { segments: 32 })
}

/*
 * Places a small bedside cabinet and a lamp under the root, around the shared centre X, Z. The
 * heights are stacked by hand: the top board ends at 0.514, which is where the lamp's foot begins,
 * so moving one means moving the other. The lamp's glowing parts carry their night strengths in
 * userData.
 */
import { type Object3D, PointLight, SphereGeometry } from 'three'
import { sceneMaterial } from '../../scene-materials'
import { addBox, addCylinder, addSceneMesh, castNoShadow } from '../../scene-mesh'

const X = -1.32
const Z = -0.72
const SIDES = [-1, 1] as const

export function addNightstand(root: Object3D): void {
  const wood = sceneMaterial(0x8a6e55, 0.62, { metalness: 0.05 })
  const brass = sceneMaterial(0xc4a46a, 0.38, { metalness: 0.55 })
  addBox(root, [0.38, 0.028, 0.34], wood, [X, 0.5, Z])
  addBox(root, [0.34, 0.22, 0.3], wood, [X, 0.36, Z])
  addBox(root, [0.28, 0.008, 0.004], brass, [X, 0.36, -0.568])
  addSceneMesh(root, new SphereGeometry(0.01, 12, 10), brass, [X, 0.36, -0.562])
  const dark = sceneMaterial(0x6a5340, 0.58, { metalness: 0.05 })
  for (const sideX of SIDES) {
    for (const sideZ of SIDES) {
      // The legs stand on the floor and end at 0.38, hidden 0.13 deep in the body, whose underside
      // is at 0.25.
      addCylinder(root, [0.014, 0.016, 0.38], dark, [X + 0.14 * sideX, 0.19, Z + 0.12 * sideZ])
    }
  }
  addNightLamp(root)
}

/** Lights up in the night look: the stage blends its parts by what they carry. */
function addNightLamp(root: Object3D): void {
  addCylinder(root, [0.048, 0.062, 0.08], sceneMaterial(0xf2e6d6, 0.55), [X, 0.554, Z], { segments: 24 })
  const brass = sceneMaterial(0xc4a46a, 0.38, { metalness: 0.55 })
  addCylinder(root, [0.01, 0.01, 0.16], brass, [X, 0.65, Z])

  const shadeMaterial = sceneMaterial(0xf6ecd8, 0.72, { emissive: 0xe8c98a, emissiveIntensity: 0.28 })
  const shade = addCylinder(root, [0.095, 0.11, 0.13], shadeMaterial, [X, 0.76, Z], {
    segments: 20,
    open: true,
  })
  // The day value repeats the material's emissiveIntensity, so change both together.
  castNoShadow(shade).userData = {
    dezazLamp: 'shade',
    dezazLampEmissiveDay: 0.28,
    dezazLampEmissiveNight: 1.35,
  }

  const glowMaterial = sceneMaterial(0xfff0c8, 0.4, { emissive: 0xffe2a0, emissiveIntensity: 0.7 })
  const glow = addCylinder(root, [0.08, 0.09, 0.02], glowMaterial, [X, 0.705, Z], { segments: 20 })
  castNoShadow(glow).userData = { dezazLamp: 'glow', dezazLampEmissiveDay: 0.7, dezazLampEmissiveNight: 2 }

  // Starts hidden and with intensity 0, so it lights nothing until it is both shown and given
  // strength; its reach ends at 3.
  const light = new PointLight(0xffcc77, 0, 3, 2)
  light.position.set(X, 0.72, Z)
  light.visible = false
  light.userData = { dezazLamp: 'light', dezazLampIntensityNight: 1.85 }
  root.add(light)
}

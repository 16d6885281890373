/*
 * Builds small things that stand on a surface: a potted plant, a lamp and a mug. Each gets a group
 * whose origin is the middle of its underside, so `position` is the point it stands on. The lamp
 * adds no light source; its shade and bulb merely glow through their emissive colours.
 */
import { CircleGeometry, ConeGeometry, DoubleSide, type Object3D, SphereGeometry, TorusGeometry } from 'three'
import type { Triple } from '../../geometry/triple'
import { sceneMaterial } from '../scene-materials'
import { addCylinder, addSceneMesh, castNoShadow } from '../scene-mesh'
import { pieceGroup } from './piece-group'

/**
 * A circle faces +z and shows from that side alone; this turn makes it face up, the next one down.
 */
const LYING: Triple = [-Math.PI / 2, 0, 0]
const FACING_DOWN: Triple = [Math.PI / 2, 0, 0]

const FOLIAGE: readonly (readonly [radius: number, place: Triple])[] = [
  [0.11, [0, 0.28, 0.02]],
  [0.09, [0.08, 0.25, -0.04]],
  [0.08, [-0.07, 0.26, -0.03]],
  [0.07, [0.02, 0.36, 0.05]],
]

export function addPottedPlant(parent: Object3D, position: Triple, scale = 1): void {
  const plant = pieceGroup(parent, position)
  // Scaling starts from the underside, so a plant of any size still stands on `position`.
  plant.scale.setScalar(scale)
  addCylinder(plant, [0.08, 0.07, 0.12], sceneMaterial(0xa35c42, 0.7), [0, 0.06, 0])
  // The pot is closed at 0.12, so the soil reaches from 0.119 to 0.131 to show above it.
  addCylinder(plant, [0.072, 0.072, 0.012], sceneMaterial(0x3d2a1e, 0.95), [0, 0.125, 0])
  const greens = [sceneMaterial(0x3e7a4c, 0.72), sceneMaterial(0x2f5e3b, 0.75)]
  FOLIAGE.forEach(([radius, place], index) => {
    addSceneMesh(plant, new SphereGeometry(radius, 18, 14), greens[index % 2], place)
  })
}

/** Its light falls towards -z, where people sit. */
export function addDeskLamp(parent: Object3D, position: Triple): void {
  const lamp = pieceGroup(parent, position)
  const metal = sceneMaterial(0x5c5650, 0.45, { metalness: 0.4 })
  const brass = sceneMaterial(0xc4a46a, 0.38, { metalness: 0.55 })
  addCylinder(lamp, [0.055, 0.062, 0.016], metal, [0, 0.008, 0], { segments: 28 })
  addSceneMesh(lamp, new SphereGeometry(0.012, 14, 10), brass, [0, 0.022, 0])
  addCylinder(lamp, [0.006, 0.006, 0.26], metal, [0, 0.155, 0])
  addSceneMesh(lamp, new SphereGeometry(0.012, 14, 10), brass, [0, 0.29, 0])

  // The head's origin is the joint on top of the pole; turning it by 0.95 swings what hangs below
  // towards -z.
  const head = pieceGroup(lamp, [0, 0.29, 0])
  head.rotation.x = 0.95
  const shade = sceneMaterial(0xf0d9a8, 0.6, {
    emissive: 0xe8c878,
    emissiveIntensity: 0.22,
    side: DoubleSide,
  })
  // Lowered by half its height, the cone has its tip in the joint and its open end at -0.095.
  addSceneMesh(head, new ConeGeometry(0.075, 0.095, 26, 1, true), shade, [0, -0.0475, 0])
  const bulb = sceneMaterial(0xfff0c8, 0.4, { emissive: 0xffe8a0, emissiveIntensity: 0.7 })
  // At 0.075 below the tip the shade is about 0.059 wide in radius, so the bulb's 0.058 just fits.
  castNoShadow(addSceneMesh(head, new CircleGeometry(0.058, 24), bulb, [0, -0.075, 0], FACING_DOWN))
}

export function addMug(parent: Object3D, position: Triple): void {
  const mug = pieceGroup(parent, position)
  const clay = sceneMaterial(0xf0e6d8, 0.45, { side: DoubleSide })
  // Without caps the inside can be seen, which is why the clay is double-sided.
  addCylinder(mug, [0.028, 0.026, 0.055], clay, [0, 0.0275, 0], { segments: 24, open: true })
  const coffee = sceneMaterial(0x6b4a2a, 0.4, { emissive: 0x2a1a0c, emissiveIntensity: 0.2 })
  castNoShadow(addSceneMesh(mug, new CircleGeometry(0.0278, 24), coffee, [0, 0.053, 0], LYING))
  const handle = new TorusGeometry(0.018, 0.005, 8, 16, Math.PI)
  // Half a ring arches towards +y; the quarter turn makes it bulge towards +x, with both ends at
  // the mug's wall.
  addSceneMesh(mug, handle, clay, [0.026, 0.028, 0], [0, 0, -Math.PI / 2])
}

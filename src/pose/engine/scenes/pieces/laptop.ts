/*
 * Builds an open laptop from thin boxes: base, key bed, keys and touchpad in the laptop's group,
 * and the lid in a group of its own that turns at the hinge. Heights are stacked by hand in steps
 * of a millimetre or less, so changing one thickness means moving whatever lies on it. The small
 * and flat parts cast no shadow.
 */
import type { Object3D } from 'three'
import type { Triple } from '../../geometry/triple'
import { sceneMaterial } from '../scene-materials'
import { addBox, addCylinder, castNoShadow } from '../scene-mesh'
import { pieceGroup } from './piece-group'

const WIDTH = 0.32
const DEPTH = 0.215
const LID_DEPTH = 0.2
const LID_OPEN = 2.02
const KEY_ROWS = 5
const KEYS_A_ROW = 14
/**
 * This is the distance from key to key; the keys themselves are drawn at 0.82 of it, which leaves
 * the gaps.
 */
const KEY_WIDTH = (WIDTH * 0.86) / KEYS_A_ROW
const KEY_DEPTH = (DEPTH * 0.42) / KEY_ROWS
const LINES_OF_TEXT = [0.11, 0.16, 0.13, 0.07, 0.15, 0.12, 0.17, 0.09]

/** Open, with its hinge towards +z: whoever works at it looks that way. */
export function addLaptop(parent: Object3D, position: Triple, yaw = 0): void {
  const laptop = pieceGroup(parent, position, yaw)
  const metal = sceneMaterial(0xc5c9ce, 0.32, { metalness: 0.55 })
  const dark = sceneMaterial(0x2a2d31, 0.6)
  addBox(laptop, [0.3, 0.002, 0.195], dark, [0, 0.001, 0])
  addBox(laptop, [WIDTH, 0.009, DEPTH], metal, [0, 0.0065, 0])
  // The bed's top is at 0.0118, exactly where the keys' undersides lie.
  castNoShadow(addBox(laptop, [0.288, 0.001, 0.098], dark, [0, 0.0113, 0.024]))
  addKeys(laptop)
  castNoShadow(addBox(laptop, [0.078, 0.002, 0.048], sceneMaterial(0xb4b9bf, 0.35), [0, 0.0112, -0.072]))
  addCylinder(laptop, [0.005, 0.005, 0.28], dark, [0, 0.011, DEPTH / 2], { rotation: [0, 0, Math.PI / 2] })
  addLid(laptop)
}

function addKeys(laptop: Object3D): void {
  const material = sceneMaterial(0x3b3f45, 0.55)
  for (let row = 0; row < KEY_ROWS; row++) {
    for (let column = 0; column < KEYS_A_ROW; column++) {
      // The two corner keys nearest the user are wider. Half of 1.15 and half of 0.82 make 0.985
      // of a step, so they still clear their neighbours.
      const isWide = row === 0 && (column === 0 || column === KEYS_A_ROW - 1)
      const x = (column - (KEYS_A_ROW - 1) / 2) * KEY_WIDTH
      // Centred on the key bed at 0.024: row 0 lies two steps before it, row 4 two steps behind.
      const z = 0.024 + (row - (KEY_ROWS - 1) / 2) * KEY_DEPTH
      const size: Triple = [KEY_WIDTH * (isWide ? 1.15 : 0.82), 0.002, KEY_DEPTH * 0.82]
      castNoShadow(addBox(laptop, size, material, [x, 0.0128, z]))
    }
  }
}

/** Built as if closed: what shows on the open lid is its underside. */
function addLid(laptop: Object3D): void {
  // The origin is the hinge and the lid reaches from it towards -z, so the turn of 2.02, about 116
  // degrees, raises it and leans it back.
  const lid = pieceGroup(laptop, [0, 0.012, DEPTH / 2])
  lid.rotation.x = LID_OPEN
  const middle = -LID_DEPTH / 2
  addBox(lid, [WIDTH, 0.006, LID_DEPTH], sceneMaterial(0xc5c9ce, 0.32, { metalness: 0.55 }), [
    0,
    0.003,
    middle,
  ])
  const glow = (color: number, emissive: number, emissiveIntensity: number) =>
    sceneMaterial(color, 0.22, { emissive, emissiveIntensity })
  castNoShadow(addBox(lid, [0.31, 0.002, 0.19], sceneMaterial(0x1f2226, 0.5), [0, -0.0005, middle]))
  // Bezel, screen and text end at -0.0015, -0.0023 and -0.0031, each a little further out, so that
  // no two faces flicker in one plane.
  castNoShadow(addBox(lid, [0.292, 0.001, 0.17], glow(0xd7e6f8, 0x8fb4dc, 0.45), [0, -0.0018, middle]))
  castNoShadow(addBox(lid, [0.292, 0.001, 0.01], glow(0x5d7fa8, 0x3e5f88, 0.4), [0, -0.0026, -0.021]))
  LINES_OF_TEXT.forEach((length, line) => {
    const place: Triple = [0.125 - length / 2, -0.0026, -0.17 + 0.016 * line]
    castNoShadow(addBox(lid, [length, 0.001, 0.005], glow(0x7f9cc0, 0x6f90b8, 0.5), place))
  })
}

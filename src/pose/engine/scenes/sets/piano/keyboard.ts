/*
 * Lays out 28 white keys from -x to +x, centred on x = 0, with black keys over the joints between
 * them, on a lacquered bed between two end blocks. The exported width also shapes the piano's
 * case, so another key count or pitch resizes that too, while the bed and end blocks keep their
 * fixed numbers.
 */
import type { Object3D } from 'three'
import { sceneMaterial } from '../../scene-materials'
import { addBox, castNoShadow } from '../../scene-mesh'
import type { PianoMaterials } from './piano-materials'

const WHITE_KEYS = 28
const PITCH = 0.046
export const KEYBOARD_WIDTH = WHITE_KEYS * PITCH

/** Between E and F and between B and C there is no black key; the lowest key is a C. */
const hasBlackKeyAfter = (key: number): boolean => key % 7 !== 2 && key % 7 !== 6

/** Its keys lie at 0.705, the player sits towards -z. */
export function addKeyboard(root: Object3D, { lacquer }: PianoMaterials): void {
  addBox(root, [1.368, 0.032, 0.2], lacquer, [0, 0.679, 0.43])
  addBox(root, [1.378, 0.022, 0.028], lacquer, [0, 0.693, 0.35])
  castNoShadow(addBox(root, [KEYBOARD_WIDTH, 0.003, 0.01], sceneMaterial(0x2a1014, 0.95), [0, 0.712, 0.358]))
  for (const side of [-1, 1]) addBox(root, [0.055, 0.07, 0.22], lacquer, [0.682 * side, 0.715, 0.42])

  const white = sceneMaterial(0xf4efe6, 0.48)
  const black = sceneMaterial(0x161616, 0.32, { metalness: 0.12 })
  const left = -KEYBOARD_WIDTH / 2
  for (let key = 0; key < WHITE_KEYS; key++) {
    // Half a pitch centres the key in its slot: the first lands at -0.644 + 0.023 = -0.621. A key
    // is 0.0426 wide, which leaves a gap of 0.0034.
    const x = left + (key + 0.5) * PITCH
    castNoShadow(addBox(root, [0.0426, 0.016, 0.148], white, [x, 0.705, 0.43])).name = 'white-key'
    castNoShadow(addBox(root, [0.0426, 0.005, 0.016], white, [x, 0.714, 0.366]))
    // With 28 keys the last is a B, which has no black key anyway; the first test matters for a
    // count such as 29, where one would hang past the edge.
    if (key === WHITE_KEYS - 1 || !hasBlackKeyAfter(key)) continue
    castNoShadow(addBox(root, [0.022, 0.028, 0.09], black, [x + PITCH / 2, 0.717, 0.404])).name = 'black-key'
    castNoShadow(addBox(root, [0.018, 0.004, 0.08], black, [x + PITCH / 2, 0.732, 0.404]))
  }
}

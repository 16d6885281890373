/*
 * Builds the body of the grand piano: a hollow rim with floor and plate, the raised lid with its
 * stick, and the music desk. The curved parts start from one outline, varied by margin and length,
 * which is extruded to a thickness and laid flat. Case and lid both take the keyboard's width from
 * there, so they change together.
 */
import {
  ExtrudeGeometry,
  type ExtrudeGeometryOptions,
  type Object3D,
  type Shape,
  SphereGeometry,
  Vector3,
} from 'three'
import { rodBetween } from '../../../geometry/rod'
import { layFlat, pianoCaseOutline } from '../../pieces/piano-case-outline'
import { pieceGroup } from '../../pieces/piece-group'
import { sceneMaterial } from '../../scene-materials'
import { addBox, addSceneMesh, castNoShadow } from '../../scene-mesh'
import { KEYBOARD_WIDTH } from './keyboard'
import type { PianoMaterials } from './piano-materials'

const LID_OPEN = 0.98
const HINGE = new Vector3(-0.704, 0.848, 0.58)

/**
 * ExtrudeGeometry bevels by default, so false has to be turned into an explicit bevelEnabled.
 */
function slab(outline: Shape, depth: number, bevel: ExtrudeGeometryOptions | false): ExtrudeGeometry {
  return layFlat(
    new ExtrudeGeometry(outline, { depth, curveSegments: 36, ...(bevel || { bevelEnabled: false }) }),
  )
}

const outline = (margin: number, length: number): Shape => pianoCaseOutline(KEYBOARD_WIDTH, margin, length)

export function addCase(root: Object3D, { lacquer, softLacquer, brass }: PianoMaterials): void {
  const rim = outline(0.07, 1.18)
  // The smaller outline is cut out as a hole, which leaves a wall instead of a solid block.
  rim.holes.push(outline(0.015, 1.09))
  const edge = { bevelThickness: 0.012, bevelSize: 0.01, bevelSegments: 2 }
  addSceneMesh(root, slab(rim, 0.2, edge), lacquer, [0, 0.84, 0.58])
  const smallEdge = { bevelThickness: 0.006, bevelSize: 0.006, bevelSegments: 1 }
  addSceneMesh(root, slab(outline(0.06, 1.16), 0.03, smallEdge), softLacquer, [0, 0.67, 0.58])
  const plate = sceneMaterial(0xc4a056, 0.55, { metalness: 0.12 })
  addSceneMesh(root, slab(outline(-0.01, 1.04), 0.014, false), plate, [0, 0.828, 0.62])
  for (let string = 0; string < 5; string++) {
    const place = [-0.08, 0.82, 0.86 + 0.14 * string] as const
    castNoShadow(addBox(root, [0.42 + 0.08 * string, 0.004, 0.008], brass, place))
  }
}

/** Hinged along the -x side, and held open by a stick. */
export function addLid(root: Object3D, { lacquer, wood, brass }: PianoMaterials): void {
  const hinge = pieceGroup(root, [HINGE.x, HINGE.y, HINGE.z])
  hinge.rotation.z = LID_OPEN
  const edge = { bevelThickness: 0.005, bevelSize: 0.006, bevelSegments: 2 }
  // Shifts the lid back by the hinge's x, so that it turns about its edge and not its middle;
  // closed, it would be centred on x = 0 like the case.
  addSceneMesh(hinge, slab(outline(0.062, 1.16), 0.018, edge), lacquer, [-HINGE.x, 0, 0])
  addSceneMesh(hinge, slab(outline(0.04, 1.13), 0.004, false), wood, [-HINGE.x, -0.012, 0])

  const foot = new Vector3(0.614, 0.84, 1.16)
  // The stick belongs to the root, not to the hinge group, so the lid's turn is repeated here by
  // hand with the same angle. The point lands at about (0.022, 1.948, 1.16), with the same z as
  // the foot. The calls change only the new vector and leave the shared HINGE as it is.
  const top = new Vector3(1.318, 0.01, 0.58).applyAxisAngle(new Vector3(0, 0, 1), LID_OPEN).add(HINGE)
  top.y -= 0.01
  root.add(rodBetween(foot, top, 0.008, wood, { sides: 10 }))
  addSceneMesh(root, new SphereGeometry(0.012, 14, 10), brass, [foot.x, foot.y, foot.z])
}

/** The board behind the keys, and the desk for the notes. */
export function addMusicDesk(root: Object3D, { lacquer, softLacquer, brass }: PianoMaterials): void {
  addBox(root, [1.388, 0.085, 0.016], lacquer, [0, 0.755, 0.515], [-0.12, 0, 0])
  addBox(root, [1.388, 0.01, 0.04], lacquer, [0, 0.717, 0.498])
  addBox(root, [0.62, 0.18, 0.007], softLacquer, [0, 0.915, 0.54], [-0.22, 0, 0])
  addBox(root, [0.62, 0.008, 0.007], brass, [0, 1.003, 0.522], [-0.22, 0, 0])
  addBox(root, [0.64, 0.01, 0.055], lacquer, [0, 0.82, 0.53])
  for (const side of [-1, 1]) addBox(root, [0.012, 0.08, 0.01], lacquer, [0.22 * side, 0.79, 0.54])
}

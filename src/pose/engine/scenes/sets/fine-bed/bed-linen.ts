/*
 * Builds the soft things on the bed as meshes under the given root: pillows at the head end, then
 * the layered covers further down. The covers are laid by fixed coordinates, so the duvet's top at
 * 0.541 sets the height above which the runner and throw have to lie. Rippled planes give the
 * cloth its folds, and tubes round off the edges.
 */
import { type Object3D, Vector3 } from 'three'
import type { Triple } from '../../../geometry/triple'
import { tubeThrough } from '../../../geometry/tube'
import { addCushion } from '../../pieces/cushion'
import { displacedPlane } from '../../pieces/displaced-plane'
import { fabricMaterial } from '../../scene-materials'
import { addRoundedBox, addSceneMesh, castNoShadow } from '../../scene-mesh'

const { sin, cos, abs, max, min, PI } = Math

export function addPillows(root: Object3D): void {
  const white = fabricMaterial(0xf7f0e8)
  addCushion(root, [0.52, 0.12, 0.32], [-0.32, 0.496, -0.9], { yaw: 0.12, roll: -0.03 }, white)
  addCushion(root, [0.54, 0.13, 0.34], [0.18, 0.498, -0.92], { yaw: -0.07, roll: 0.025 }, white)
  const rose = fabricMaterial(0xe8cfc8)
  addCushion(root, [0.44, 0.11, 0.26], [0.52, 0.5, -0.88], { yaw: 0.09, pitch: -0.03 }, rose)
}

/** Duvet, runner and throw, over the lower half of the bed. */
export function addBedLinen(root: Object3D): void {
  addDuvet(root)
  addRunner(root)
  addThrow(root)
}

/** A soft edge along `steps` + 1 points, told by how far along each lies. */
function addEdge(
  root: Object3D,
  steps: number,
  radius: number,
  material: ReturnType<typeof fabricMaterial>,
  at: (t: number) => Triple,
): void {
  const points = Array.from({ length: steps + 1 }, (_, step) => new Vector3(...at(step / steps)))
  // Four segments a point keep the curve smooth, and 32 is the floor for short edges: the duvet's
  // 17 points give 68, the throw's 15 give 60.
  root.add(tubeThrough(points, radius, material, { segments: max(32, 4 * points.length), sides: 8 }))
}

function addDuvet(root: Object3D): void {
  const duvet = fabricMaterial(0xd5c4ab)
  addRoundedBox(root, [1.78, 0.085, 0.62], [4, 0.06], duvet, [0.02, 0.4985, 0.89])
  // The sheet lies right on the box, whose top is 0.4985 + 0.0425 = 0.541. The last term sinks the
  // middle by 0.008 and fades towards the sides, where x = 0.86 leaves under 0.0004; past 0.88,
  // min would hold it at zero.
  const rumpled = displacedPlane(
    1.72,
    0.58,
    28,
    22,
    (x, z) =>
      0.008 +
      0.014 * sin(5.5 * x + 3.5 * z) * sin(8 * z + 1.2 * x) +
      0.008 * sin(13 * x + 0.7) * sin(11 * z) -
      0.008 * (1 - min(1, (abs(x) / 0.88) ** 2)),
  )
  castNoShadow(addSceneMesh(root, rumpled, duvet, [0.02, 0.541, 0.89]))
  addEdge(root, 16, 0.058, duvet, (t) => [
    -0.88 + 1.78 * t,
    0.53 + 0.014 * sin(3.1 * PI * t) + 0.006 * sin(7.4 * PI * t),
    0.63 + 0.026 * sin(2.4 * PI * t) + 0.01 * sin(9.2 * t),
  ])
}

function addRunner(root: Object3D): void {
  const runner = fabricMaterial(0xc6b496, 0.91)
  const turn: Triple = [0.05, 0.04, 0.02]
  addRoundedBox(root, [1.55, 0.032, 0.22], [3, 0.028], runner, [0.03, 0.575, 0.78], turn)
  // Shares the box's turn so that both tilt alike, and is placed 0.002 above its top at 0.591.
  const rumpled = displacedPlane(1.48, 0.2, 18, 8, (x, z) => 0.004 + 0.008 * sin(8 * x + 6 * z) * sin(10 * z))
  castNoShadow(addSceneMesh(root, rumpled, runner, [0.03, 0.593, 0.78], turn))
}

function addThrow(root: Object3D): void {
  const turn = 0.07
  // The max term lifts only the long edges: it is zero up to |z| = 0.1045 and reaches 0.012 * 0.45
  // = 0.0054 at 0.19.
  const rumpled = displacedPlane(
    1.58,
    0.38,
    22,
    10,
    (x, z) =>
      0.004 +
      0.012 * max(0, abs(z) / 0.19 - 0.55) +
      0.01 * sin(7 * x + 5 * z) * sin(9 * z + 0.5) -
      0.006 * (1 - (abs(x) / 0.79) ** 2),
  )
  addSceneMesh(root, rumpled, fabricMaterial(0xa8b5a2), [0.05, 0.583, 1.05], [0, turn, 0])
  addEdge(root, 14, 0.014, fabricMaterial(0x9aaa94), (t) => {
    const along = -0.76 + 1.54 * t
    const across = 0.17 + 0.018 * sin(2.2 * PI * t)
    return [
      0.05 + along * cos(turn) - across * sin(turn),
      0.593,
      1.05 + along * sin(turn) + across * cos(turn),
    ]
  })
}

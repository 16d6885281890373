/*
 * Builds a head from spheres and two bent discs inside a face group, which hangs in a node that
 * can be turned. The features are placed in units of the head's radius, and the nose and blush get
 * their depth from the same ellipsoid that shapes the skull, so they follow a change of the
 * preset. The finished node carries its collision tag and a copy of its resting rotation.
 */
import {
  type BufferGeometry,
  Float32BufferAttribute,
  Group,
  type Material,
  Mesh,
  Quaternion,
  RingGeometry,
  SphereGeometry,
} from 'three'
import { castsShadow } from './casts-shadow'
import type { HeadNode } from './figure'
import type { FigureMaterials } from './figure-materials'
import type { PersonId } from './person'
import type { PersonPreset } from './person-presets'
import { FIGURE_PROPORTIONS } from './proportions'

const R = FIGURE_PROPORTIONS.headRadius
const CENTER_Y = FIGURE_PROPORTIONS.headLocalY
/** Keeps what is painted on the face above its skin. */
const ABOVE_SKIN = 0.004 * R

const HEAD_TILT: Readonly<Record<PersonId, number>> = { A: -0.085, B: 0.008 }
const FACE_FORWARD: Readonly<Record<PersonId, number>> = { A: 0.001, B: 0.008 }

function ball(
  face: Group,
  material: Material,
  radius: number,
  sides: readonly [number, number],
  at: readonly [number, number, number],
  scale: readonly [number, number, number] = [1, 1, 1],
): Mesh {
  // Each ball owns its geometry, unlike the materials, which are shared.
  const mesh = new Mesh(new SphereGeometry(radius, ...sides), material)
  mesh.position.set(...at)
  mesh.scale.set(...scale)
  face.add(mesh)
  return mesh
}

/** The face's surface above a point of its front. */
function skinZ(x: number, y: number, { headScaleY, headScaleZ }: PersonPreset): number {
  // Solves the skull's ellipsoid for z at the given x and y. Beyond the outline the root's content
  // would be negative; the clamp yields just the small lift there instead of NaN.
  return (
    headScaleZ * Math.sqrt(Math.max(0, R ** 2 - x ** 2 - ((y - CENTER_Y) / headScaleY) ** 2)) + ABOVE_SKIN
  )
}

/** How much wider the blush is than its disc, since it fades towards its rim. */
const BLUSH_GLOW = 1.7
/**
 * The rings between centre and rim give the fade and the bend vertices to work on.
 */
const BLUSH_RINGS = 4

/** A soft spot, bent to the cheek. */
function buildBlush(x: number, preset: PersonPreset): BufferGeometry {
  const y = CENTER_Y - 0.17 * R
  const radius = 0.105 * R * preset.blushScale * BLUSH_GLOW
  const disc = new RingGeometry(0, radius, 24, BLUSH_RINGS)
  const points = disc.getAttribute('position')
  // Four components for each vertex: white, with the fourth as alpha. The blush material reads it
  // through `vertexColors` and `transparent`.
  const colors = new Float32BufferAttribute(new Float32Array(4 * points.count).fill(1), 4)
  for (let i = 0; i < points.count; i++) {
    const [px, py] = [points.getX(i), points.getY(i)]
    // A cosine fade: alpha is 1 at the centre, 0.5 at half the radius and 0 at the rim. It uses
    // the disc's own coordinates, so it must come before the point is moved to the face.
    colors.setW(i, (1 + Math.cos((Math.PI * Math.hypot(px, py)) / radius)) / 2)
    // Flattens the spot to 0.58 of its height before the depth is looked up, so the depth fits the
    // final place.
    const [faceX, faceY] = [x + px, y + 0.58 * py]
    points.setXYZ(i, faceX, faceY, skinZ(faceX, faceY, preset))
  }
  disc.setAttribute('color', colors)
  return disc
}

function buildFace(id: PersonId, preset: PersonPreset, materials: FigureMaterials): Group {
  const face = new Group()
  face.position.z = FACE_FORWARD[id]
  castsShadow(
    ball(face, materials.skin, R, [40, 28], [0, CENTER_Y, 0], [1, preset.headScaleY, preset.headScaleZ]),
  )
  for (const side of [-1, 1]) {
    const x = side * 0.36 * R * preset.eyeSpacing
    const y = CENTER_Y - 0.005 * R
    ball(face, materials.eye, 0.11 * R * preset.eyeScale, [12, 9], [x, y, 0.9 * R], [1, 1, 0.58])
    // The offset to -x is the same for both eyes, not mirrored, so both highlights sit on the same
    // side.
    ball(face, materials.glint, 0.022 * R, [8, 6], [x - 0.012 * R, y + 0.024 * R, 0.958 * R])
    face.add(new Mesh(buildBlush(side * 0.46 * R, preset), materials[preset.blushKey]))
  }
  const noseY = CENTER_Y - 0.12 * R
  const nose = 0.028 * R * preset.noseScale
  ball(face, materials.skin, nose, [12, 10], [0, noseY, skinZ(0, noseY, preset)], [1, 0.82, 0.58])
  return face
}

/** The head turns about its neck; it rests a little tilted. */
export function buildHead(id: PersonId, preset: PersonPreset, materials: FigureMaterials): HeadNode {
  const head = new Group()
  head.rotation.z = HEAD_TILT[id]
  head.add(buildFace(id, preset, materials))
  // Setting `rotation.z` has already updated the quaternion. The copy keeps the rest pose when the
  // head is turned later.
  const data: HeadNode['userData'] = {
    collisionPart: 'head',
    baseQuaternion: new Quaternion().copy(head.quaternion),
  }
  return Object.assign(head, { userData: data })
}

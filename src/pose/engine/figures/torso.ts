/*
 * Shapes a torso from a rounded box whose size comes from the preset. The lower corners are
 * tightened first, then the width is tapered towards the bottom, and last the loose triangles are
 * welded to get smooth normals. The order matters, because the tightening relies on the corner
 * centres of the untapered box.
 */
import { type BufferGeometry, type Material, MathUtils, Mesh } from 'three'
import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js'
import { mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js'
import { castsShadow } from './casts-shadow'
import type { PersonPreset } from './person-presets'
import { FIGURE_PROPORTIONS } from './proportions'

export interface TorsoDimensions {
  readonly width: number
  readonly height: number
  readonly depth: number
}

/**
 * For B this gives a width of about 0.188 and a depth of 0.1; for A about 0.184 and 0.099.
 */
export const torsoDimensions = ({ shoulderScale, torsoDepth }: PersonPreset): TorsoDimensions => ({
  width: 2 * FIGURE_PROPORTIONS.shoulderX * shoulderScale,
  height: 0.366,
  depth: 0.1 * (0.35 + (0.65 * torsoDepth) / 0.87),
})

/** Corner radii as parts of the smallest side. Just under a half, so that a strip stays flat. */
const CORNER = 0.499
const HEM = 0.3
const HEM_WIDTH = 0.9

/** The lower edge is firmer than the shoulders, while the body stays as round as it is above. */
function tightenHem(geometry: BufferGeometry, { width, height, depth }: TorsoDimensions): void {
  const smallest = Math.min(width, height, depth)
  const big = CORNER * smallest
  const small = HEM * smallest
  // Centre of the upper rounding in one octant; absolute values and signs below cover the other
  // seven by symmetry.
  const center = { x: width / 2 - big, y: height / 2 - big, z: depth / 2 - big }
  const points = geometry.getAttribute('position')
  for (let i = 0; i < points.count; i++) {
    const [px, py, pz] = [points.getX(i), points.getY(i), points.getZ(i)]
    const down = -py - center.y
    // Vertices above the lower corner centres keep their place.
    if (down <= 0) continue
    const x = Math.abs(px) - center.x
    const z = Math.abs(pz) - center.z
    const out = Math.hypot(x, z)
    // Straight below a corner centre there is no outward direction to divide by. Such a vertex
    // already lies at the bottom, where the formula would put it too.
    if (out < 1e-8) continue
    // Shrinks the rounding to `small` but leaves the sides where they are. With a smallest side of
    // 0.1, `big` is 0.0499 and `small` 0.03: an `out` of 0.0499 stays, while 0.025 grows to about
    // 0.035.
    const wider = (big - small + (out * small) / big) / out
    points.setXYZ(
      i,
      Math.sign(px) * (center.x + x * wider),
      small - height / 2 - (down * small) / big,
      Math.sign(pz) * (center.z + z * wider),
    )
  }
}

function narrowTowardsHem(geometry: BufferGeometry, height: number): void {
  const points = geometry.getAttribute('position')
  for (let i = 0; i < points.count; i++) {
    // The box is centred on 0, so this runs from 0 at the bottom to 1 at the top; halfway up the
    // width factor is 0.95.
    const up = MathUtils.clamp(points.getY(i) / height + 0.5, 0, 1)
    points.setX(i, points.getX(i) * MathUtils.lerp(HEM_WIDTH, 1, up))
  }
}

function buildTaperedRoundedBox(size: TorsoDimensions): BufferGeometry {
  const { width, height, depth } = size
  const box = new RoundedBoxGeometry(width, height, depth, 10, CORNER * Math.min(width, height, depth))
  // Merging compares all attributes, so differing normals or texture coordinates would keep
  // vertices at the same place apart.
  box.deleteAttribute('normal')
  box.deleteAttribute('uv')
  tightenHem(box, size)
  narrowTowardsHem(box, height)
  // The box comes in loose triangles: only shared vertices give smooth normals.
  const geometry = mergeVertices(box, 1e-7)
  geometry.computeVertexNormals()
  return geometry
}

export function buildTorso(preset: PersonPreset, material: Material): Mesh {
  const torso = castsShadow(new Mesh(buildTaperedRoundedBox(torsoDimensions(preset)), material))
  torso.userData.collisionPart = 'torso'
  return torso
}

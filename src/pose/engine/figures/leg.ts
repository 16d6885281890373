/*
 * Builds a leg in two forms under one root: a straight lathed mesh for standing, and a chain of
 * knee, ankle and foot with a tube drawn over it for bending. The chain starts hidden and its tube
 * empty. Once the joints have been turned, `rebuildLegTube` reads their rotations, lays a curve
 * through hip, knee and ankle and replaces the tube's geometry. It doesn't switch between the two
 * forms; that is done through the visibility of their groups.
 */
import {
  BufferGeometry,
  CapsuleGeometry,
  CatmullRomCurve3,
  Group,
  LatheGeometry,
  type Material,
  Mesh,
  Object3D,
  Vector2,
  Vector3,
} from 'three'
import { buildTubeAlongCurve } from '../geometry/tube-along-curve'
import { castsShadow } from './casts-shadow'
import type { LegJoints } from './figure'
import { LEG_TUBE_PROFILE, STANDING_LEG_LENGTH, STANDING_LEG_PROFILE } from './leg-profiles'
import type { PersonPreset } from './person-presets'
import { FIGURE_PROPORTIONS, SHIN_LENGTH, THIGH_LENGTH } from './proportions'

/**
 * Reuses one vector for every vertex, so `move` must change it in place and not keep it.
 */
function moveVertices(geometry: BufferGeometry, move: (point: Vector3) => void): void {
  const points = geometry.getAttribute('position')
  const point = new Vector3()
  for (let i = 0; i < points.count; i++) {
    move(point.fromBufferAttribute(points, i))
    points.setXYZ(i, point.x, point.y, point.z)
  }
}

function buildStandingLegMesh(material: Material, { legRadius }: PersonPreset): Mesh {
  const geometry = new LatheGeometry(
    STANDING_LEG_PROFILE.map(([radius, height]) => new Vector2(radius, height)),
    28,
  )
  geometry.scale(1, 1, 0.9)
  moveVertices(geometry, (point) => {
    // Bows the leg forward by up to 0.011 at mid-height and by nothing at ankle and hip. The clamp
    // leaves the dome above the hip unmoved.
    point.z += 0.011 * Math.sin(Math.PI * Math.min(1, Math.max(0, point.y / STANDING_LEG_LENGTH)))
  })
  const leg = castsShadow(new Mesh(geometry, material))
  // With a leg length of 0.476 the profile's hip end lands at -0.012, and its dome, 0.046 higher,
  // closes at 0.034 inside the body.
  leg.position.y = -0.488
  leg.scale.set(legRadius, 1, legRadius)
  return leg
}

function buildFoot(material: Material, side: 1 | -1, { footScale }: PersonPreset): Mesh {
  // The capsule is laid along z and flattened to a half-height of about 0.018. A standing foot at
  // -0.502 thus has its sole near -0.52, which matches `hipY`.
  const geometry = new CapsuleGeometry(0.032, 0.036, 8, 20).rotateX(Math.PI / 2).scale(1.04, 0.56, 1)
  moveVertices(geometry, (point) => {
    // Narrows the foot by up to 5% around z = 0.045, near the front end.
    point.x *= 1 - 0.05 * Math.exp(-(((point.z - 0.045) / 0.02) ** 2))
  })
  const foot = castsShadow(new Mesh(geometry, material))
  // Height is left out, so a larger foot doesn't sink below the sole's level.
  foot.scale.set(footScale, 1, footScale)
  // Turns the toes slightly outwards on both sides, as +x is the left leg's outer side.
  foot.rotation.y = side * 0.045
  return foot
}

function nodeAt<T extends Object3D>(parent: Object3D, node: T, x: number, y: number, z: number): T {
  node.position.set(x, y, z)
  parent.add(node)
  return node
}

/** `side` is +1 for the left leg. */
export function buildLeg(color: Material, skin: Material, side: 1 | -1, preset: PersonPreset): LegJoints {
  const root = new Group()
  root.position.set(side * FIGURE_PROPORTIONS.hipX * preset.hipWidth, 0, 0.006)

  const articulated = nodeAt(root, new Group(), 0, 0, 0)
  articulated.visible = false
  const tubeMesh = nodeAt(articulated, castsShadow(new Mesh(new BufferGeometry(), color)), 0, 0, 0)
  // Stays hidden until `rebuildLegTube` gives it a real geometry.
  tubeMesh.visible = false
  tubeMesh.frustumCulled = false
  // Ankle hangs from knee and foot from ankle, so turning a joint carries everything below it.
  const knee = nodeAt(articulated, new Group(), 0, -THIGH_LENGTH, 0)
  const ankle = nodeAt(knee, new Group(), 0, -SHIN_LENGTH, 0)
  const foot = nodeAt(ankle, buildFoot(skin, side, preset), 0, -0.0275, 0.022)

  const standing = nodeAt(root, new Group(), 0, 0, 0)
  standing.add(buildStandingLegMesh(color, preset))
  const standingFoot = nodeAt(standing, buildFoot(skin, side, preset), 0, -0.502, 0.022)
  const standingAnchor = nodeAt(root, new Object3D(), 0, -0.27, 0.04)

  return {
    side,
    root,
    articulated,
    tubeMesh,
    knee,
    ankle,
    foot,
    standing,
    standingFoot,
    standingAnchor,
    upperLength: THIGH_LENGTH,
    lowerLength: SHIN_LENGTH,
  }
}

/** The knee is a curve of this length to both sides. */
const KNEE_ROUNDING = Math.min(0.06, 0.3 * THIGH_LENGTH, 0.3 * SHIN_LENGTH)

/**
 * Interpolates the radius between neighbouring profile points: 0.6 lies a third of the way from
 * 0.55 to 0.7, which gives about 0.0317. At fraction 0 the search finds index 0, and the lower
 * bound of 1 keeps a point before it.
 */
function tubeRadius(fraction: number): number {
  const next = Math.max(
    1,
    LEG_TUBE_PROFILE.findIndex(([t]) => t >= fraction),
  )
  const [t0, r0] = LEG_TUBE_PROFILE[next - 1]
  const [t1, r1] = LEG_TUBE_PROFILE[next]
  return r0 + ((r1 - r0) * (fraction - t0)) / (t1 - t0)
}

/** The tube begins this far inside the body and widens like a dome, so that no edge shows beside the hip. */
const HIP_DOME = 0.04

/** Draws the leg along its joints as they stand now, unless it is drawn that way already. */
export function rebuildLegTube({ root, knee, tubeMesh, upperLength, lowerLength }: LegJoints): void {
  // Only the root's and knee's rotations shape the tube, so a turn of the ankle alone doesn't
  // redraw it.
  const drawnFor = [...root.quaternion, ...knee.quaternion].join()
  if (tubeMesh.userData.drawnFor === drawnFor) return
  tubeMesh.userData.drawnFor = drawnFor
  const kneePoint = new Vector3(0, -upperLength, 0)
  const shin = new Vector3(0, -1, 0).applyQuaternion(knee.quaternion)
  const ankle = kneePoint.clone().addScaledVector(shin, lowerLength)
  // A short hook towards the foot, which keeps the body's direction.
  const hook = new Vector3(0, -0.022, 0.018).applyQuaternion(root.quaternion.clone().invert()).add(ankle)
  const curve = new CatmullRomCurve3(
    [
      new Vector3(0, HIP_DOME, 0),
      new Vector3(),
      new Vector3(0, KNEE_ROUNDING - upperLength, 0),
      kneePoint,
      kneePoint.clone().addScaledVector(shin, KNEE_ROUNDING),
      ankle,
      hook,
    ],
    false,
    'centripetal',
  )
  // Each redraw makes a new geometry, so the old one has to be freed here.
  tubeMesh.geometry.dispose()
  const length = curve.getLength()
  // Splits the curve at the hip. Above it the radius follows a quarter ellipse: 0 at the start,
  // about 0.038 halfway and 0.044 at the hip. Below it the remaining length is mapped to 0 to 1
  // for the profile.
  const radiusAt = (fraction: number) => {
    const below = fraction * length - HIP_DOME
    return below < 0
      ? tubeRadius(0) * Math.sqrt(1 - (below / HIP_DOME) ** 2)
      : tubeRadius(below / (length - HIP_DOME))
  }
  tubeMesh.geometry = buildTubeAlongCurve(curve, radiusAt, 44, 20)
  tubeMesh.visible = true
}

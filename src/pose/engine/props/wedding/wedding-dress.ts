/*
 * Assembles the wedding dress from two halves that are placed differently. The upper half is
 * modelled once in the torso frame and moves with the wearer's torso, while the skirt is built for
 * the waist's present position and stands upright on the floor. Within the upper half the bodice
 * comes first, because the trim and pearls follow the edge it records.
 */
import { BackSide, DoubleSide, Group, Mesh, type Object3D, SphereGeometry, Vector3 } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import { surfaceThrough } from '../../geometry/surface'
import { tubeThrough } from '../../geometry/tube'
import type { AccessoryContext } from '../accessories/accessory'
import { cachedPhysicalMaterial, cachedStandardMaterial } from '../accessories/cached-materials'
import { superellipsePoint } from '../accessories/superellipse-point'
import { torsoFrame, torsoPoint } from '../accessories/torso-frame'
import { modelOnce } from '../model-once'
import { addBall, addPart, receivesShadow } from '../parts'
import { buildBodiceGeometry, NECKLINE_TURN, wrapAngle } from './bodice'
import { buildSkirtGeometry, type SkirtCut } from './skirt'
import { roundedBox } from '../rounded-box'

const satin = () =>
  cachedPhysicalMaterial('#F5F0E8', {
    roughness: 0.36,
    metalness: 0.08,
    sheenColor: '#FFF6EE',
    sheenRoughness: 0.4,
    side: DoubleSide,
  })
const blush = () =>
  cachedPhysicalMaterial('#E0B6AA', {
    roughness: 0.42,
    metalness: 0.06,
    sheenColor: '#F8DDD4',
    sheenRoughness: 0.48,
    side: DoubleSide,
  })
/**
 * Without depth writing the sheer cloth doesn't hide what is drawn after it.
 */
const tulle = () =>
  cachedStandardMaterial('#FAF6F0', {
    transparent: true,
    opacity: 0.26,
    side: DoubleSide,
    depthWrite: false,
    roughness: 0.92,
    metalness: 0.02,
  })
const trim = () =>
  cachedPhysicalMaterial('#E3B5A8', {
    roughness: 0.36,
    metalness: 0.1,
    sheenColor: '#F8D8CE',
    sheenRoughness: 0.38,
  })
const pearl = () =>
  cachedPhysicalMaterial('#F8F2EA', {
    roughness: 0.2,
    metalness: 0.22,
    sheenColor: '#FFFFFF',
    sheenRoughness: 0.25,
  })

export function buildWeddingDress({
  personA,
  personB,
  options,
}: Pick<AccessoryContext, 'personA' | 'personB' | 'options'>): Group {
  // Whatever isn't 'B', a missing option included, puts the dress on A.
  const wearer = options.wearer === 'B' ? personB : personA
  const dress = new Group()
  const frame = torsoFrame(wearer).add(modelOnce('wedding dress', modelUpperDress))
  dress.add(frame, buildSkirt(torsoPoint(wearer, 0, -0.022, 0)))
  return dress
}

/** In the torso frame. */
function modelUpperDress(): Group {
  const upper = new Group()
  const bodice = castsShadow(addPart(upper, buildBodiceGeometry(), satin()))
  addDecollete(upper)
  // The bodice leaves its top row of points here, so neckline and cloth share the same edge.
  addNeckline(upper, bodice.geometry.userData.topEdge)
  addWaistband(upper)
  addBow(upper)
  return upper
}

/** Where the torso's shoulders begin to round, and their radius. */
const SHOULDER_Y = 0.216
/**
 * Must exceed the sheet's rise above `SHOULDER_Y`, 0.255 - 0.216 = 0.039, or the square root below
 * gives NaN.
 */
const SHOULDER_RADIUS = 0.05

/** Skin above the neckline, where the figure itself wears its own colour. */
function addDecollete(frame: Object3D): void {
  const shape = surfaceThrough({ rows: 6, columns: 25 }, (row, column) => {
    const up = row / 5
    // Spans -1.82 to 0.58, so its middle is -0.62, right where `NECKLINE_TURN` puts the dip.
    const angle = -1.82 + (2.4 * column) / 24
    const y = 0.1 + 0.155 * up
    const radius = 0.096 + 0.004 * up
    // Follows a quarter circle inward: nothing up to 0.216, and about 0.019 at the top edge,
    // 0.255.
    const rounded = SHOULDER_RADIUS - Math.sqrt(SHOULDER_RADIUS ** 2 - Math.max(0, y - SHOULDER_Y) ** 2)
    const { x, z } = superellipsePoint(angle, radius - rounded, 0.66 * radius - rounded)
    return new Vector3(x, y, z + 0.01 * Math.max(0, Math.cos(angle)))
  })
  const skin = cachedStandardMaterial('#E6BBA7', { roughness: 0.62, metalness: 0.02, side: BackSide })
  receivesShadow(addPart(frame, shape, skin))
}

function addNeckline(frame: Object3D, edge: readonly Vector3[]): void {
  // The last point lies on the first.
  const ring = edge.slice(0, -1)
  frame.add(tubeThrough(ring, 0.005, trim(), { closed: true }))
  const shape = new SphereGeometry(0.0056, 8, 6)
  ring.forEach((point, index) => {
    const angle = (2 * Math.PI * index) / ring.length
    // The same angle the bodice used for this column. At index 24 of 48 it is π, with cosines -1
    // and -0.81, so the middle of the back gets no pearl.
    const isBehind = Math.cos(angle) < -0.35 && Math.cos(wrapAngle(angle) + NECKLINE_TURN) < 0.1
    const out = new Vector3(point.x, 0, point.z)
    // A pearl on every other point at most; a point on the axis has no outward direction to push
    // it along.
    if (index % 2 === 1 || isBehind || out.lengthSq() === 0) return
    const bead = receivesShadow(addPart(frame, shape, pearl()))
    bead.position.copy(point).addScaledVector(out.normalize(), 0.006).y += 0.002
  })
}

function addWaistband(frame: Object3D): void {
  // Column 32 falls on column 0 and closes the band.
  const shape = surfaceThrough({ rows: 2, columns: 33, closed: true }, (row, column) => {
    const { x, z } = superellipsePoint((2 * Math.PI * column) / 32, 0.102, 0.066)
    return new Vector3(x, row === 0 ? -0.014 : 0.014, z)
  })
  castsShadow(addPart(frame, shape, blush(), { at: [0, -0.01, 0.002] }))
}

function addBow(frame: Object3D): void {
  const bow = new Group()
  bow.position.set(0, -0.01, -0.072)
  frame.add(bow)
  const ribbon = blush()
  // The sign mirrors loop and tail to either side of the knot.
  for (const side of [-1, 1]) {
    castsShadow(
      addBall(bow, 0.022, [10, 8], ribbon, { at: [side * 0.022, 0.002, 0], scale: [0.95, 0.42, 1.25] }),
    )
    castsShadow(
      addPart(bow, roundedBox(0.02, 0.11, 0.006, 2, 0.003), ribbon, {
        at: [side * 0.018, -0.058, -0.002],
        turn: [0.12, 0, side * 0.24],
      }),
    )
  }
  castsShadow(addBall(bow, 0.012, [8, 6], ribbon, { scale: [1.15, 0.7, 0.85] }))
}

const LOWEST_WAIST = 0.2
/**
 * With `flareLate` 0.48 the upper 48% of the fall gets just a tenth of the widening.
 */
const SKIRT = { hemY: 0.004, folds: 12, flareLate: 0.48, squircle: 6 } satisfies Partial<SkirtCut>

/** Stands on the floor below the waist and doesn't turn with the wearer. */
function buildSkirt(waist: Vector3): Group {
  const skirt = new Group()
  // Only x and z come from the waist. The group stays at height 0, so the heights in a cut are
  // heights above the floor.
  skirt.position.set(waist.x, 0, waist.z)
  // A waist at 0.9 gives 0.896, one at 0.15 gives 0.2. The floor of 0.2 keeps the waist well above
  // the hem when the wearer lies or sits low.
  const waistY = Math.max(LOWEST_WAIST, waist.y - 0.004)
  const under: SkirtCut = {
    ...SKIRT,
    waistY,
    waistRx: 0.115,
    waistRz: 0.172,
    hemRx: 0.16,
    hemRz: 0.215,
    foldAmp: 0.048,
    trainR: 0.07,
  }
  // Wider than the satin by 7 and 8 mm at the waist and 12 and 15 mm at the hem, to hang outside
  // it. The phase shifts its folds slightly against those below.
  const over: SkirtCut = {
    ...SKIRT,
    waistY: waistY + 0.008,
    hemY: 0.006,
    waistRx: 0.122,
    waistRz: 0.18,
    hemRx: 0.172,
    hemRz: 0.23,
    rows: 14,
    foldAmp: 0.055,
    foldPhase: 0.22,
    trainR: 0.09,
  }
  castsShadow(addPart(skirt, buildSkirtGeometry(under), satin()))
  const veil = new Mesh(buildSkirtGeometry(over), tulle())
  // Among transparent things a higher order is drawn later, so this comes before the bridal veil,
  // which has 3.
  veil.renderOrder = 2
  skirt.add(veil)
  return skirt
}

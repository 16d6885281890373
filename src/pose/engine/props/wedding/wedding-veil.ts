/*
 * Builds the bridal veil with its comb, lace, tiara and flowers. One drape, computed from where
 * the two figures stand, supplies the shape of the cloth and the crown and directions that the
 * ornaments are placed by, so they agree with each other. Positions go into the group as the drape
 * gives them, so the group itself is left unmoved.
 */
import { DoubleSide, Group, type Mesh, SphereGeometry, Vector3 } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import { rodBetween } from '../../geometry/rod'
import { surfaceThrough } from '../../geometry/surface'
import type { AccessoryContext } from '../accessories/accessory'
import { cachedStandardMaterial } from '../accessories/cached-materials'
import { addPart, thinTube } from '../parts'
import { drapeVeil, type VeilDrape } from './veil-drape'
import { buildVeilFlower } from './veil-flower'

const ROWS = 23
const COLUMNS = 49
const SHEER = { transparent: true, side: DoubleSide, depthWrite: false } as const

/** A wears it. */
export function buildWeddingVeil({ personA, personB }: Pick<AccessoryContext, 'personA' | 'personB'>): Group {
  const veil = new Group()
  const drape = drapeVeil(personA, personB)
  const shape = surfaceThrough({ rows: ROWS, columns: COLUMNS, closed: true }, (row, column) =>
    drape.pointAt(row / (ROWS - 1), angleOf(column)),
  )
  const tulle = cachedStandardMaterial('#FAF6F0', { ...SHEER, opacity: 0.38, roughness: 0.97 })
  // Drawn after transparent things of lower order, such as the tulle of the dress at 2.
  addPart(veil, shape, tulle).renderOrder = 3

  const comb = cachedStandardMaterial('#F7F2EA', { roughness: 0.88, metalness: 0.02, side: DoubleSide })
  // Slightly more than half a ball. The half turn puts its dome below and its opening on top,
  // which is why the comb is drawn on both sides.
  const cap = new SphereGeometry(0.032, 14, 10, 0, 2 * Math.PI, 0, 0.52 * Math.PI)
  castsShadow(addPart(veil, cap, comb, { turn: [Math.PI, 0, 0] })).position.copy(drape.crown)
  addLace(veil, drape)
  addTiara(veil, drape)
  addFlowers(veil, drape)
  return veil
}

/**
 * Column 48 gives 2π, the same direction as column 0, which closes the veil.
 */
const angleOf = (column: number): number => (2 * Math.PI * column) / (COLUMNS - 1)

/**
 * Hands back the same mesh with its type, so it can wrap a part on its way into the group.
 */
const withoutShadows = <M extends Mesh>(mesh: M): M => {
  mesh.castShadow = mesh.receiveShadow = false
  return mesh
}

/** Along the hem where it hangs. */
function addLace(veil: Group, { hemY, outwardAt, sweepAt, pointAt }: VeilDrape): void {
  const lace = cachedStandardMaterial('#F7F2EA', { ...SHEER, opacity: 0.7, roughness: 0.94 })
  let edge: Vector3[] = []
  let outer: Vector3[] = []
  // Ends a run of lace. Runs under four points are dropped, and new arrays leave those already
  // handed to `thinTube` alone.
  const finish = () => {
    if (edge.length >= 4) {
      veil.add(thinTube(edge, 0.0026, lace))
      veil.add(thinTube(outer, 0.0018, lace))
    }
    edge = []
    outer = []
  }
  // Angle 0 faces the partner, where the sweep is 1, so the first and last columns are skipped and
  // the seam doesn't cut a run in two.
  for (let column = 0; column < COLUMNS; column++) {
    const angle = angleOf(column)
    const point = pointAt(1, angle)
    if (sweepAt(angle) > 0.06 || point.y > hemY + 0.04) {
      finish()
      continue
    }
    edge.push(point)
    // Columns are 7.5° apart, so the sine is 0 and 1 by turns and the outer thread swings between
    // 0.01 and 0.017.
    const scallop = 0.01 + 0.007 * Math.abs(Math.sin(12 * angle))
    outer.push(
      point
        .clone()
        .addScaledVector(outwardAt(angle), scallop)
        .add(new Vector3(0, -0.006, 0)),
    )
  }
  // A run that lasts to the final column would otherwise be lost.
  finish()
}

function addTiara(veil: Group, { crown, towards, across }: VeilDrape): void {
  const gold = cachedStandardMaterial('#D6C6A0', { metalness: 0.58, roughness: 0.32 })
  const arc = Array.from({ length: 9 }, (_, index) => {
    // Nine points from -0.38 to 0.38 make a shallow arc about 1.3 cm to either side of the crown.
    const turn = -0.38 + (0.76 * index) / 8
    const point = crown.clone().addScaledVector(across, Math.sin(turn) * 0.034)
    point.addScaledVector(towards, -0.012 + 0.006 * Math.cos(turn)).y += 0.01
    return point
  })
  veil.add(withoutShadows(thinTube(arc, 0.0026, gold)))
  // The two ends stay bare, which leaves seven short pins pointing down.
  for (const top of arc.slice(1, -1)) {
    const end = top
      .clone()
      .addScaledVector(towards, 0.004)
      .add(new Vector3(0, -0.015, 0))
    veil.add(withoutShadows(rodBetween(top, end, 0.0016, gold, { endRadius: 0.0012 })))
  }
}

function addFlowers(veil: Group, { crown, towards, across }: VeilDrape): void {
  ;['#F6ECE4', '#F3DDD4', '#F6ECE4'].forEach((color, index) => {
    // -1, 0 and 1: the outer flowers sit 1.8 cm from the middle one and turn away from it.
    const aside = index - 1
    const flower = buildVeilFlower(0.02, color)
    flower.position
      .copy(crown)
      .addScaledVector(across, aside * 0.018)
      .addScaledVector(towards, -0.004)
    flower.position.y += 0.02
    flower.rotation.set(-0.3, aside * 0.45, 0)
    veil.add(flower)
  })
}

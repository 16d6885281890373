/*
 * Models a bouquet of tied stems, a satin wrap with a bow, seven roses and a few leaves. The
 * modelling runs at the first request; `modelOnce` then joins the meshes, keeps the result and
 * hands out copies. Sizes and colours are therefore fixed in the tables, and nothing that depends
 * on a figure or pose may enter the model. The parts are placed around the wrap, which hides where
 * the stems cross through it.
 */
import { CylinderGeometry, Group, type Material, Vector3 } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import { rodBetween } from '../../geometry/rod'
import type { Triple } from '../../geometry/triple'
import { modelOnce } from '../model-once'
import { addBall, addPart, propMaterial } from '../parts'
import { buildBouquetRose } from './bouquet-rose'
import { roundedBox } from '../rounded-box'

/**
 * Sideways offsets, x and z, which `modelBouquet` scales differently for the top and the lower end
 * of a stem.
 */
const STEMS = [
  [0, 0],
  [0.007, 0.003],
  [-0.007, 0.002],
  [0.003, -0.006],
  [-0.004, -0.005],
  [0.005, 0.007],
] as const

const ROSES: readonly { at: Triple; size: number; color: string; centre: string }[] = [
  { at: [0, 0.086, 0.004], size: 0.026, color: '#F4ECE4', centre: '#E8D8D0' },
  { at: [0.022, 0.074, -0.008], size: 0.021, color: '#F6E8E2', centre: '#EAD0C8' },
  { at: [-0.02, 0.076, -0.006], size: 0.021, color: '#F3E6DE', centre: '#E4D0C6' },
  { at: [0.01, 0.092, -0.018], size: 0.017, color: '#F7F0EA', centre: '#EADCD4' },
  { at: [-0.01, 0.09, 0.018], size: 0.017, color: '#F0DDD4', centre: '#E2C8C0' },
  { at: [0.016, 0.068, 0.016], size: 0.016, color: '#F6ECE4', centre: '#E8D6CE' },
  { at: [-0.016, 0.07, 0.012], size: 0.015, color: '#F3E4DC', centre: '#E6CEC6' },
]

const LEAVES: readonly { at: Triple; turn: Triple }[] = [
  { at: [0.03, 0.05, 0.006], turn: [0.3, 0, 0.5] },
  { at: [-0.028, 0.052, -0.006], turn: [0.2, 0, -0.45] },
  { at: [0.008, 0.056, -0.024], turn: [0.55, 0, 0.15] },
  { at: [-0.006, 0.054, 0.026], turn: [-0.35, 0, -0.1] },
]

/**
 * Copies made by `clone` share geometry and materials, so recolouring one bouquet in place would
 * recolour the others too. Moving a copy is fine.
 */
export const buildWeddingBouquetProp = (): Group => modelOnce('weddingBouquet', modelBouquet)

function modelBouquet(): Group {
  const bouquet = new Group()
  const green = propMaterial('#4A6A42', 0.78)
  STEMS.forEach(([x, z], index) => {
    // Stems run closer together at the top than below: an offset of 0.007 becomes 0.0028 here and
    // 0.0112 at the lower end.
    const top = new Vector3(0.4 * x, 0.045, 0.4 * z)
    // The remainder gives three lengths in turn, ending at -0.11, -0.116 and -0.122, so that the
    // stems don't look cut along one line.
    const end = new Vector3(1.6 * x, -0.11 - 0.006 * (index % 3), 1.6 * z)
    const stem = rodBetween(top, end, 0.004, green, { endRadius: 0.0032, sides: 6 })
    stem.castShadow = stem.receiveShadow = false
    bouquet.add(stem)
  })
  const satin = propMaterial('#E6C9BE', 0.5, { metalness: 0.06 })
  const band = propMaterial('#D9B5AA', 0.52, { metalness: 0.06 })
  castsShadow(addPart(bouquet, new CylinderGeometry(0.016, 0.015, 0.038, 14), satin, { at: [0, 0.006, 0] }))
  // A little wider than the satin throughout. At its lower edge that is 0.0155 against about
  // 0.0154, enough to keep it on the outside.
  castsShadow(addPart(bouquet, new CylinderGeometry(0.0165, 0.0155, 0.012, 14), band, { at: [0, 0.008, 0] }))
  addBow(bouquet, satin, band)
  for (const { at, size, color, centre } of ROSES) {
    const rose = buildBouquetRose(size, color, centre)
    rose.position.set(...at)
    // Roses right of the middle tip to the right, the others to the left, which spreads the heads.
    // The rose at x 0 counts as left.
    rose.rotation.set(-0.25, 0, at[0] > 0 ? -0.15 : 0.15)
    bouquet.add(rose)
  }
  const leaf = propMaterial('#5D7A52', 0.8)
  for (const place of LEAVES) addBall(bouquet, 0.022, [8, 6], leaf, { ...place, scale: [1.25, 0.26, 0.58] })
  return bouquet
}

/**
 * Lies on the +z side of the wrap, made of two loops, two hanging ends and a knot.
 */
function addBow(bouquet: Group, satin: Material, band: Material): void {
  for (const side of [-1, 1]) {
    addBall(bouquet, 0.014, [8, 6], satin, { at: [side * 0.015, 0.01, 0.012], scale: [0.95, 0.4, 1.15] })
    // The turn about z has the sign of its side, which swings the lower end outwards and lets the
    // two ribbons spread.
    castsShadow(
      addPart(bouquet, roundedBox(0.012, 0.055, 0.004, 2, 0.002), satin, {
        at: [side * 0.012, -0.028, 0.01],
        turn: [0.15, 0, side * 0.28],
      }),
    )
  }
  // Covers 0.0084 to either side and so overlaps the inner ends of the loops, which begin 0.0017
  // from the middle.
  addBall(bouquet, 0.008, [8, 6], band, { at: [0, 0.01, 0.014], scale: [1.05, 0.7, 0.8] })
}

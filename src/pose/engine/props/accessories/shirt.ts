/*
 * Dresses one figure in a shirt with the other's measures. The body and collar sit in the wearer's
 * torso frame, which already scales with the wearer, so they are sized by the ratio of the
 * heights. The sleeves follow the solved arms in the coordinates of the pose and therefore hang on
 * the outer group, not on the frame.
 */
import {
  CatmullRomCurve3,
  CircleGeometry,
  DoubleSide,
  Group,
  type Material,
  Mesh,
  TorusGeometry,
  Vector3,
} from 'three'
import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js'
import { castsShadow } from '../../figures/casts-shadow'
import { buildTubeAlongCurve } from '../../geometry/tube-along-curve'
import type { ArmState } from '../../layout/arm-state'
import { addPart } from '../parts'
import { type AccessoryContext, armsOf, colorOption } from './accessory'
import { cachedStandardMaterial } from './cached-materials'
import { torsoFrame } from './torso-frame'

const COLLAR_Y = 0.238
const FORWARD = new Vector3(0, 0, 1)

/** The partner's shirt: cut for their height, worn by the other. */
export function buildShirt({ personA, personB, rig, options }: AccessoryContext): Group {
  const [wearer, partner] = options.wearer === 'B' ? [personB, personA] : [personA, personB]
  const size = partner.userData.height / wearer.userData.height
  const cotton = cachedStandardMaterial(colorOption(options, '#E9F0F8'), { transparent: true, opacity: 0.93 })
  const shirt = new Group()
  const frame = torsoFrame(wearer)
  shirt.add(frame)
  // Width and depth never go below a minimum, so a shorter partner's shirt gets shorter but
  // doesn't shrink into the wearer's torso.
  const body = new RoundedBoxGeometry(
    Math.max(0.215 * size, 0.215),
    0.41 * size,
    Math.max(0.112 * size, 0.118),
    4,
    0.03,
  )
  // 0.205 is half of 0.41, so the top edge stays at the collar for each size and only the hem
  // moves.
  castsShadow(addPart(frame, body, cotton, { at: [0, COLLAR_Y - 0.205 * size, 0.002] }))
  castsShadow(
    addPart(frame, new TorusGeometry(0.036, 0.011, 8, 18), cotton, {
      at: [0, 0.242, 0.006],
      turn: [Math.PI / 2, 0, 0],
    }),
  )
  for (const arm of armsOf(wearer, rig)) shirt.add(...buildSleeve(arm, partner.userData.height, cotton))
  return shirt
}

/** Follows the arm to where the partner's wrist would be, which may be beyond the wearer's hand. */
function buildSleeve({ shoulder, elbow, wrist }: ArmState, height: number, cotton: Material) {
  const along = wrist.clone().sub(elbow).normalize()
  // What is left of the partner's arm length after the wearer's upper arm: for 1.85 m and an upper
  // arm of 0.28 that is 0.472 - 0.28 = 0.192. The floor of 0.04 keeps the end past the elbow, and
  // along from being the only thing that sets it.
  const lower = Math.max(0.04, 0.255 * height - shoulder.distanceTo(elbow))
  const end = elbow.clone().addScaledVector(along, lower)
  const radius = 0.034 * height
  const path = new CatmullRomCurve3([shoulder, elbow, end], false, 'centripetal')
  // Narrows from 1.05 to 0.92 of the radius, which is the size of the disc that closes the end.
  const cloth = buildTubeAlongCurve(path, (fraction) => (1.05 - 0.13 * fraction) * radius, 24, 18)
  const sleeve = castsShadow(new Mesh(cloth, cotton))
  // The group only serves as a parent for addPart; adding the disc to the shirt takes it out
  // again.
  const opening = castsShadow(
    addPart(
      new Group(),
      new CircleGeometry(0.92 * radius, 18),
      cachedStandardMaterial('#D5DFEB', { side: DoubleSide }),
    ),
  )
  opening.position.copy(end)
  opening.quaternion.setFromUnitVectors(FORWARD, along)
  return [sleeve, opening]
}

/*
 * Dresses B in a dark jacket with white collar, shirt front and cuffs. The trunk pieces sit in the
 * torso frame, while the sleeves are laid directly along the joints of each arm, in the jacket
 * group's own coordinates.
 */
import { CylinderGeometry, Group, type Material, TorusGeometry, Vector3 } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import { rodBetween } from '../../geometry/rod'
import type { ArmState } from '../../layout/arm-state'
import { type AccessoryContext, armsOf } from '../accessories/accessory'
import { cachedStandardMaterial } from '../accessories/cached-materials'
import { torsoFrame } from '../accessories/torso-frame'
import { addBall, addPart } from '../parts'
import { roundedBox } from '../rounded-box'

const UP = new Vector3(0, 1, 0)

/** B wears it. */
export function buildWeddingJacket({ personB, rig }: Pick<AccessoryContext, 'personB' | 'rig'>): Group {
  const jacket = new Group()
  const dark = cachedStandardMaterial('#1A1C24', { roughness: 0.78, metalness: 0.08 })
  const white = cachedStandardMaterial('#F3F1EC', { roughness: 0.88, metalness: 0.02 })
  const frame = torsoFrame(personB)
  castsShadow(addPart(frame, roundedBox(0.236, 0.46, 0.136, 4, 0.03), dark, { at: [0, 0.022, 0.002] }))
  castsShadow(
    addPart(frame, new TorusGeometry(0.038, 0.012, 8, 18), white, {
      at: [0, 0.258, 0.008],
      turn: [Math.PI / 2, 0, 0],
    }),
  )
  castsShadow(addPart(frame, roundedBox(0.055, 0.1, 0.02, 2, 0.008), white, { at: [0, 0.2, 0.058] }))
  jacket.add(frame)
  // Sleeves scale with the wearer: a height of 1.8 gives 0.0756.
  const radius = 0.042 * personB.userData.height
  for (const arm of armsOf(personB, rig)) addSleeve(jacket, arm, radius, dark, white)
  return jacket
}

function addSleeve(
  jacket: Group,
  { shoulder, elbow, wrist }: ArmState,
  radius: number,
  dark: Material,
  white: Material,
): void {
  const upper = elbow.clone().sub(shoulder)
  // With shoulder and elbow in one place there is no direction to build along, so the arm gets no
  // sleeve.
  if (upper.lengthSq() < 1e-8) return
  upper.setLength(0.03)
  // Runs 3 cm past both joints, so that the rods overlap at a bent elbow.
  const [start, bend] = [shoulder.clone().sub(upper), elbow.clone().add(upper)]
  jacket.add(rodBetween(start, bend, 1.08 * radius, dark, { endRadius: radius }))
  const lower = wrist.clone().sub(elbow)
  if (lower.lengthSq() < 1e-8) return
  // Must come before `normalize`, while `lower` still has the forearm's length: one of 0.25 ends
  // the sleeve at 0.21.
  const end = elbow.clone().addScaledVector(lower, 0.84)
  lower.normalize()
  const from = elbow.clone().addScaledVector(lower, -0.03)
  jacket.add(rodBetween(from, end, radius, dark, { endRadius: 0.9 * radius }))
  castsShadow(addBall(jacket, 1.08 * radius, [12, 10], dark)).position.copy(elbow)
  castsShadow(addBall(jacket, 1.1 * radius, [12, 10], dark)).position.copy(shoulder)
  // A little wider than the sleeve's end, 0.92 against 0.9 of the radius, so the white shows
  // around it.
  const cuff = new CylinderGeometry(0.92 * radius, 0.92 * radius, 0.02, 12)
  const band = castsShadow(addPart(jacket, cuff, white))
  band.position.copy(end)
  // A cylinder stands along y, and this turn needs both vectors at length 1.
  band.quaternion.setFromUnitVectors(UP, lower)
}

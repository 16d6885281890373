/*
 * Points an arrow from one head to the other, with two arcs for the sound near the mouth. Mouth
 * and ear are found in the frames of the heads, so the arrow follows when a head turns or tilts.
 * The parts are then set by their distance along one unit direction.
 */
import { ConeGeometry, Group, TorusGeometry, Vector3 } from 'three'
import { rodBetween } from '../../geometry/rod'
import { addPart } from '../parts'
import type { AccessoryContext } from './accessory'
import { cachedStandardMaterial } from './cached-materials'
import { headPoint } from './torso-frame'

const UP = new Vector3(0, 1, 0)
const FORWARD = new Vector3(0, 0, 1)
const HEAD_LENGTH = 0.07

/** From the speaker's mouth to the listener's nearer ear. */
export function buildVoiceArrow({ personA, personB, options }: AccessoryContext): Group {
  const [speaker, listener] = options.speaker === 'A' ? [personA, personB] : [personB, personA]
  const mouth = headPoint(speaker, 0, 0.062, 0.1)
  // The sign of x in the listener's own frame tells which ear is nearer; a mouth exactly in the
  // middle gives 0 and takes side 1. The clone is needed because worldToLocal overwrites its
  // argument.
  const side = Math.sign(listener.userData.head.worldToLocal(mouth.clone()).x) || 1
  const way = headPoint(listener, side * 0.1, 0.105, 0).sub(mouth)
  const length = way.length()
  way.normalize()
  const at = (distance: number) => mouth.clone().addScaledVector(way, distance)

  const arrow = new Group()
  const amber = cachedStandardMaterial('#F2A33A', { emissive: '#3A2000' })
  arrow.add(rodBetween(at(0.03), at(length - HEAD_LENGTH), 0.009, amber))
  const head = addPart(arrow, new ConeGeometry(0.03, HEAD_LENGTH, 16), amber)
  // A cone is centred on its own height, so half a head back puts the tip at the ear. For a length
  // of 0.5 the shaft runs from 0.03 to 0.43 and the cone from there to 0.5.
  head.position.copy(at(length - HEAD_LENGTH / 2))
  head.quaternion.setFromUnitVectors(UP, way)
  for (const [distance, radius] of [
    [0.12, 0.035],
    [0.2, 0.06],
  ]) {
    const wave = addPart(arrow, new TorusGeometry(radius, 0.004, 6, 20, 0.7 * Math.PI), amber)
    wave.position.copy(at(distance))
    wave.quaternion.setFromUnitVectors(FORWARD, way)
    // The arc spans 0.7 π from its local x axis; this turn centres it on the opposite side, from
    // 0.65 π to 1.35 π.
    wave.rotateZ(0.65 * Math.PI)
  }
  return arrow
}

/*
 * Winds two loops around each neck, hangs a sagging bridge between the figures and gives each one
 * a loose tail. Loops and bridge are tubes through world points, with a thickness in metres set by
 * the shorter figure. The tails are boxes inside a torso frame, so their measures are fractions of
 * the figure's height.
 */
import { Group, type Material, Vector3 } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import type { Figure } from '../../figures/figure'
import { tubeThrough } from '../../geometry/tube'
import { addPart } from '../parts'
import { roundedBox } from '../rounded-box'
import { type AccessoryContext, colorOption } from './accessory'
import { cachedStandardMaterial } from './cached-materials'
import { neckRingPoints, torsoFrame, torsoPoint } from './torso-frame'

/** One scarf around both necks. */
export function buildScarf({ personA, personB, options }: AccessoryContext): Group {
  const scarf = new Group()
  const wool = cachedStandardMaterial(colorOption(options, '#C8353D'))
  const radius = 0.022 * Math.min(personA.userData.height, personB.userData.height)
  for (const figure of [personA, personB]) {
    const loop = { closed: true, segments: 56 }
    scarf.add(tubeThrough(neckRingPoints(figure, 0.068, 0.226), radius, wool, loop))
    scarf.add(tubeThrough(neckRingPoints(figure, 0.056, 0.252), 0.92 * radius, wool, loop))
  }
  // The bridge leaves the left figure at positive x and reaches the right one at negative x, so
  // the two have to be sorted by position first. A tie keeps A on the left.
  const [left, right] = personA.position.x <= personB.position.x ? [personA, personB] : [personB, personA]
  scarf.add(tubeThrough(bridgePoints(left, right), 1.05 * radius, wool))
  scarf.add(buildTail(left, -0.045, wool), buildTail(right, 0.045, wool))
  return scarf
}

function bridgePoints(left: Figure, right: Figure): Vector3[] {
  const from = torsoPoint(left, 0.1, 0.205, 0.035)
  const to = torsoPoint(right, -0.1, 0.205, 0.035)
  // Hangs 0.04 below the lower end: ends at 1.40 and 1.50 give a middle at 1.36.
  const sag = new Vector3().lerpVectors(from, to, 0.5).setY(Math.min(from.y, to.y) - 0.04)
  sag.z += 0.03
  return [torsoPoint(left, 0.062, 0.222, 0.02), from, sag, to, torsoPoint(right, -0.062, 0.222, 0.02)]
}

function buildTail(figure: Figure, x: number, wool: Material): Group {
  const frame = torsoFrame(figure)
  const top = new Vector3(x, 0.222, 0.062)
  const down = new Vector3(1.15 * x, 0.04, 0.068).sub(top)
  // down must still have its full length here and for the midpoint below, because normalize()
  // later changes it in place.
  const shape = roundedBox(0.075, down.length(), 0.02, 3, 0.008)
  const tail = castsShadow(addPart(frame, shape, wool))
  tail.position.copy(top).addScaledVector(down, 0.5)
  // Turns the box's lower end towards down, so the tail leans outwards a little as it falls.
  tail.quaternion.setFromUnitVectors(new Vector3(0, -1, 0), down.normalize())
  return frame
}

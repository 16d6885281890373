/*
 * Turns a solved pose into one flat record of how well the two kiss. The gaps, angles and lifts
 * come from the general kiss measurement; the positions of the lips are worked out here from the
 * heads, and null comes back when there is no kiss to measure.
 */
import { Vector3 } from 'three'
import type { Figure } from '../../../../engine/figures/figure'
import { FIGURE_PROPORTIONS } from '../../../../engine/figures/proportions'
import { headSphereMesh } from '../../../../engine/measures/head-sphere'
import { measureOfficialKiss } from '../../../../engine/measures/measure-official-kiss'
import type { PoseState } from '../../../../engine/layout/pose-state'
import { isMadeForThem } from './fit-bike-kiss'

const { headRadius } = FIGURE_PROPORTIONS

function lipsOf(figure: Figure): Vector3 {
  const skull = headSphereMesh(figure) ?? figure.userData.head
  // The point is 0.26 head radii below the centre and 0.92 before it, thus about 0.956 radii away,
  // just under the surface of a sphere of that radius.
  return skull.localToWorld(new Vector3(0, -0.26 * headRadius, 0.92 * headRadius))
}

const toCm = (metres: number): number => 100 * metres

/** How near the mouths of two who kiss are, for tests and the developer's console. */
export function measureBikeKissContact(pose: PoseState) {
  const kiss = measureOfficialKiss(pose)
  if (!kiss) return null
  const [lipA, lipB] = [lipsOf(pose.personA), lipsOf(pose.personB)]
  // Heads that overlap count as 0 here, while headGapM keeps its sign: -0.004 gives lipDistM 0 and
  // headGapCm -0.4.
  const lips = Math.max(0, kiss.headGapM)
  return {
    actionId: kiss.actionId,
    heightA: Math.round(1000 * pose.heightA) / 10,
    heightB: Math.round(1000 * pose.heightB) / 10,
    lipDistM: lips,
    lipDistCm: toCm(lips),
    mouthDistCm: toCm(lipA.distanceTo(lipB)),
    lipDYCm: toCm(lipB.y - lipA.y),
    lipA: lipA.toArray(),
    lipB: lipB.toArray(),
    headGapM: kiss.headGapM,
    headGapCm: toCm(kiss.headGapM),
    headBoxesOverlap: kiss.headBoxesOverlap,
    torsoBoxesOverlap: kiss.torsoBoxesOverlap,
    chestGapM: kiss.chestGapM,
    faceAimDegA: kiss.faceAimDegA,
    faceAimDegB: kiss.faceAimDegB,
    faceElevationDeg: kiss.faceElevationDeg,
    bendA: kiss.bendA,
    bendB: kiss.bendB,
    liftYA: kiss.liftYA,
    liftYB: kiss.liftYB,
    headPitchA: kiss.headPitchA,
    headPitchB: kiss.headPitchB,
    pairDistance: kiss.pairDistance,
    goldenLocked: isMadeForThem(pose),
  }
}

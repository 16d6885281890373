/*
 * Stands two people side by side, turned slightly towards each other, with their inner hands
 * meeting between them. The hands share one height, which the arms of both must allow.
 */
import { BODY_DIMENSIONS } from '../body-frame'
import { armToPoint, lookAtPartnerFace, perPerson, placementAt } from '../pose-records'
import { lowestHand } from '../postures'
import { defineScenePreset } from '../scene-preset'

const APART = 0.6
const FORWARD = 0.15

/** The lowest that a hand comes down between the two. */
const lowestBetween = (height: number, shoulderX: number): number =>
  lowestHand(height, APART / 2 - shoulderX * height, FORWARD)

export const sceneHandhold = defineScenePreset({
  id: 'scene-handhold',
  label: '牵手',
  category: 'handhold',
  camera: { direction: [0.5, 0.28, 1], distanceScale: 0.95 },
  compose({ hA, hB }) {
    const { A, B } = BODY_DIMENSIONS.shoulderX
    // The highest of the three wins: if A's hand comes down to 0.9 and B's to 0.8, both meet at
    // 0.9. Taking a lower one would ask an arm for a point below its lowest.
    const handY = Math.max(0.84, lowestBetween(hA, A), lowestBetween(hB, B))
    return {
      placement: perPerson(placementAt('A', -APART / 2, 0, 0.04), placementAt('B', APART / 2, 0, -0.04)),
      armTargets: [
        armToPoint('A', 'left', [-0.02, handY, FORWARD], [0.2, -1, -0.55]),
        armToPoint('B', 'right', [0.02, handY, FORWARD], [-0.2, -1, -0.55]),
      ],
      lookAt: perPerson(lookAtPartnerFace(0.4), lookAtPartnerFace(0.4)),
    }
  },
})

import { BODY_DIMENSIONS } from '../body-frame'
import { armToPoint, lookAtPartnerFace, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

const APART = 0.6
const FORWARD = 0.15

/** The lowest that a hand comes down between the two; just short of a straight arm. */
function lowestHand(height: number, shoulderX: number): number {
  const aside = APART / 2 - shoulderX * height
  const reach = 0.985 * BODY_DIMENSIONS.arm * height
  return BODY_DIMENSIONS.shoulder * height - Math.sqrt(Math.max(0, reach ** 2 - aside ** 2 - FORWARD ** 2))
}

export const sceneHandhold = defineScenePreset({
  id: 'scene-handhold',
  label: '牵手',
  category: 'handhold',
  camera: { direction: [0.5, 0.28, 1], distanceScale: 0.95 },
  compose({ hA, hB }) {
    const { A, B } = BODY_DIMENSIONS.shoulderX
    const handY = Math.max(0.84, lowestHand(hA, A), lowestHand(hB, B))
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

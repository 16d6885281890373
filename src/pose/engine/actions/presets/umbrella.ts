/*
 * Composes two people under one umbrella, slightly turned and looking at each other. Their places
 * are fixed, but the heights decide who holds the umbrella and whose arm goes around the other,
 * and the two branches mirror each other.
 */
import { armToTorso, lookAtPartnerFace, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

export const sceneUmbrella = defineScenePreset({
  id: 'scene-umbrella',
  label: '共撑一把伞',
  category: 'umbrella',
  scene: 'rain',
  camera: { direction: [0.25, 0.2, 1], distanceScale: 1.02 },
  // Equal heights take the second branch, so B holds it then. Arm target and hand prop must name
  // the same person and side, or the umbrella would be in the wrong hand.
  compose: ({ hA, hB }) => ({
    placement: perPerson(placementAt('A', -0.18, 0.03, 0.12), placementAt('B', 0.19, -0.03, -0.08)),
    // The taller one holds it, or it wouldn't go over both; the other's arm lies around the waist.
    ...(hA > hB
      ? {
          armTargets: [
            armToTorso('A', 'left', 'A', [0, 0.235, 0.16]),
            armToTorso('B', 'right', 'A', [0.05, 0, -0.075], [-0.3, -0.5, -1]),
          ],
          handProps: { A: { left: 'umbrella' } },
        }
      : {
          armTargets: [
            armToTorso('B', 'right', 'B', [0, 0.235, 0.16]),
            armToTorso('A', 'left', 'B', [-0.05, 0, -0.075], [0.3, -0.5, -1]),
          ],
          handProps: { B: { right: 'umbrella' } },
        }),
    lookAt: perPerson(lookAtPartnerFace(0.35), lookAtPartnerFace(0.3)),
  }),
})

import { armToPoint, armToTorso, FACING, lookAtPartnerFace, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'
import { standClose } from '../stand-close'

/** Of who leans over the other. */
const LEAN = 0.26
const ASIDE = 0.13

export const sceneKabedon = defineScenePreset({
  id: 'scene-kabedon',
  label: '壁咚',
  category: 'kabedon',
  scene: 'wall',
  camera: { direction: [-1, 0.15, 0.3] },
  compose({ hA, hB }) {
    // A's back is against the wall, however deep that back is.
    const z = -0.32 + (0.204 * hA) / 1.65
    const apart = standClose(
      { height: hA, torsoPitch: -0.03, headTilt: -0.23 },
      { height: hB, torsoPitch: LEAN, headTilt: hB > hA ? 0.5 : 0 },
      0.01,
    )
    return {
      placement: perPerson(placementAt('A', 0, z), placementAt('B', ASIDE, z + 0.95 * apart, FACING.back)),
      body: perPerson({ torsoPitch: -0.03 }, { torsoPitch: LEAN }),
      head: perPerson({ pitch: -0.2 }, { pitch: 0.58, yaw: 0.08 }),
      armTargets: [
        // The palm on the wall, beside A's head or as high as B reaches.
        armToPoint('B', 'right', [0.0937 * hA + ASIDE, Math.min(1.055 * hA, 0.945 * hB), -0.23]),
        armToTorso('A', 'left', 'A', [0.035, 0.12, 0.085]),
        armToTorso('A', 'right', 'A', [-0.035, 0.1, 0.085]),
      ],
      lookAt: perPerson(null, lookAtPartnerFace(1)),
    }
  },
})

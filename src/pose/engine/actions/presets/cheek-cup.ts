/*
 * Stands the two face to face along x, B's hands on A's cheeks and A's on B's torso. The leans are
 * settled first, standClose turns them into a distance, and the placement halves it around the
 * middle.
 */
import { armToHead, armToTorso, FACING, lookAtPartnerFace, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'
import { standClose } from '../stand-close'

export const sceneCheekCup = defineScenePreset({
  id: 'scene-cheek-cup',
  label: '双手捧脸',
  category: 'cheekCup',
  camera: { direction: [0.3, 0.15, 1], distanceScale: 0.95 },
  compose({ hA, hB }) {
    // The taller one bends down, or the other's hands don't come to the cheeks.
    const lean = { A: Math.max(0, 1.1 * (hA - hB)), B: 0.2 }
    // The leans passed here must be those in body below, or the distance would fit another
    // posture. With A at 1.85 m and B at 1.65 m, A's is 1.1 * 0.2 = 0.22.
    const apart = standClose(
      { height: hA, torsoPitch: lean.A, headTilt: hA > hB ? 0.4 : -0.1 },
      { height: hB, torsoPitch: lean.B, headTilt: hB > hA ? 0.4 : 0.1 },
      0.03,
    )
    return {
      placement: perPerson(
        placementAt('A', -apart / 2, 0, FACING.right),
        placementAt('B', apart / 2, 0, FACING.left),
      ),
      body: perPerson({ torsoPitch: lean.A }, { torsoPitch: lean.B }),
      head: { B: { pitch: 0.12 } },
      armTargets: [
        armToHead('B', 'left', 'A', [-0.12, 0.078, 0.046], [0.5, -1, 0.3]),
        armToHead('B', 'right', 'A', [0.12, 0.078, 0.046], [-0.5, -1, 0.3]),
        armToTorso('A', 'left', 'B', [-0.1, -0.03, 0.048]),
        armToTorso('A', 'right', 'B', [0.1, -0.03, 0.048]),
      ],
      lookAt: perPerson(lookAtPartnerFace(0.4), lookAtPartnerFace(0.95)),
    }
  },
})

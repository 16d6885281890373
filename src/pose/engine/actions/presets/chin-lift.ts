/*
 * Stands the two face to face while B's right hand lifts A's chin and A's hands rest on A's own
 * chest. As the distance depends on the leans, they are computed before standClose and used again
 * for the torsos.
 */
import { armToHead, armToTorso, FACING, lookAtPartnerFace, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'
import { standClose } from '../stand-close'

export const sceneChinLift = defineScenePreset({
  id: 'scene-chin-lift',
  label: '抬下巴',
  category: 'chinLift',
  camera: { direction: [0.4, 0.12, 1], distanceScale: 0.95 },
  compose({ hA, hB }) {
    // The taller one bends down to the other.
    const lean = { A: hA > hB ? 0.9 * (hA - hB) : -0.02, B: 0.18 }
    // For A at 1.85 m and B at 1.65 m the lean is 0.9 * 0.2 = 0.18; an equal or shorter A tips
    // back by 0.02 instead.
    const apart = standClose(
      { height: hA, torsoPitch: lean.A, headTilt: hA > hB ? 0.3 : -0.1 },
      { height: hB, torsoPitch: lean.B, headTilt: hB > hA ? 0.4 : 0.1 },
      0.035,
    )
    return {
      placement: perPerson(
        placementAt('A', -apart / 2, 0, FACING.right),
        placementAt('B', apart / 2, 0.02, FACING.left),
      ),
      body: perPerson({ torsoPitch: lean.A }, { torsoPitch: lean.B }),
      head: { B: { pitch: 0.12 } },
      armTargets: [
        armToHead('B', 'right', 'A', [0, 0.02, 0.085]),
        armToTorso('A', 'left', 'A', [0.035, 0.1, 0.09]),
        armToTorso('A', 'right', 'A', [-0.035, 0.08, 0.09]),
      ],
      lookAt: perPerson(lookAtPartnerFace(0.42), lookAtPartnerFace(0.95)),
    }
  },
})

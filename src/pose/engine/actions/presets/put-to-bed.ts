/*
 * Lays A in bed and seats B on a chair beside it, leaning over, with their gazes on each other.
 * A's placement is fixed, while B's hips and legs come from `seatedFrame`. The hands by the bed's
 * edge aim at points of the room, so moving the bed or A means moving these too.
 */
import { armToPoint, armToTorso, FACING, lookAtPartnerFace, perPerson } from '../pose-records'
import { seatedFrame } from '../postures'
import { defineScenePreset } from '../scene-preset'

/**
 * Facing left turns B towards the bed, as A lies at the smaller x of 0.62. B's left hand is
 * measured from this chair and follows it.
 */
const CHAIR = { x: 1.44, z: -0.12, seatY: 0.47, heading: FACING.left, footForward: 0.2, footSpread: 0.03 }
/** On the back, the head towards the headboard. */
const IN_BED = { x: 0.62, y: 0.52, z: 0.78, yaw: -0.035, pitch: -Math.PI / 2, roll: 0.08 }

export const scenePutToBed = defineScenePreset({
  id: 'scene-put-to-bed',
  label: '床边哄睡',
  category: 'putToBed',
  scene: 'bedsideFine',
  camera: { direction: [-0.8, 0.9, 0.9], distanceScale: 1.32 },
  supports: [
    { person: 'A', kind: 'scene', anchor: 'bed.center' },
    { person: 'B', kind: 'floor' },
  ],
  compose({ hB }) {
    const b = seatedFrame('B', hB, CHAIR)
    return {
      placement: perPerson(IN_BED, b.body.placement()),
      legTargets: { B: b.legs },
      body: perPerson({ torsoPitch: 0.02 }, { torsoPitch: 0.48 }),
      head: perPerson({ pitch: 0.28, yaw: 0.45 }, { pitch: -0.15, yaw: -0.1 }),
      armTargets: [
        armToPoint('B', 'right', [0.94, 0.6, -0.3], [0.25, -0.55, 0.35]),
        armToPoint('B', 'left', [CHAIR.x - 0.2, 0.64, CHAIR.z + 0.11]),
        armToPoint('A', 'left', [0.92, 0.54, -0.12], [0.55, 0.35, 0.45]),
        armToTorso('A', 'right', 'A', [-0.1, 0, 0.09], [-0.35, -0.7, 0.45]),
      ],
      lookAt: perPerson(lookAtPartnerFace(0.65), lookAtPartnerFace(0.9)),
    }
  },
})

import { armToPoint, armToTorso, FACING, lookAtPartnerFace, perPerson } from '../pose-records'
import { seatedFrame } from '../postures'
import { defineScenePreset } from '../scene-preset'

const CHAIR = { x: 1.44, z: -0.12, seatY: 0.47, heading: FACING.left, footForward: 0.2, footSpread: 0.03 }
/** On the back, the head towards the headboard. */
const IN_BED = { x: 0.48, y: 0.52, z: 0.78, yaw: -0.035, pitch: -Math.PI / 2, roll: 0.08 }

export const scenePutToBed = defineScenePreset({
  id: 'scene-put-to-bed',
  label: '床边哄睡',
  category: 'putToBed',
  scene: 'bedsideFine',
  camera: { direction: [0.7, 1.2, 0.85], distanceScale: 1.32 },
  supports: [
    { person: 'A', kind: 'scene', anchor: 'bed.center' },
    { person: 'B', kind: 'floor' },
  ],
  compose({ hB }) {
    const b = seatedFrame('B', hB, CHAIR)
    return {
      placement: perPerson(IN_BED, b.body.placement()),
      legTargets: { B: b.legs },
      body: perPerson({ torsoPitch: 0.02 }, { torsoPitch: 0.18 }),
      head: perPerson({ pitch: 0.28, yaw: 0.45 }, { pitch: -0.15, yaw: -0.1 }),
      armTargets: [
        armToPoint('B', 'right', [0.82, 0.58, -0.35], [0.25, -0.55, 0.35]),
        armToTorso('B', 'left', 'B', [0.1, -0.12, 0.17]),
        armToPoint('A', 'left', [0.78, 0.54, -0.12], [0.55, 0.35, 0.45]),
        armToTorso('A', 'right', 'A', [-0.1, 0, 0.09], [-0.35, -0.7, 0.45]),
      ],
      lookAt: perPerson(lookAtPartnerFace(0.65), lookAtPartnerFace(0.9)),
    }
  },
})

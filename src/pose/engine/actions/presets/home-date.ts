/*
 * Seats two people on a sofa, both looking at the same point in front of them. `seatedFrame` turns
 * each height into hips and legs for the shared seat. The inner hands aim at points of the room,
 * the outer ones at the person's own torso, so these follow the lean.
 */
import { armToPoint, armToTorso, lookAtPoint, perPerson } from '../pose-records'
import { seatedFrame } from '../postures'
import { defineScenePreset } from '../scene-preset'

const SOFA_Y = 0.42
const TELEVISION = lookAtPoint([0, 0.85, 1.9], 0.6)

export const sceneHomeDate = defineScenePreset({
  id: 'scene-home-date',
  label: '一起看电视',
  category: 'homeDate',
  scene: 'living',
  camera: { direction: [0.95, 0.42, 0.7], distanceScale: 1.08 },
  compose({ hA, hB }) {
    // The hips mirror each other at x = -0.28 and 0.28, but A's feet come 0.4 forward and B's
    // 0.44, so the legs don't look copied.
    const a = seatedFrame('A', hA, { x: -0.28, z: -0.2, seatY: SOFA_Y, footForward: 0.4 })
    const b = seatedFrame('B', hB, { x: 0.28, z: -0.2, seatY: SOFA_Y, footForward: 0.44 })
    return {
      placement: perPerson(a.body.placement(), b.body.placement()),
      legTargets: perPerson(a.legs, b.legs),
      body: perPerson({ torsoPitch: -0.1, torsoRoll: -0.08 }, { torsoPitch: -0.12 }),
      armTargets: [
        // The inner hands on the seat between them, the outer ones in the lap.
        armToPoint('A', 'left', [-0.025, 0.475, -0.13], [-0.7, -0.5, -0.6]),
        armToPoint('B', 'right', [0.03, 0.59, -0.13], [0.4, -0.5, -1]),
        armToTorso('A', 'right', 'A', [-0.08, -0.06, 0.16]),
        armToTorso('B', 'left', 'B', [0.09, -0.06, 0.17]),
      ],
      lookAt: perPerson(TELEVISION, TELEVISION),
    }
  },
})

/*
 * Seats two people side by side at a piano with their hands on the keys. `seatedFrame` fits hips
 * and legs to each height, while the hands aim at fixed points of the room, since the keys don't
 * move with the players.
 */
import { armToPoint, perPerson } from '../pose-records'
import { seatedFrame } from '../postures'
import { defineScenePreset } from '../scene-preset'

const BENCH_Y = 0.5
const KEYS = { y: 0.752, z: 0.445 }

export const sceneFourHands = defineScenePreset({
  id: 'scene-four-hands',
  label: '一起弹琴',
  category: 'fourHands',
  scene: 'piano',
  camera: { direction: [0.72, 0.48, -1.05], distanceScale: 1.06 },
  // Left is on the +x side here, so A's hands go to -0.28 and -0.52 and B's to 0.52 and 0.28. No
  // arms cross, and 0.56 lies between the inner hands.
  compose({ hA, hB }) {
    const a = seatedFrame('A', hA, { x: -0.36, z: 0.02, seatY: BENCH_Y, footForward: 0.3, footSpread: 0.03 })
    const b = seatedFrame('B', hB, { x: 0.36, z: 0.02, seatY: BENCH_Y, footForward: 0.32, footSpread: 0.035 })
    return {
      placement: perPerson(a.body.placement(), b.body.placement()),
      legTargets: perPerson(a.legs, b.legs),
      body: perPerson({ torsoPitch: 0.16 }, { torsoPitch: 0.14 }),
      head: perPerson({ pitch: 0.4, yaw: 0.1 }, { pitch: 0.36, yaw: -0.08 }),
      armTargets: [
        armToPoint('A', 'left', [-0.28, KEYS.y, KEYS.z], [0.7, -1, 0.35]),
        armToPoint('A', 'right', [-0.52, KEYS.y, KEYS.z], [-0.7, -1, 0.35]),
        armToPoint('B', 'left', [0.52, KEYS.y, KEYS.z], [0.7, -1, 0.35]),
        armToPoint('B', 'right', [0.28, KEYS.y, KEYS.z], [-0.7, -1, 0.35]),
      ],
    }
  },
})

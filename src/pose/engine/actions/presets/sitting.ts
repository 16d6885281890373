/*
 * Composes two people who sit side by side on seats of one height, each with both hands at a
 * shared keyboard height and depth. seatedFrame gives body and legs, and the hand points are
 * written straight in scene coordinates.
 */
import { armToPoint, perPerson } from '../pose-records'
import { seatedFrame } from '../postures'
import { defineScenePreset } from '../scene-preset'

const SEAT_Y = 0.45
const KEYBOARD = { y: 0.785, z: 0.5 }

export const sceneSitting = defineScenePreset({
  id: 'scene-sitting',
  label: '一起忙碌',
  category: 'sitting',
  scene: 'counter',
  camera: { direction: [0.95, 0.38, 0.85], distanceScale: 1.18 },
  compose({ hA, hB }) {
    const a = seatedFrame('A', hA, { x: -0.3, z: -0.04, seatY: SEAT_Y, footForward: 0.32 })
    const b = seatedFrame('B', hB, { x: 0.3, z: -0.04, seatY: SEAT_Y, footForward: 0.34 })
    return {
      placement: perPerson(a.body.placement(), b.body.placement()),
      legTargets: perPerson(a.legs, b.legs),
      body: perPerson({ torsoPitch: 0.14 }, { torsoPitch: 0.12 }),
      head: perPerson({ pitch: 0.42 }, { pitch: 0.4 }),
      armTargets: [
        armToPoint('A', 'left', [-0.23, KEYBOARD.y, KEYBOARD.z], [0.45, -1, 0.3]),
        armToPoint('A', 'right', [-0.37, KEYBOARD.y, KEYBOARD.z], [-0.45, -1, 0.3]),
        armToPoint('B', 'left', [0.37, KEYBOARD.y, KEYBOARD.z], [0.45, -1, 0.3]),
        armToPoint('B', 'right', [0.23, KEYBOARD.y, KEYBOARD.z], [-0.45, -1, 0.3]),
      ],
    }
  },
})

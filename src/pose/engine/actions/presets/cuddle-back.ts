/*
 * Lays two people on their sides in bed, B behind A, with B's arms reaching A's torso and A's own
 * hands resting there too. The heights enter only through `placement`, while limbs, torso and head
 * stay the same for any pair. The action is defined once with a placement without heights, and
 * `compose` later supplies one for the actual two.
 */
import { defineAction } from '../define-action'
import { armToTorso, perPerson } from '../pose-records'
import { feetGiveWay } from '../postures'

/** Points of the torso of who is held, and one direction in which an elbow bends. */
const CUDDLE_POINTS = {
  under: [0.067, 0.275, 0.21],
  over: [-0.125, -0.03, 0.085],
  aTop: [0, 0.22, 0.155],
  aTopE: [-0.3, -1, 0.6],
  aLow: [0.075, 0.04, 0.19],
} as const

/** On the side, the head towards the headboard, B behind A. */
const placement = (hA?: number, hB?: number) => {
  // The pitch of -90 degrees lays a body down and the roll of 90 turns it on its side. Both share
  // these values and y, so the backs and chests stay parallel, 0.34 apart in x (0.15 and -0.19).
  const onSide = { y: 0.64, yaw: 0, pitch: -Math.PI / 2, roll: Math.PI / 2 }
  return perPerson(
    { ...onSide, x: 0.15, z: 0.92 + feetGiveWay('A', hA) },
    { ...onSide, x: -0.19, z: 0.85 + feetGiveWay('B', hB) },
  )
}

/**
 * Mirrors one point for the two legs: x = 0.045 puts the left at 0.045 and the right at -0.045,
 * with both bending towards +z.
 */
const kneesBent = (x: number, y: number, z: number) => ({
  left: { point: [x, y, z], bend: [0, 0, 1] } as const,
  right: { point: [-x, y, z], bend: [0, 0, 1] } as const,
})

export const sceneCuddleBack = defineAction({
  id: 'scene-cuddle-back',
  label: '背后抱着睡',
  category: 'cuddle',
  solver: 'lying',
  scene: 'bedroomFine',
  camera: { frame: 'people', direction: [0.62, 1.05, 0.9], distanceScale: 1.12 },
  stance: { span: 0.24 },
  placement: placement(),
  compose: ({ hA, hB }) => ({ placement: placement(hA, hB) }),
  body: perPerson({ torsoPitch: 0.05 }, { torsoPitch: 0.04 }),
  head: perPerson({ yaw: 0, pitch: 0.12 }, { yaw: 0, pitch: 0.18 }),
  legTargets: perPerson(kneesBent(0.045, -0.43, 0.06), kneesBent(0.046, -0.445, 0.035)),
  armTargets: [
    armToTorso('B', 'left', 'A', CUDDLE_POINTS.under, [0, -0.4, 1]),
    armToTorso('B', 'right', 'A', CUDDLE_POINTS.over, [-1, 0.3, 0.1]),
    armToTorso('A', 'right', 'A', CUDDLE_POINTS.aTop, CUDDLE_POINTS.aTopE),
    armToTorso('A', 'left', 'A', CUDDLE_POINTS.aLow, [0, -1, 0.6]),
  ],
  handProps: perPerson({ left: null, right: null }, { left: null, right: null }),
  manualOverlap: true,
  supports: [
    { person: 'A', kind: 'scene', anchor: 'bed.center' },
    { person: 'B', kind: 'scene', anchor: 'bed.center' },
  ],
})

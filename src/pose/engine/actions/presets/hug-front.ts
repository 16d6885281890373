/*
 * Brings two people together face to face and gives them different holds according to height.
 * `standClose` finds the distance, two frames are placed around the middle, and the holds turn
 * points of the held body into arm targets. The frames must be placed before the holds ask them
 * for points.
 */
import type { ArmTarget } from '../../layout/arm-target'
import type { BodyFrame } from '../body-frame'
import { armToPoint, FACING, perPerson, standingFrame } from '../pose-records'
import { defineScenePreset } from '../scene-preset'
import { standClose } from '../stand-close'

/**
 * Takes the targets' owner from `holder` and their points from `held`, so the same hold works for
 * A and B alike.
 */
type Held = (holder: BodyFrame, held: BodyFrame) => ArmTarget[]

/** The taller one's hands meet on the other's back. */
const around: Held = (holder, held) => [
  armToPoint(holder.id, 'left', held.world(-0.055, 0.72, -0.078), [1.1, -0.3, -0.35]),
  armToPoint(holder.id, 'right', held.world(0.055, 0.7, -0.078), [-1.1, -0.3, -0.35]),
]

/** Shorter arms don't reach around a broad back. */
const onWaist: Held = (holder, held) => [
  armToPoint(holder.id, 'left', held.world(-0.112, 0.61, -0.03), [0.9, 0.2, -0.4]),
  armToPoint(holder.id, 'right', held.world(0.112, 0.59, -0.03), [-0.9, 0.2, -0.4]),
]

export const sceneHugFront = defineScenePreset({
  id: 'scene-hug-front',
  label: '正面拥抱',
  category: 'hug',
  camera: { direction: [0.12, 0.16, 1], distanceScale: 0.98 },
  // The comparison is strict: with equal heights A holds B's waist and B's hands meet on A's back.
  compose({ hA, hB }) {
    const apart = standClose({ height: hA }, { height: hB }, 0.008)
    // Half the distance to either side keeps the pair centred on x = 0, whatever their heights.
    const a = standingFrame('A', hA, -apart / 2, 0, FACING.right)
    const b = standingFrame('B', hB, apart / 2, 0, FACING.left)
    return {
      placement: perPerson(a.placement(), b.placement()),
      body: perPerson({ torsoPitch: 0 }, { torsoPitch: 0 }),
      // Cheek to cheek, or a cheek on the chest: both faces are seen.
      head: perPerson({ yaw: -0.6, pitch: 0.05 }, { yaw: 0.8, pitch: 0.05 }),
      armTargets: hA > hB ? [...around(a, b), ...onWaist(b, a)] : [...onWaist(a, b), ...around(b, a)],
    }
  },
})

/*
 * Stands A close against B, chest to chest, with A's head turned aside and the arms around each
 * other. The distance is settled first, then the two frames, and from these the points on the
 * backs that the hands aim for.
 */
import { BODY_DIMENSIONS } from '../body-frame'
import { armToPoint, FACING, perPerson, standingFrame } from '../pose-records'
import { headsTouchAt } from '../postures'
import { defineScenePreset } from '../scene-preset'

/**
 * Negative because a body's own z grows towards its front. The hands of both aim at this depth on
 * the other's back.
 */
const BACK_Z = -BODY_DIMENSIONS.torsoHalfDepth

/** A's head on B's shoulder. */
export const sceneHugForehead = defineScenePreset({
  id: 'scene-hug-forehead',
  label: '紧紧拥抱',
  category: 'hug',
  camera: { direction: [1.35, 0.16, 0.4], distanceScale: 0.92 },
  compose({ hA, hB }) {
    // Grows with both heights, as deeper torsos keep the middles further apart. It is the least
    // distance: the heads can only widen it.
    const chestsTouchAt = BODY_DIMENSIONS.torsoHalfDepth * (hA + hB) + 0.034
    // Of two who are equally tall the heads touch first, though B leans back a little.
    const apart = Math.max(chestsTouchAt, headsTouchAt(hA, hB) - 0.045 * hB)
    // B stays at the origin and A, facing back, takes up the whole distance. As they face each
    // other, A's left hand goes to B's right side, hence the negative x there.
    const a = standingFrame('A', hA, 0.06, apart, FACING.back)
    const b = standingFrame('B', hB, 0, 0)
    return {
      placement: perPerson(a.placement(), b.placement()),
      body: perPerson({ torsoPitch: 0, torsoRoll: 0 }, { torsoPitch: -0.14, torsoRoll: 0 }),
      head: perPerson({ yaw: -0.52, pitch: 0.26, roll: -0.08 }, { yaw: 0, pitch: -0.08 }),
      armTargets: [
        armToPoint('A', 'left', b.world(-0.025, 0.56, BACK_Z), [0.9, -0.5, 0.2]),
        armToPoint('A', 'right', b.world(0.025, 0.56, BACK_Z), [-0.9, -0.5, 0.2]),
        armToPoint('B', 'left', a.world(-0.08, 0.72, BACK_Z), [1, -0.8, 0.5]),
        armToPoint('B', 'right', a.world(0.08, 0.72, BACK_Z), [-1, -0.8, 0.5]),
      ],
    }
  },
})

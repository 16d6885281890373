/*
 * Builds one table per measurement, keyed by arm, from the arm states the last solve left. The
 * joints are brought into world space once per arm, and the position tables are then read from
 * that result, while hits, gaps and penalties come straight from the arm state.
 */
import type { Vector3 } from 'three'
import type { PoseState } from '../../engine/layout/pose-state'
import { eachArm, jointsInWorld } from './arm-world'

/** Where arms are and how well they are solved. Metres of the world, but for what is named local. */
export function reportArms(pose: PoseState) {
  const joints = eachArm(pose, (arm) => {
    const { shoulder, elbow, wrist } = jointsInWorld(pose, arm)
    const { torsoPivot } = arm.owner.userData.poseRig
    // worldToLocal overwrites the vector it is given, so a clone keeps elbow and wrist in world
    // space for the other tables.
    const local = (point: Vector3) => torsoPivot.worldToLocal(point.clone()).toArray()
    return {
      shoulder: shoulder.toArray(),
      elbow: elbow.toArray(),
      wrist: wrist.toArray(),
      local: { elbow: local(elbow), wrist: local(wrist) },
      span: shoulder.distanceTo(wrist),
    }
  })
  type Joints = NonNullable<(typeof joints)['aLeft']>
  // Both passes walk the same armStates, so joints has an entry for each key met here, and the `!`
  // holds.
  const each = <Value>(read: (arm: Joints) => Value) => eachArm(pose, (_, key) => read(joints[key]!))
  return {
    shoulderPositions: each(({ shoulder }) => shoulder),
    elbowPositions: each(({ elbow }) => elbow),
    armPositions: each(({ shoulder, elbow, wrist }) => ({ shoulder, elbow, wrist })),
    armLocalJoints: each(({ local }) => local),
    armSpans: each(({ span }) => span),
    handLocalX: each(({ local }) => local.wrist[0]),
    armTorsoHits: eachArm(pose, ({ torsoHits }) => torsoHits),
    forearmBackward: eachArm(pose, ({ forearmBackward }) => forearmBackward),
    armNaturalnessPenalty: eachArm(pose, ({ armNaturalnessPenalty }) => armNaturalnessPenalty),
    partnerTorsoHits: eachArm(pose, ({ partnerTorsoHits }) => partnerTorsoHits),
    crossArmGaps: eachArm(pose, ({ crossArmGap }) => crossArmGap),
    crossLegGaps: eachArm(pose, ({ crossLegGap }) => crossLegGap),
    selfLegGaps: eachArm(pose, ({ selfLegGap }) => selfLegGap),
    armCrossBodyCollisionFree: eachArm(pose, ({ crossBodyCollisionFree }) => crossBodyCollisionFree),
  }
}

/*
 * Turns the rig's state into nested lists and plain objects that can be kept or compared after the
 * rig moves on. copy does this recursively for the large group of fields, and the rest are added
 * by hand because they need a default, a choice of parts or limb keys in place of whole targets.
 */
import { limbKey } from '../../engine/figures/person'
import type { PoseRig } from '../../engine/layout/pose-rig'

/** Turns what the rig holds into plain data of its own: quaternions and vectors become lists. */
const copy = <Value>(value: Value): Value => {
  // Numbers, strings, booleans, null and undefined end the recursion and are returned as they are.
  if (typeof value !== 'object' || value === null) return value
  // Must come before the general case, or a vector would come out as an object of its inner fields
  // instead of a list such as [0, 1, 0].
  if ('toArray' in value && typeof value.toArray === 'function') return value.toArray()
  if (Array.isArray(value)) return value.map(copy) as Value
  // Rebuilt key by key at each depth, so the value must be a tree: a part that led back to its
  // owner would never end.
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, copy(part)])) as Value
}

/** What decides the pose, and what the last solve found. */
export const reportRig = (rig: PoseRig) => ({
  ...copy({
    actionSupports: rig.actionSupports,
    collisionPolicy: rig.collisionPolicy,
    bodyCollision: rig.bodyCollision,
    manualOverlap: rig.manualOverlap,
    sceneCollision: rig.sceneCollision,
    actionSafety: rig.actionSafety,
    crossArmClearance: rig.crossArmClearance ?? null,
    handContact: rig.handContact,
    contactHandDistance: rig.contactHandDistance,
    contactExpectedHandDistance: rig.contactExpectedHandDistance,
    contactArmGap: rig.contactArmGap,
    contactTorsoHits: rig.contactTorsoHits,
    contactCollisionFree: rig.contactCollisionFree,
    offsets: rig.offsets,
    headEdits: rig.headEdits,
    manualBody: rig.manualBody,
    armTargets: rig.armTargets,
    armElbowTargets: rig.armElbowTargets,
    armShoulderTargets: rig.armElbowTargets,
    actionArmTargets: rig.actionArmTargets,
    legTargets: rig.legTargets,
    handProps: rig.handProps,
  }),
  actionCamera: rig.actionCamera && {
    direction: copy(rig.actionCamera.direction),
    distanceScale: rig.actionCamera.distanceScale ?? 1,
  },
  posePresetId: rig.posePresetId,
  actionId: rig.actionId,
  eyeView: rig.eyeView,
  anchoredArms: rig.armAnchorTargets.map(({ owner, side }) => limbKey(owner, side)),
})

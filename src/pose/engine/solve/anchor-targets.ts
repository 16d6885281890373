/*
 * Works out where hands should go when they reach for something that can move: a point on a scene
 * anchor, the pair, a head or a torso is taken to world space and then into the torso frame of the
 * arm's owner. The result is a snapshot, so it has to be made again once an anchor or figure has
 * moved.
 */
import { type Object3D, Quaternion, Vector3 } from 'three'
import { limbKey, sideSign } from '../figures/person'
import type { Figure } from '../figures/figure'
import type { ArmTarget } from '../layout/arm-target'
import type { AnchoredArmTarget, PoseRig } from '../layout/pose-rig'

type People = { readonly pair: Object3D; readonly personA: Figure; readonly personB: Figure }

function worldPoint(target: ArmTarget, { pair, ...people }: People, rig: PoseRig): Vector3 | null {
  if (target.kind === 'scene') {
    const anchor = rig.sceneAnchors.get(target.anchor)
    // An anchor the scene doesn't have gives null, and the caller then leaves that arm without a
    // target.
    return anchor ? anchor.localToWorld(new Vector3(...(target.offset ?? [0, 0, 0]))) : null
  }
  const point = new Vector3(...target.point)
  if (target.kind === 'pair') return pair.localToWorld(point)
  const { head, poseRig } = (target.person === 'A' ? people.personA : people.personB).userData
  return (target.kind === 'head' ? head : poseRig.torsoPivot).localToWorld(point)
}

/** Takes what the action's hands reach for to where it is now, in each owner's torso frame. */
export function resolveAnchorTargets(people: People, rig: PoseRig): void {
  rig.actionArmTargets = {}
  for (const target of rig.armAnchorTargets) {
    const world = worldPoint(target, people, rig)
    if (!world) continue
    const { torsoPivot } = (target.owner === 'A' ? people.personA : people.personB).userData.poseRig
    // worldToLocal changes its argument, and an exact target still needs the world point, hence
    // the copy.
    const { x, y, z } = torsoPivot.worldToLocal(world.clone())
    const anchored: AnchoredArmTarget = { x, y, z }
    if (target.exact) {
      // Given in the owner's torso frame and turned by its world rotation below; a direction takes
      // no shift.
      const elbow = target.elbow ?? [0.7 * sideSign(target.side), -0.6, -0.4]
      anchored.exact = {
        world,
        elbowDirection: new Vector3(...elbow).applyQuaternion(
          torsoPivot.getWorldQuaternion(new Quaternion()),
        ),
      }
    }
    // A later target for the same arm overwrites an earlier one.
    rig.actionArmTargets[limbKey(target.owner, target.side)] = anchored
  }
}

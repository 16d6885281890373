import { Euler, MathUtils, Quaternion, Vector3 } from 'three'
import type { Figure } from '@/pose/engine/figures/figure'
import { partnerOf } from '@/pose/engine/figures/person'
import type { ActionLookAt } from '@/pose/engine/layout/action-records'
import type { HeadEdit } from '@/pose/engine/layout/pose-rig'
import type { PoseState } from '@/pose/engine/layout/pose-state'
import { isOfficialSelfie } from '@/pose/engine/official/selfie-variants'

const FACE = [0, 0.105, 0.06] as const
const CHEST = [0, 0.12, 0] as const
const AXIS_X = new Vector3(1, 0, 0)
/** Who takes a selfie holds the chin a little lower. */
const SELFIE_CHIN = 0.055

function editedTurn({ userData: { head } }: Figure, { yaw, pitch, roll, lookBase }: HeadEdit): Quaternion {
  const turn = head.userData.baseQuaternion.clone()
  if (lookBase) turn.multiply(lookBase)
  return turn.multiply(new Quaternion().setFromEuler(new Euler(pitch, yaw, roll, 'YXZ')))
}

/** As far as a neck turns; further down or up the head would leave it. */
const MAX_YAW = Math.PI / 2 - 0.035
const MAX_PITCH = 0.65

/** The head's turn, within the body, that lets the face look at a point. */
function turnTowards({ userData: { head, headAnchor } }: Figure, point: Vector3): Quaternion {
  const torso = head.parent!
  const center = torso.worldToLocal(headAnchor.getWorldPosition(new Vector3()))
  const { x, y, z } = torso.worldToLocal(point.clone()).sub(center)
  const yaw = MathUtils.clamp(Math.atan2(x, z), -MAX_YAW, MAX_YAW)
  const pitch = MathUtils.clamp(Math.atan2(-y, Math.hypot(x, z)), -MAX_PITCH, MAX_PITCH)
  return new Quaternion().setFromEuler(new Euler(pitch, yaw, 0, 'YXZ'))
}

function lookedAt(look: ActionLookAt, partner: Figure, { pair }: PoseState): Vector3 {
  if ('point' in look) return pair.localToWorld(new Vector3(...look.point))
  const { head, poseRig } = partner.userData
  return look.target === 'partnerFace'
    ? head.localToWorld(new Vector3(...(look.offset ?? FACE)))
    : poseRig.torsoPivot.localToWorld(new Vector3(...(look.offset ?? CHEST)))
}

/**
 * Turns the heads to what the action has them look at, else towards `gazePoint` by `weight`. A head that was
 * turned by hand stays.
 */
export function aimHeads(state: PoseState, gazePoint: Vector3, weight: number): void {
  const { rig } = state
  for (const figure of [state.personA, state.personB]) {
    const { id, head } = figure.userData
    const edit = rig.headEdits[id]
    head.quaternion.copy(editedTurn(figure, edit))
    if (edit.manual) continue
    const look = rig.actionLookAt?.[id]
    if (look) {
      const partner = partnerOf(id) === 'A' ? state.personA : state.personB
      head.quaternion.slerp(turnTowards(figure, lookedAt(look, partner, state)), look.weight ?? 0.9)
    } else if (weight > 0.001) {
      head.quaternion.slerp(turnTowards(figure, gazePoint), weight)
      if (isOfficialSelfie(rig.actionId)) {
        head.quaternion.multiply(new Quaternion().setFromAxisAngle(AXIS_X, SELFIE_CHIN))
      }
    }
  }
  for (const { userData } of [state.personA, state.personB]) userData.head.updateMatrixWorld(true)
}

import { Euler, MathUtils } from 'three'
import { figureOf } from '../figure-of'
import type { Posing } from '../posing'
import type { DragStep, Held } from './drag'
import type { Pointer } from './pointer'

const MAX_YAW = Math.PI / 2 - 0.035
const MAX_PITCH = 0.22

/** The head turns from where it looks now; each frame applies it, without a solve. */
export function dragHead({ stage }: Posing, { owner }: Held, from: Pointer): DragStep {
  const { pose, gazeWeight } = stage
  const { rig } = pose
  const { head } = figureOf(pose, owner).userData
  const edit = rig.headEdits[owner]
  const isGazing = gazeWeight > 0.001
  if (!edit.manual && (isGazing || rig.actionLookAt?.[owner])) {
    const turn = head.userData.baseQuaternion.clone().invert().multiply(head.quaternion)
    if (isGazing) {
      const { x: pitch, y: yaw, z: roll } = new Euler().setFromQuaternion(turn, 'YXZ')
      Object.assign(edit, { pitch, yaw, roll, lookBase: null })
    } else Object.assign(edit, { pitch: 0, yaw: 0, roll: 0, lookBase: turn })
    edit.manual = true
  }
  const { yaw, pitch } = edit
  return ({ clientX, clientY }) => {
    edit.yaw = MathUtils.clamp(yaw + 0.006 * (clientX - from.clientX), -MAX_YAW, MAX_YAW)
    // A head that looks up or down further than a finger may turn it doesn't jump.
    edit.pitch = MathUtils.clamp(
      pitch + 0.005 * (clientY - from.clientY),
      Math.min(-MAX_PITCH, pitch),
      Math.max(MAX_PITCH, pitch),
    )
  }
}

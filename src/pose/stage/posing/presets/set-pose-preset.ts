import { emptyHands } from '../../../engine/layout/pose-rig'
import { isOfficialKiss } from '../../../engine/official/kiss-variants'
import { isOfficialSelfie } from '../../../engine/official/selfie-variants'
import { solvePose } from '../../../engine/solve/solve-pose'
import { fitOrbitDefault } from '../../cameras/orbit-framing'
import { poseChanged } from '../../people/pose-changed'
import { useScene } from '../../scene/use-scene'
import type { Posing } from '../posing'
import { clearUserHandProps, hasUserProps, holdUserProps } from '../props/user-hand-props'
import { resetPoseRig } from './apply-action'
import { applyPreset, endMoves } from './apply-preset'

/** Lets the couple do another action; what the user put into their hands is gone with the old one. */
export function setPosePreset(posing: Posing, id: string, { keepCamera = false } = {}): boolean {
  const hasOwnCamera = isOfficialSelfie(id) || isOfficialKiss(id)
  if (!applyPreset(posing, id, { keepCamera: keepCamera && !hasOwnCamera })) return false
  clearUserHandProps(posing)
  posing.parasolRaises = {}
  return true
}

/** The same action for other heights; the user's things stay in the hands. */
export function reapplyAction(posing: Posing): void {
  const { actionId } = posing.stage.pose.rig
  if (actionId && applyPreset(posing, actionId, { keepCamera: true }) && hasUserProps(posing))
    holdUserProps(posing)
}

/** Everything done by hand is gone. */
export function resetEditor(posing: Posing): void {
  const { stage } = posing
  const { rig } = stage.pose
  const current = rig.posePresetId ?? rig.actionId
  if (current && setPosePreset(posing, current)) return
  clearUserHandProps(posing)
  posing.parasolRaises = {}
  posing.drag = null
  endMoves(posing)
  resetPoseRig(rig)
  rig.handProps = emptyHands()
  rig.skipCrossArmClearance = false
  useScene(stage, 'studio')
  solvePose(stage.pose)
  fitOrbitDefault(stage)
  poseChanged(stage)
}

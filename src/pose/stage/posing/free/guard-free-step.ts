import { solvePose } from '../../../engine/solve/solve-pose'
import { poseChanged } from '../../people/pose-changed'
import type { Stage } from '../../stage'
import { tellPage } from '../../tell-page'
import { copyEdit, restoreEdit, type RigEdit } from '../rig-edit'
import { contactGotWorse, measureFreeContact } from './measure-free-contact'

/** Brings the couple back to how it stood. */
export function putBack(stage: Stage, edit: RigEdit): void {
  restoreEdit(stage.pose.rig, edit)
  solvePose(stage.pose)
  poseChanged(stage)
}

/** Takes a step of a drag back when it drives a body into the other one or into the floor. */
export function guardFreeStep(stage: Stage, step: () => void): void {
  const { pose } = stage
  const edit = copyEdit(pose.rig)
  const before = measureFreeContact(pose)
  step()
  if (!contactGotWorse(before, measureFreeContact(pose))) return
  putBack(stage, edit)
  tellPage(stage, 'free-blocked')
}

/*
 * Builds a selfie pose from rest in two solves: the first gives a posed couple, on which the head
 * spacing and then the phone arm are worked out, and the second brings those changes into the
 * figures.
 */
import type { SelfieVariant } from '@/pose/engine/layout/pose-rig'
import { pairDistance } from '@/pose/engine/layout/pair-distance'
import type { PoseState } from '@/pose/engine/layout/pose-state'
import { fitSelfieHeadSpacing } from '@/pose/engine/official/fit-selfie-heads'
import { constructSelfiePhoneArm } from '@/pose/engine/official/selfie-arm'
import { applyOfficialSelfie } from '@/pose/engine/official/selfie-stance'
import { solvePose } from '@/pose/engine/solve/solve-pose'
import { resetPoseRig } from './apply-action'

/** The two take an official selfie, in the studio. */
export function applySelfie(state: PoseState, variant: SelfieVariant): void {
  // Clears what the pose before left in the rig, so the variant starts from neutral values.
  resetPoseRig(state.rig)
  applyOfficialSelfie(state, pairDistance(state.heightA, state.heightB), variant)
  solvePose(state)
  fitSelfieHeadSpacing(state)
  constructSelfiePhoneArm(state)
  solvePose(state)
}

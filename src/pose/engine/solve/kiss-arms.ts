import { solveKissArms } from '../official/solve-kiss-arms'
import type { ArmPassInput } from './arm-pass-input'

/** Before the arms: lays those of a couple that kisses around each other. */
export function prepareKissArms({ personA, personB, rig }: ArmPassInput): void {
  const kiss = rig.officialKiss
  if (!kiss?.armsLive || kiss.poseId !== rig.actionId) return
  try {
    const { arms, report } = solveKissArms(personA, personB, kiss)
    rig.constructedArms = arms
    kiss.wrapArms = report
  } catch (error) {
    console.warn('[cw-pose] the arms of the kiss hang', error)
    rig.constructedArms = {}
    kiss.wrapArms = {}
  }
}

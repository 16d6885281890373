import { PERSON_IDS, type PersonId, type Side, SIDES } from '../../../engine/figures/person'
import { emptyHands } from '../../../engine/layout/pose-rig'
import { getPropDefinition } from '../../../engine/props/hand-props'
import type { PropId } from '../../../engine/props/prop-ids'
import { solvePose } from '../../../engine/solve/solve-pose'
import { poseChanged } from '../../people/pose-changed'
import type { PropChoice } from '../../pose-stage-api'
import type { Posing } from '../posing'
import { occupiedHands } from './occupied-hands'
import { lowerParasolArms, raiseParasolArms } from './parasol-arms'

/** Lets the couple hold what the user chose, wherever the action leaves a hand free. */
export function holdUserProps(posing: Posing): void {
  const { stage, userHandProps } = posing
  const { rig } = stage.pose
  const occupied = occupiedHands(stage.pose)
  lowerParasolArms(posing)
  raiseParasolArms(posing, occupied)
  for (const person of PERSON_IDS) {
    for (const side of SIDES)
      rig.handProps[person][side] = occupied[person][side] ?? userHandProps[person][side]
  }
  solvePose(stage.pose)
  poseChanged(stage)
}

export const hasUserProps = ({ userHandProps }: Posing): boolean =>
  PERSON_IDS.some((person) => SIDES.some((side) => userHandProps[person][side] !== null))

/** What the hands hold stays in them until the couple is posed anew. */
export function clearUserHandProps(posing: Posing): void {
  posing.userHandProps = emptyHands()
}

/** False when the action needs that hand, or when there is no such thing. */
export function setHandProp(posing: Posing, person: PersonId, side: Side, choice: PropChoice): boolean {
  const prop: PropId | null = !choice || choice === 'none' ? null : choice
  const owner = person === 'A' ? 'A' : 'B'
  const hand = side === 'left' ? 'left' : 'right'
  if (occupiedHands(posing.stage.pose)[owner][hand] || (prop && !getPropDefinition(prop))) return false
  posing.userHandProps[owner][hand] = prop
  holdUserProps(posing)
  return true
}

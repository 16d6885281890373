/*
 * Runs free posing: starting it, starting over, changing one person's stance and lifting somebody.
 * The changes go through the free pose and its preset or straight into the rig, and then contact
 * is measured against what it was before. A change that makes contact worse is undone from a copy
 * of the rig, so a refusal leaves the couple as it stood. Each call answers with a FreeStep that
 * holds the current free pose.
 */
import { Vector3 } from 'three'
import {
  FREE_STANCES,
  type FreeStance,
  getFreePose,
  resetFreePose,
  setFreePose,
} from '../../../engine/actions/free-pose'
import { HIP_POINT } from '../../../engine/actions/body-frame'
import { partnerOf, PERSON_IDS, type PersonId } from '../../../engine/figures/person'
import { LAYOUT_YAW_BIAS } from '../../../engine/layout/place-pair'
import { solvePose } from '../../../engine/solve/solve-pose'
import { resetOrbitCamera } from '../../cameras/orbit-framing'
import { poseChanged } from '../../people/pose-changed'
import type { FreeStep } from '../../pose-stage-api'
import type { Stage } from '../../stage'
import { figureOf } from '../figure-of'
import type { Posing } from '../posing'
import { applyPreset } from '../presets/apply-preset'
import { setPosePreset } from '../presets/set-pose-preset'
import { holdUserProps } from '../props/user-hand-props'
import { copyEdit, restorePerson } from '../rig-edit'
import { putBack } from './guard-free-step'
import { FREE_MODE, isFreeMode } from './is-free-mode'
import { contactGotWorse, measureFreeContact, pairGotWorse } from './measure-free-contact'

const done = (): FreeStep => ({ ok: true, reason: null, pose: getFreePose() })
const refused = (reason: 'not-free' | 'apply' | 'contact'): FreeStep => ({
  ok: false,
  reason,
  pose: getFreePose(),
})

/** Moves and turns by hand outlive a new stance. */
function readFreePose({ pose }: Stage): void {
  for (const person of PERSON_IDS) {
    const { bodyRoot } = figureOf(pose, person).userData.poseRig
    const { stance } = getFreePose()[person]
    // Who stands is placed by the feet, everybody else by the hip, which lies a little before them.
    const place = new Vector3(0, 0, stance === 'stand' ? 0 : HIP_POINT.z)
    const { x, z } = pose.pair.worldToLocal(bodyRoot.localToWorld(place))
    // The yaw kept for somebody lying is half a turn less than that of the body: a turn of π is
    // stored as 0 for lying, and as π for the other stances.
    const turn = pose.rig.manualBody[person].rotationY + LAYOUT_YAW_BIAS[person]
    setFreePose(person, { x, z, yaw: turn - (stance === 'lie' ? Math.PI : 0) })
  }
}

export function startFreeMode(posing: Posing, stance: FreeStance = 'stand'): FreeStep {
  resetFreePose()
  for (const person of PERSON_IDS)
    setFreePose(person, { stance: FREE_STANCES.includes(stance) ? stance : 'stand' })
  return setPosePreset(posing, FREE_MODE) ? done() : refused('apply')
}

export function resetFreeMode(posing: Posing): FreeStep {
  resetFreePose()
  return setPosePreset(posing, FREE_MODE) ? done() : refused('apply')
}

/** Lets one person stand, sit, kneel or lie where they are; the other stays as they are. */
export function setFreeStance(posing: Posing, person: PersonId, stance: FreeStance): FreeStep {
  const { stage } = posing
  const { pose } = stage
  if (!isFreeMode(stage)) return refused('not-free')
  // Has to come before the stance changes, since the old stance decides which point of the body is
  // read and whether half a turn comes off.
  readFreePose(stage)
  const before = getFreePose()[person].stance
  if (before === stance) return done()
  const wasEdited = stage.userEdited
  const edit = copyEdit(pose.rig)
  const contact = measureFreeContact(pose)
  // The order matters: the old stance goes back first, so that the preset is applied for it, and
  // the copied edit is then laid over the result.
  const giveUp = (reason: 'apply' | 'contact'): FreeStep => {
    setFreePose(person, { stance: before })
    applyPreset(posing, FREE_MODE, { keepCamera: true })
    putBack(stage, edit)
    stage.userEdited = wasEdited
    return refused(reason)
  }

  setFreePose(person, { stance })
  if (!applyPreset(posing, FREE_MODE, { keepCamera: true })) return giveUp('apply')
  // Applying the preset affects the whole rig, so the partner gets the earlier edit back while the
  // person with the new stance keeps what the preset gave.
  restorePerson(pose.rig, edit, partnerOf(person))
  holdUserProps(posing)
  // Only the gap between the two can refuse a stance; depth in the floor isn't looked at here.
  if (pairGotWorse(contact, measureFreeContact(pose))) return giveUp('contact')
  stage.userEdited = true
  if (stage.view === 'orbit') resetOrbitCamera(stage, 'action')
  return done()
}

const SMALLEST_LIFT = 0.002

/** Raises or lowers somebody, as far as nothing meets. */
export function nudgeFreeLift({ stage }: Posing, person: PersonId, delta: number): FreeStep {
  const { pose } = stage
  if (!isFreeMode(stage)) return refused('not-free')
  stage.liftAnimations[person] = null
  const edit = copyEdit(pose.rig)
  const before = measureFreeContact(pose)
  // Halves the step until one fits: 0.01 tries 0.01, 0.005 and 0.0025, then gives up, as 0.00125
  // is below the smallest lift. Each try starts from the copied lift, not from the try before. A
  // delta smaller than the limit, 0 included, is refused without a try.
  for (let step = delta; Math.abs(step) >= SMALLEST_LIFT; step /= 2) {
    pose.rig.manualBody[person].liftY = edit.manualBody[person].liftY + step
    solvePose(pose)
    poseChanged(stage)
    if (!contactGotWorse(before, measureFreeContact(pose))) {
      stage.userEdited = true
      return done()
    }
    putBack(stage, edit)
  }
  return refused('contact')
}

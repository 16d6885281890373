/*
 * Overwrites an applied action's rig values with a recipe's exact ones; parts that the recipe
 * omits mostly stay, and the caller has to solve again.
 */
import type { PoseRecipe } from '@/pose/engine/actions/action-types'
import { PERSON_IDS, SIDES } from '@/pose/engine/figures/person'
import type { PoseRig } from '@/pose/engine/layout/pose-rig'

/** Lays a pose's exact values over what the action has written. */
export function applyRecipe(rig: PoseRig, recipe: PoseRecipe): void {
  for (const person of PERSON_IDS) {
    Object.assign(rig.manualBody[person], recipe.manualBody?.[person])
    Object.assign(rig.headEdits[person], recipe.headEdits?.[person])
    Object.assign(rig.offsets[person], recipe.offsets?.[person])
    // Hands are the exception: one that the recipe doesn't name is emptied.
    for (const side of SIDES) rig.handProps[person][side] = recipe.handProps?.[person]?.[side] ?? null
  }
  Object.assign(rig.legTargets, recipe.legTargets)
  Object.assign(rig.armTargets, recipe.armTargets)
  Object.assign(rig.armElbowTargets, recipe.armElbowTargets)
  // Arm targets and contacts left from the solve before are dropped, so they don't compete with
  // the recipe's.
  rig.actionArmTargets = {}
  rig.contactArmTargets = {}
  rig.handContact = null
  rig.contactTargetPoint = null
  rig.manualOverlap = recipe.manualOverlap ?? false
}

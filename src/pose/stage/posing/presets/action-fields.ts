/*
 * Translates an action's description into rig values without solving anything. `layOutStance` sets
 * the two on their sides at the right distance, then `applyActionFields` writes body, head,
 * placement, legs, props and the settings for the whole pair. Later writes win, so a placement
 * overrides both the stance and the action's body values. Positions in the rig are offsets from
 * where the layout puts each person, which is why absolute coordinates are converted.
 */
import type { ActionDefinition, ActionLegTarget, ActionLegs } from '@/pose/engine/actions/action-types'
import { limbKey, PERSON_IDS, SIDES, type PersonId } from '@/pose/engine/figures/person'
import type { Triple } from '@/pose/engine/geometry/triple'
import { emptyHands, type LegTarget, type PoseRig } from '@/pose/engine/layout/pose-rig'
import { getPropDefinition } from '@/pose/engine/props/hand-props'

const OWN_SIDE = { A: 'left', B: 'right' } as const
/** Where the layout puts the two before their offsets. */
const BASE_SIGN = { A: -1, B: 1 } as const
const BASE_Z = 0.005

/** Who stands where. `separation` is how far apart these two stand at rest. */
export function layOutStance(
  rig: PoseRig,
  { roles, stance }: Pick<ActionDefinition, 'roles' | 'stance'>,
  separation: number,
): void {
  const { primary, secondary } = roles
  const span = stance.span ?? separation
  // A span wider than the separation gives 0 here, so the offsets don't push the two apart.
  const closer = Math.max(0, (separation - span) / 2)
  const mirrored = stance.primarySide !== OWN_SIDE[primary]
  // With a separation of 0.7 and a span of 0.6, `closer` is 0.05. A starts at -0.35 and gets 0.05
  // to stand at -0.3, or 0.65 when mirrored to stand at 0.3; B gets the opposite.
  const x = mirrored ? separation - closer : closer
  rig.offsets.A.x = x
  rig.offsets.B.x = -x
  rig.offsets[primary].z = stance.primaryZ ?? rig.offsets[primary].z
  rig.offsets[secondary].z = stance.secondaryZ ?? rig.offsets[secondary].z
  rig.manualBody[primary].rotationY = stance.primaryYaw ?? rig.manualBody[primary].rotationY
  rig.manualBody[secondary].rotationY = stance.secondaryYaw ?? rig.manualBody[secondary].rotationY
  rig.minimumPairDistanceOverride = span
}

function placePerson(
  rig: PoseRig,
  person: PersonId,
  placement: ActionDefinition['placement'][PersonId],
  separation: number,
): void {
  if (!placement) return
  const { x, y, z, yaw = 0, pitch = 0, roll = 0 } = placement
  // For B at x 0.2 and a separation of 0.7 the offset is 0.2 - 0.35 = -0.15. A missing coordinate
  // isn't finite and leaves the rig's value alone.
  if (Number.isFinite(x)) rig.offsets[person].x = x! - (BASE_SIGN[person] * separation) / 2
  if (Number.isFinite(z)) rig.offsets[person].z = z! - BASE_SIGN[person] * BASE_Z
  const body = rig.manualBody[person]
  if (Number.isFinite(y)) body.liftY = y!
  // Unlike the coordinates, angles that the placement leaves out are written as 0.
  Object.assign(body, { rotationY: yaw, rootPitch: pitch, rootRoll: roll })
}

const isTriple = (value: ActionLegTarget | Triple): value is Triple => Array.isArray(value)

function legTarget(value: ActionLegTarget | Triple): LegTarget {
  // A bare triple has no `ground`, so it becomes a target with `grounded: false` and no bend.
  const { point, bend, ground, footPitch }: ActionLegTarget = isTriple(value) ? { point: value } : value
  const [x, y, z] = point
  return {
    x,
    y,
    z,
    bend: bend ?? null,
    ...(ground !== true && { grounded: false }),
    ...(footPitch !== undefined && { footPitch }),
  }
}

function setLegs(rig: PoseRig, person: PersonId, legs: ActionLegs | undefined): void {
  for (const side of SIDES) {
    const target = legs?.[side]
    // `undefined` leaves the leg as it is, while `null` is written and clears its target.
    if (target !== undefined) rig.legTargets[limbKey(person, side)] = target && legTarget(target)
  }
}

/** Hands that the action doesn't name keep what they hold; there is only one phone. */
function fillHands(rig: PoseRig, handProps: ActionDefinition['handProps']): void {
  for (const person of PERSON_IDS) {
    for (const side of SIDES) {
      const prop = handProps[person]?.[side]
      if (prop === undefined) continue
      // This also empties hands that the loop has filled before; those that come later are still
      // filled.
      if (prop === 'phone') rig.handProps = emptyHands()
      // A prop without a definition leaves the hand empty.
      rig.handProps[person][side] = getPropDefinition(prop) ? prop : null
    }
  }
}

/** Writes what the action says into the rig, all but its hands, which are solved. */
export function applyActionFields(rig: PoseRig, action: ActionDefinition, separation: number): void {
  for (const person of PERSON_IDS) {
    Object.assign(rig.manualBody[person], action.body[person])
    Object.assign(rig.headEdits[person], action.head[person])
    placePerson(rig, person, action.placement[person], separation)
    setLegs(rig, person, action.legTargets[person])
  }
  fillHands(rig, action.handProps)
  // Supports, camera and look-at are shared with the action itself; the policy, accessories and
  // reach scale below are copies.
  rig.actionSupports = action.supports
  rig.actionCamera = action.camera
  rig.actionLookAt = action.lookAt
  rig.eyeView = action.eyeView ?? null
  rig.collisionPolicy = { ...action.collision }
  rig.actionAccessories = [...action.accessories]
  rig.armReachScale = { ...action.armReachScale }
  for (const { owner, side, point } of action.armElbowTargets) {
    const [x, y, z] = point
    rig.armElbowTargets[limbKey(owner, side)] = { x, y, z }
  }
}

/*
 * Checks an action definition of unknown type and hands the same object back, now typed, without
 * copying it or filling in defaults. The main function tests identity, solver and scene first,
 * then passes single fields to small checkers, and the arm rules live in their own module. The id
 * leads nearly all messages, so it is checked early. The scene decides which anchor names supports
 * and arm targets may use.
 */
import { PERSON_IDS, SIDES } from '../figures/person'
import { isSceneId, SCENE_ANCHOR_NAMES } from '../scenes/scene-ids'
import type { ActionDefinition } from './action-types'
import { ACTION_SOLVERS, COLLISION_BODY_MODES, SUPPORT_KINDS } from './action-vocabulary'
import {
  assertAction,
  fieldsOf,
  isAbsentOr,
  isFields,
  isNumber,
  isFlag,
  isNumberList,
  isOneOf,
  isPoint,
  isText,
} from './checks'
import { checkArmTargets, checkElbowTargets } from './validate-arms'

const SCHEMA_VERSION = 2
const PLACEMENT_FIELDS = ['x', 'y', 'z', 'yaw', 'pitch', 'roll']

/** The first thing that is wrong ends the check with an error that names it. */
export function validateActionDefinition(definition: unknown): ActionDefinition {
  // Nothing is known about the input yet, so it is read as a record of unknown fields, and the
  // version is settled before other fields are interpreted.
  const action = fieldsOf(definition)
  assertAction(action.version === SCHEMA_VERSION, 'unsupported schema version')
  assertAction(isText(action.id), 'id is required')
  const { id } = action
  assertAction(isText(action.label), `${id} label is required`)
  assertAction(isOneOf(ACTION_SOLVERS, action.solver), `${id} has unknown solver`)
  assertAction(isSceneId(action.scene), `${id} has unknown scene`)
  // This lookup relies on the scene check above, which narrows the value to a known key of the
  // table.
  const anchors = SCENE_ANCHOR_NAMES[action.scene]
  // Arm targets are required, even if the list is empty, and checkArmTargets below calls map on
  // them directly.
  assertAction(Array.isArray(action.armTargets), `${id} armTargets must be an array`)

  checkPlacement(id, action.placement)
  checkSupports(id, action.supports, anchors)
  checkLegTargets(id, action.legTargets)
  checkPeopleAndSides(id, 'handProps', action.handProps)
  checkCamera(id, action.camera)
  checkCollision(id, action.collision)
  for (const flag of ['manualOverlap', 'lookAtPhone'])
    assertAction(isAbsentOr(action[flag], isFlag), `${id} ${flag} must be a boolean`)
  checkArmReach(id, action.armReachScale)
  checkSafety(id, action.safety)
  // Null and undefined both pass here; any other value is refused.
  assertAction((action.handContact ?? null) === null, `${id} handContact is no longer supported`)
  assertAction(isAbsentOr(action.accessories, isAccessoryList), `${id} accessories`)
  assertAction(
    isAbsentOr(action.compose, (it) => typeof it === 'function'),
    `${id} compose must be a function`,
  )
  assertAction((action.eyeView ?? null) === null || isOneOf(PERSON_IDS, action.eyeView), `${id} eyeView`)
  checkArmTargets(id, action.armTargets, anchors)
  checkElbowTargets(id, action.armElbowTargets)
  return definition as ActionDefinition
}

/** The entries of a record that each belong to one of the two people. */
function entriesOfPeople(id: string, field: string, value: unknown): [string, unknown][] {
  // A field left out yields no entries, so the callers' loops simply do nothing. One person may
  // also be missing, since only the keys present are checked.
  if (value === undefined) return []
  assertAction(isFields(value), `${id} ${field} must be an object`)
  return Object.entries(value).map(([owner, entry]) => {
    assertAction(isOneOf(PERSON_IDS, owner), `${id} ${field} owner`)
    return [owner, entry]
  })
}

/**
 * Placement may be partial: a person can give just x and yaw, but what is given has to be a
 * number.
 */
function checkPlacement(id: string, placement: unknown): void {
  for (const [owner, place] of entriesOfPeople(id, 'placement', placement)) {
    assertAction(isFields(place), `${id} placement ${owner} must be an object`)
    for (const field of PLACEMENT_FIELDS)
      assertAction(isAbsentOr(place[field], isNumber), `${id} placement ${owner}.${field}`)
  }
}

function checkSupports(id: string, supports: unknown, anchors: readonly string[]): void {
  if (supports === undefined) return
  assertAction(Array.isArray(supports), `${id} supports must be an array`)
  supports.map(fieldsOf).forEach((support, n) => {
    assertAction(isOneOf(PERSON_IDS, support.person), `${id} support ${n} person`)
    assertAction(isOneOf(SUPPORT_KINDS, support.kind), `${id} support ${n} kind`)
    // Only a support of kind 'scene' needs an anchor, and it must be one that the action's own
    // scene offers. For a kind such as 'floor' the anchor isn't looked at.
    const isAnchored = support.kind !== 'scene' || isOneOf(anchors, support.anchor)
    assertAction(isAnchored, `${id} support ${n} scene anchor`)
  })
}

/**
 * Walks a record of person, then side, then value. Without checkSide only the owners and sides are
 * checked, as for handProps; legTargets passes a callback that looks at the values too.
 */
function checkPeopleAndSides(
  id: string,
  field: string,
  value: unknown,
  checkSide?: (owner: string, side: string, value: unknown) => void,
): void {
  for (const [owner, sides] of entriesOfPeople(id, field, value)) {
    assertAction(isFields(sides), `${id} ${field} ${owner} must be an object`)
    for (const [side, entry] of Object.entries(sides)) {
      assertAction(isOneOf(SIDES, side), `${id} ${field} ${owner} side`)
      checkSide?.(owner, side, entry)
    }
  }
}

function checkLegTargets(id: string, legTargets: unknown): void {
  checkPeopleAndSides(id, 'legTargets', legTargets, (owner, side, target) => {
    // A leg target comes in three forms: null, a bare point, or an object with a point and an
    // optional bend. The first two are complete here.
    if (target === null || isPoint(target)) return
    const detail = `${id} legTargets ${owner}.${side} is invalid`
    const { point, bend } = fieldsOf(target)
    assertAction(isPoint(point), detail)
    if (bend === undefined) return
    assertAction(isPoint(bend), `${detail} bend`)
    // The bend is a direction, so it needs a length. [0, 0, 0] fails, while [0, 1, 0] has length 1
    // and passes.
    assertAction(Math.hypot(...bend) > 1e-6, `${detail} bend must not be zero`)
  })
}

function checkCamera(id: string, camera: unknown): void {
  if (camera === undefined || camera === null) return
  assertAction(isFields(camera), `${id} camera must be an object`)
  const { direction, distanceScale, targetLift, targetOffset } = camera
  // Once a camera is given its direction is required, whereas scale, lift and offset may be left
  // out. A distanceScale of 0 fails, as it has to be above 0.
  assertAction(isPoint(direction), `${id} camera.direction must have three numbers`)
  assertAction(
    isAbsentOr(distanceScale, (scale) => isNumber(scale) && scale > 0),
    `${id} camera.distanceScale`,
  )
  assertAction(isAbsentOr(targetLift, isNumber), `${id} camera.targetLift`)
  assertAction(isAbsentOr(targetOffset, isPoint), `${id} camera.targetOffset must have three numbers`)
}

function checkCollision(id: string, collision: unknown): void {
  if (collision === undefined) return
  assertAction(isFields(collision), `${id} collision must be an object`)
  assertAction(isOneOf(COLLISION_BODY_MODES, collision.body), `${id} collision body mode`)
  // Zero is a valid clearance, and scene presets use it by default; only negative values are
  // refused.
  assertAction(isNumber(collision.clearance) && collision.clearance >= 0, `${id} collision clearance`)
}

function checkArmReach(id: string, armReachScale: unknown): void {
  for (const [owner, scale] of entriesOfPeople(id, 'armReachScale', armReachScale)) {
    // Both limits are included, so 0.8 and 1.5 pass and 1.6 fails.
    const isInRange = isNumber(scale) && scale >= 0.8 && scale <= 1.5
    assertAction(isInRange, `${id} armReachScale ${owner} must be between 0.8 and 1.5`)
  }
}

function checkSafety(id: string, safety: unknown): void {
  if (safety === undefined) return
  assertAction(isFields(safety), `${id} safety must be an object`)
  // requireClear is the one field that must be present once safety is given.
  assertAction(isFlag(safety.requireClear), `${id} safety.requireClear`)
  assertAction(isAbsentOr(safety.tryHandAlternatives, isFlag), `${id} safety.tryHandAlternatives`)
  for (const field of ['yawOffsets', 'contactDepthOffsets'])
    assertAction(isAbsentOr(safety[field], isNumberList), `${id} safety.${field}`)
}

/**
 * An empty list passes, and of an entry only the type is checked, as text and not against a list
 * of known names.
 */
const isAccessoryList = (value: unknown): boolean =>
  Array.isArray(value) && value.every((entry: unknown) => isText(fieldsOf(entry).type))

/*
 * Checks the lists that lead arms and elbows, and stops at the first entry that breaks a rule.
 * Owner and side are checked before limbKey joins them into a key, and a set of those keys finds a
 * limb that is listed twice. Arms and elbows keep separate sets, so one arm may have both a hand
 * target and an elbow target.
 */
import { PERSON_IDS, SIDES, limbKey, type PersonId, type Side } from '../figures/person'
import { ARM_TARGET_KINDS } from './action-vocabulary'
import { assertAction, fieldsOf, isAbsentOr, isOneOf, isPoint, type Fields } from './checks'

const isArmOwner = (value: unknown): value is PersonId => isOneOf(PERSON_IDS, value)
const isArmSide = (value: unknown): value is Side => isOneOf(SIDES, value)

/** Each arm may be led once. */
export function checkArmTargets(id: string, targets: unknown[], anchors: readonly string[]): void {
  const seen = new Set<string>()
  targets.map(fieldsOf).forEach((target, i) => {
    const arm = `${id} arm ${i}`
    const { owner, side, kind } = target
    assertAction(isArmOwner(owner), `${arm} owner`)
    assertAction(isArmSide(side), `${arm} side`)
    assertAction(isOneOf(ARM_TARGET_KINDS, kind), `${arm} target kind`)
    const key = limbKey(owner, side)
    // Two entries for A's left arm give the same key, so the second one fails, whatever its kind
    // or point.
    assertAction(!seen.has(key), `${id} duplicates arm ${key}`)
    seen.add(key)
    // A scene target is tied to a named anchor with an optional offset; the other kinds need a
    // point of their own.
    if (kind === 'scene') checkSceneTarget(arm, target, anchors)
    else checkBodyTarget(arm, target)
  })
}

function checkSceneTarget(arm: string, { anchor, offset }: Fields, anchors: readonly string[]): void {
  assertAction(isOneOf(anchors, anchor), `${arm} scene anchor`)
  assertAction(isAbsentOr(offset, isPoint), `${arm} offset must have three numbers`)
}

function checkBodyTarget(arm: string, { kind, person, point }: Fields): void {
  // A 'pair' target belongs to neither person, so it alone may leave the person out.
  assertAction(kind === 'pair' || isOneOf(PERSON_IDS, person), `${arm} person`)
  assertAction(isPoint(point), `${arm} point must have three numbers`)
}

export function checkElbowTargets(id: string, targets: unknown): void {
  // Unlike many optional fields, this list must be there, even when it is empty.
  assertAction(Array.isArray(targets), `${id} armElbowTargets must be an array`)
  const seen = new Set<string>()
  targets.map(fieldsOf).forEach(({ owner, side, point }, i) => {
    assertAction(isArmOwner(owner), `${id} elbow ${i} owner`)
    assertAction(isArmSide(side), `${id} elbow ${i} side`)
    const key = limbKey(owner, side)
    assertAction(!seen.has(key), `${id} duplicates elbow ${key}`)
    seen.add(key)
    assertAction(isPoint(point), `${id} elbow ${i} point must have three numbers`)
  })
}

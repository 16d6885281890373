/*
 * Finds how two people of given heights stand for a kiss and has solvePose draw the result.
 * Stances are kept by variant and heights, so a combination seen before skips the search. In both
 * cases applyKissStance sets up the rig first; then the search refines it or a stored copy
 * replaces it.
 */
import type { KissRecord } from '../layout/kiss-record'
import { emptyHands, type PoseRig } from '../layout/pose-rig'
import type { PoseState } from '../layout/pose-state'
import { faceDeficit, measureFaceGap } from '../measures/face-gap'
import { applyHeadEdits } from '../measures/kiss-head-aim'
import { applyKissStance } from '../official/kiss-stance'
import { DEFAULT_KISS, getOfficialKissVariant, type KissVariant } from '../official/kiss-variants'
import { solveKissClosure } from '../official/solve-kiss-closure'
import { solvePose } from './solve-pose'

type SolvedStance = Pick<PoseRig, 'offsets' | 'manualBody' | 'headEdits' | 'officialKiss'>

const MAX_STANCES = 64
/** Each search poses the couple many times, and heights come back while somebody tries them out. */
const solvedStances = new Map<string, SolvedStance>()

/**
 * Copied on the way in and on the way out, so later changes to the rig do not reach the stored
 * stance. structuredClone throws on functions, so these fields must stay plain data.
 */
const copyStance = ({ offsets, manualBody, headEdits, officialKiss }: SolvedStance): SolvedStance =>
  structuredClone({ offsets, manualBody, headEdits, officialKiss })

function searchStance(state: PoseState, kiss: KissRecord): void {
  // Read again after the search, so solveKissClosure has to change these two objects in place for
  // the tiptoe values to be the solved ones.
  const { A, B } = state.rig.manualBody
  solveKissClosure(state, kiss)
  kiss.face = measureFaceGap(state)
  kiss.faceDeficit = faceDeficit(kiss.face)
  kiss.tiptoe = { A: A.anklePitch, B: B.anklePitch, liftYA: A.liftY, liftYB: B.liftY }
  // prepareKissArms does nothing without this flag. It is set before the stance is stored, so a
  // known stance brings it along.
  kiss.armsLive = true
}

function solveKiss(state: PoseState, variant: KissVariant): void {
  const { rig, heightA, heightB } = state
  const kiss = applyKissStance(state, variant)
  const key = [variant.id, heightA, heightB].join('|')
  const known = solvedStances.get(key)
  if (known) {
    Object.assign(rig, copyStance(known))
    applyHeadEdits(state)
  } else {
    searchStance(state, kiss)
    // A Map keeps the order of insertion, so the first key is the oldest. Reusing a stance does
    // not renew it.
    const [oldest] = solvedStances.keys()
    if (solvedStances.size >= MAX_STANCES) solvedStances.delete(oldest)
    solvedStances.set(key, copyStance(rig))
  }
  solvePose(state)
}

/** The two kiss, with nothing in their hands. */
export function applyOfficialKissPose(state: PoseState, variant: KissVariant = DEFAULT_KISS): void {
  state.rig.handProps = emptyHands()
  solveKiss(state, variant)
}

/** Heights in centimetres. The kiss goes on, and what the two hold stays in their hands. */
export function setKissHeights(state: PoseState, heightA: number, heightB: number): void {
  // The state holds metres: 165 becomes 1.65, in the key of the stored stance as well.
  state.heightA = heightA / 100
  state.heightB = heightB / 100
  solveKiss(state, getOfficialKissVariant(state.rig.actionId) ?? DEFAULT_KISS)
}

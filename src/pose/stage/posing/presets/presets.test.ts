/*
 * Checks the presets on real pose states, without a stage or a renderer. Selfies are tested
 * through the phone's place and the framing that a camera gets from there, actions through the rig
 * and the distances between the two bodies. Several tests run many presets on one state, so they
 * also cover what one preset leaves behind for the next.
 */
import { PerspectiveCamera, Vector3 } from 'three'
import { expect, it } from 'vitest'
import { findAction, POSE_ACTIONS } from '@/pose/engine/actions/pose-actions'
import { createFigureMaterials } from '@/pose/engine/figures/figure-materials'
import { DEFAULT_POSE_SETTINGS } from '@/pose/engine/figures/proportions'
import type { PoseState } from '@/pose/engine/layout/pose-state'
import { measureFaceGap } from '@/pose/engine/measures/face-gap'
import { headCenter } from '@/pose/engine/measures/head-sphere'
import { RoundedBox } from '@/pose/engine/measures/rounded-box'
import { torsoMesh } from '@/pose/engine/measures/torso-profile'
import { frameOfficialSelfie } from '@/pose/engine/official/frame-selfie'
import { shoulderSpacing } from '@/pose/engine/official/selfie-stance'
import { OFFICIAL_SELFIE_VARIANTS } from '@/pose/engine/official/selfie-variants'
import { buildSceneEnvironment, disposeSceneEnvironment } from '@/pose/engine/scenes/build-scene'
import { createPoseState, solvePose } from '@/pose/engine/solve/solve-pose'
import { applyAction } from './apply-action'
import { applySelfie } from './apply-selfie'

const materials = createFigureMaterials(DEFAULT_POSE_SETTINGS)
const newState = (heightA: number, heightB: number) => createPoseState({ heightA, heightB }, materials)
/**
 * A scene with no anchors and nothing to bump into, for tests that are about the couple alone.
 */
const STUDIO = { anchors: new Map(), colliders: [] }

/**
 * The framing starts from where the phone really ended up, so a wrong arm shows up in the margins
 * too.
 */
function takeSelfie(state: PoseState, id: string) {
  applySelfie(state, OFFICIAL_SELFIE_VARIANTS[id])
  const phone = state.phone!.getWorldPosition(new Vector3())
  const camera = new PerspectiveCamera(90, 9 / 16, 0.05, 50)
  const [headA, headB] = [state.personA, state.personB].map(({ userData }) => userData.head)
  return frameOfficialSelfie(camera, phone, headA, headB)
}

it('takes a selfie of both, with the phone in the outer hand', () => {
  const state = newState(165, 185)
  const frame = takeSelfie(state, 'official-selfie')
  expect(state.phone?.position.distanceTo(new Vector3(-0.48, 1.489, 0.408))).toBeLessThan(0.001)
  // The phone has to be the very object in B's right hand, not a second one like it.
  expect(state.phone).toBe(state.propObjects.bRight)
  expect(frame).toMatchObject({ fov: 90, dollyM: 0, rollDeg: expect.closeTo(8) })
  expect(frame.margins.top).toBeCloseTo(0.258, 2)
})

it.each([
  [150, 195],
  [200, 140],
])('never pushes %i and %i into each other for a selfie, and still shows both', (heightA, heightB) => {
  const state = newState(heightA, heightB)
  for (const id of Object.keys(OFFICIAL_SELFIE_VARIANTS)) {
    const { margins } = takeSelfie(state, id)
    const apart = state.personA.position.distanceTo(state.personB.position)
    // The shoulder spacing depends on both heights; a millimetre is left for rounding.
    expect(apart).toBeGreaterThan(shoulderSpacing(state.heightA, state.heightB) - 0.001)
    // Each edge of the picture is checked by itself, so one head cut off on one side is enough to
    // fail.
    for (const margin of Object.values(margins)) expect(margin).toBeGreaterThan(0.07)
  }
})

it('keeps the phone where a moved elbow leaves the hand', () => {
  const state = newState(165, 185)
  takeSelfie(state, 'official-selfie')
  const { wrist } = state.armStates.bRight!
  // Only the elbow gets a target. The wrist has to come out of the solve within a millimetre of
  // where it was, and the phone within 10 cm of that wrist.
  state.rig.armElbowTargets.bRight = { x: -0.2, y: 0.1, z: 0.1 }
  solvePose(state)
  expect(state.armStates.bRight?.wrist.distanceTo(wrist)).toBeLessThan(0.001)
  expect(state.phone?.position.distanceTo(wrist)).toBeLessThan(0.1)
})

it('lets couples of any height do every action', () => {
  // Refusals are collected instead of failing at the first, so that one run names each refused
  // action with its heights.
  const refused: string[] = []
  for (const [heightA, heightB] of [
    [165, 185],
    [185, 160],
  ]) {
    // One state goes through all the actions, each starting from the rig that the one before it
    // left.
    const state = newState(heightA, heightB)
    for (const action of POSE_ACTIONS) {
      const scene = buildSceneEnvironment(action.scene)
      if (!applyAction(state, action, scene)) refused.push(`${action.id} ${heightA} ${heightB}`)
      disposeSceneEnvironment(scene)
      expect(state.rig.manualBody.A.liftY, action.id).not.toBeNaN()
    }
  }
  expect(refused).toEqual([])
})

it.each([
  [150, 195],
  [172, 172],
  [195, 150],
])('lets %i and %i come close without running into each other', (heightA, heightB) => {
  const state = newState(heightA, heightB)
  for (const name of ['hug-front', 'kabedon', 'cheek-cup', 'chin-lift', 'wedding-kiss', 'bike-kiss']) {
    applyAction(state, findAction(`scene-${name}`)!, STUDIO)
    // Heads and torsos are compared in world space, so the matrices of the whole pair have to be
    // current first.
    state.pair.updateMatrixWorld(true)
    const { gap } = measureFaceGap(state)
    // Faces may overlap by less than 1.5 cm. The two kisses also have to stay below 1.5 cm apart,
    // while the other actions may leave more room.
    expect(gap, name).toBeGreaterThan(-0.015)
    if (name.endsWith('kiss')) expect(gap, name).toBeLessThan(0.015)
    // Both directions are needed: with unequal heights one head can be clear of a torso while the
    // other isn't.
    for (const [one, other] of [
      [state.personA, state.personB],
      [state.personB, state.personA],
    ]) {
      const free = new RoundedBox(torsoMesh(other)!, 0.68).distance(headCenter(one))
      // The distance is taken from the centre of the head, so its radius comes off: 0.179 for a
      // height of 1.95. Up to 3 cm of overlap passes.
      expect(free - 0.092 * one.userData.height, name).toBeGreaterThan(-0.03)
    }
  }
})

it('has one phone only, and leaves the other hands what they hold', () => {
  const state = newState(165, 185)
  state.rig.handProps.A.left = 'phone'
  // Copied without its compose, so that the handProps given in each call are the only ones in
  // play.
  const action = { ...findAction('scene-handhold')!, compose: undefined }
  applyAction(state, { ...action, handProps: { B: { right: 'book' } } }, STUDIO)
  // The action names B's right hand only, so the phone that A held before stays.
  expect(state.rig.handProps).toEqual({ A: { left: 'phone', right: null }, B: { left: null, right: 'book' } })
  applyAction(state, { ...action, handProps: { B: { left: 'phone' } } }, STUDIO)
  // A phone for B takes the one from A, and the book of the action before is gone as well.
  expect(state.rig.handProps).toEqual({ A: { left: null, right: null }, B: { left: 'phone', right: null } })
})

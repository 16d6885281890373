/*
 * These tests drive posing through the `api`, `stage`, `told` and `drag` that `testPosing` hands
 * out, then read both the returned values and the rig behind them. A typical test applies an
 * action, turns edit mode on, drags a handle and compares the rig with a copy taken before. The
 * clock is fake, so a test that changes heights or waits for a movement to end has to advance it
 * before it measures. Refusals are checked from two sides: the answer says no, and the pose is
 * still what it was.
 */
import { Vector3 } from 'three'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { defineAction } from '../../engine/actions/define-action'
import { setQualityRoot } from '../../composer/quality/quality-root'
import { copyEdit } from './rig-edit'
import { testPosing } from './posing-fixture'

/** Both hands through the other's chest: nobody can do that. */
vi.mock(import('../../engine/actions/pose-actions'), async (importOriginal) => {
  // The real module stays in place apart from `findAction`, so every other id still leads to its
  // real action.
  const original = await importOriginal()
  // `requireClear` makes this action fail unless its arms score 0, and the exact point in A's own
  // torso denies them that. It plays in another set than the studio, so refusing it also has to
  // bring the former set back.
  const impossible = defineAction({
    id: 'impossible',
    label: 'x',
    category: 'x',
    solver: 'scenario',
    scene: 'rain',
    safety: { requireClear: true },
    armTargets: [
      { owner: 'A', side: 'left', kind: 'torso', person: 'A', point: [0, 0.1, -0.1], exact: true },
    ],
  })
  return { ...original, findAction: (id) => (id === 'impossible' ? impossible : original.findAction(id)) }
})

// `void` drops what `useFakeTimers` returns, so the hook itself returns nothing to vitest.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  // The clock and the quality root both outlive a single test, so they are put back before the
  // next one.
  vi.useRealTimers()
  setQualityRoot(null)
})

const NO_PROPS = { left: null, right: null }

describe('an action', () => {
  it('that is unknown or impossible leaves everything as it was', () => {
    const { api, stage } = testPosing()
    expect(api.setPosePreset('scene-propose-ring')).toBe(true)
    api.setHandProp('A', 'left', 'bouquet')
    const before = copyEdit(stage.pose.rig)
    // The position is a vector that changes in place; without the clone it would be compared with
    // itself.
    const place = stage.pose.personB.position.clone()
    // The two ids fail at different points: `impossible` is found, tried and taken back, while
    // `nothing` has no action to try.
    for (const id of ['impossible', 'nothing']) {
      expect(api.setPosePreset(id)).toBe(false)
      expect(copyEdit(stage.pose.rig)).toEqual(before)
      expect(stage.pose.personB.position.distanceTo(place)).toBeLessThan(1e-6)
      expect(api.getState()).toMatchObject({
        actionId: 'scene-propose-ring',
        sceneId: 'studio',
        userHandProps: { A: { left: 'bouquet' } },
      })
    }
  })

  it('keeps the heads of a selfie and the mouths of a kiss together at any height', () => {
    const { api } = testPosing()
    api.setPosePreset('official-selfie')
    api.setHeights(185, 165)
    // New heights are given 500 ms of fake time to take effect before anything is measured.
    vi.advanceTimersByTime(500)
    expect(api.measureOfficialKiss()!.headGapM).toBeGreaterThan(0)
    api.setPosePreset('scene-bike-kiss')
    // One pair has A shorter by 60, the other has A taller by 25, so the mouths have to meet in
    // both directions.
    for (const [heightA, heightB] of [
      [140, 200],
      [185, 160],
    ]) {
      api.setHeights(heightA, heightB)
      vi.advanceTimersByTime(500)
      expect(api.measureBikeKissContact()).toMatchObject({ heightA, heightB, goldenLocked: false })
      // The selfie above needs just a gap above zero; a kiss has to stay within 0.011 of zero,
      // whether the heads are apart or overlap.
      expect(Math.abs(api.measureOfficialKiss()!.headGapM)).toBeLessThan(0.011)
    }
  })
})

describe('a finger', () => {
  it.each(['scene-stroll', 'scene-free'])('takes the handle that it touches: %s', (id) => {
    const { api, stage, drag } = testPosing()
    api.setPosePreset(id)
    // Outside edit mode a press on a handle takes nothing.
    expect(drag('aLeft', 0, 0)).toBeNull()
    api.setEditMode(true)
    // A press without any movement is enough to learn which handle is taken. The list is copied
    // before the first press.
    for (const { kind, key } of [...stage.handles.values()].map(({ userData }) => userData)) {
      // A's and B's inner hands may hold each other.
      if (kind !== 'hand') expect(drag(key, 0, 0, { ms: 0 }), key).toBe(kind)
    }
    api.setEditFilter({ persons: ['A'], group: 'legs' })
    // No persons and an unknown group: such a filter must leave the one before it in force, which
    // the four leg handles below prove. The cast gets the wrong name past the type checker.
    api.setEditFilter({ persons: [], group: 'wings' as 'all' })
    // A's head is filtered out here, and pressing where it is must not bring it back.
    drag('aHead', 0, 0)
    const visible = [...stage.handles].filter(([, { visible }]) => visible).map(([key]) => key)
    // Sorted, because the order of the handles in the map doesn't matter here.
    expect(visible.sort()).toEqual(['aFootLeft', 'aFootRight', 'aKneeLeft', 'aKneeRight'])
  })

  it('moves a hand, and only asks what it shall hold when it taps', () => {
    const { api, stage, told, drag } = testPosing()
    api.setPosePreset('scene-hug-front')
    api.setEditMode(true)
    const before = copyEdit(stage.pose.rig)
    // Arm states are in the pair's own space. `localToWorld` writes into its argument, so it gets
    // a clone, and the function looks the arm up anew at each call because solving changes it.
    const wrist = () => stage.pose.pair.localToWorld(stage.pose.armStates.bLeft!.wrist.clone())
    const place = wrist()

    // The same short movement as the tap below, but the browser cancels it, so nobody may be asked
    // about a prop.
    drag('bLeft', 6, -6, { ms: 200, end: 'pointercancel' })
    expect(told.filter((name) => name === 'hand-prop-tap')).toEqual([])
    drag('bLeft', 6, -6, { ms: 200 })
    expect(told.at(-1)).toBe('hand-prop-tap')
    // A tap may change this one flag and nothing else in the edit.
    expect(copyEdit(stage.pose.rig)).toEqual({ ...before, skipCrossArmClearance: false })
    expect(wrist().distanceTo(place)).toBeLessThan(1e-6)
    expect(stage.userEdited).toBe(false)

    // About 108 pixels instead of 8.5: now it is a drag, which moves the wrist and marks the pose
    // as edited.
    drag('bLeft', 90, -60)
    expect(wrist().distanceTo(place)).toBeGreaterThan(0.1)
    expect(stage.userEdited).toBe(true)
    api.setHeights(170, 180)
    vi.advanceTimersByTime(500)
    // A hand that the user has placed keeps its target when the heights change.
    expect(stage.pose.rig.armTargets.bLeft).not.toBeNull()
  })

  it('turns an elbow and leaves the hand and the bones as they are', () => {
    const { api, stage, drag } = testPosing()
    api.setPosePreset('scene-kabedon')
    api.setEditMode(true)
    // These are the vectors from before the drag; the comparisons below rely on solving not
    // writing into them.
    const { shoulder, elbow, wrist } = stage.pose.armStates.bRight!
    drag('bShoulderRight', -40, 30)
    const now = stage.pose.armStates.bRight!
    expect(now.elbow.distanceTo(elbow)).toBeGreaterThan(0.02)
    expect(now.wrist.distanceTo(wrist)).toBeLessThan(0.003)
    expect(now.elbow.distanceTo(now.wrist)).toBeCloseTo(elbow.distanceTo(wrist), 3)
    // Measured from the old shoulder, so this would also fail if the shoulder itself had moved.
    expect(now.elbow.distanceTo(shoulder)).toBeCloseTo(elbow.distanceTo(shoulder), 3)
  })

  it('bends the knees of somebody whose feet stay, and lets them stand up again', () => {
    const { api, stage, drag } = testPosing()
    api.setEditMode(true)
    // Each call fills a new vector, so `before` stays a snapshot while the figure moves.
    const ankle = () => stage.pose.personA.userData.poseRig.legs[1].ankle.getWorldPosition(new Vector3())
    const before = ankle()
    drag('aHip', 0, 50)
    expect(stage.pose.rig.manualBody.A.hipY).toBeCloseTo(0.37)
    expect(ankle().distanceTo(before)).toBeLessThan(0.01)
    // The way up is longer than the way down, 80 against 50, yet the hip stops at 0.52 and the
    // foot's own target is gone again.
    drag('aHip', 0, -80)
    expect(stage.pose.rig).toMatchObject({ manualBody: { A: { hipY: 0.52 } }, legTargets: { aLeft: null } })
  })

  it('lifts whom it moves for the way only, and never drops who is carried', () => {
    const { api, stage, drag } = testPosing()
    api.setPosePreset('scene-princess-carry')
    // Cloned, because the drag changes these numbers in the rig.
    const { A, B } = structuredClone(stage.pose.rig.manualBody)
    api.setEditMode(true)
    // With an empty `end` the pointer is never let go, so the lift of 0.07 × 1.65 = 0.1155 can be
    // seen while it lasts.
    drag('aMove', 30, 0, { end: '' })
    expect(stage.pose.rig.manualBody.A.liftY).toBeCloseTo(A.liftY + 0.07 * 1.65)
    // Leaving edit mode has to end the held drag too; the 300 ms let the figure come down.
    api.setEditMode(false)
    vi.advanceTimersByTime(300)
    // A is well off the ground in this action, so coming down means going back to this lift and
    // not to 0.
    expect(A.liftY).toBeGreaterThan(0.1)
    expect(stage.pose.rig.manualBody.A.liftY).toBeCloseTo(A.liftY)
    expect(stage.pose.rig.manualBody.B.liftY).toBeCloseTo(B.liftY)
  })
})

describe('what the user puts into a hand', () => {
  it('stays at other heights, goes with another action, and never replaces what the action needs', () => {
    const { api } = testPosing()
    api.setPosePreset('official-selfie')
    expect(api.getOccupiedHands().B.right).toBe('phone')
    expect(api.setHandProp('B', 'right', 'teddy')).toBe(false)
    // Asking beforehand gives the same answer as trying: an empty choice is possible, the teddy is
    // not.
    expect(api.probeHandPropAvailability('B', 'right')).toMatchObject({ none: true, teddy: false })
    expect(api.setHandProp('A', 'left', 'unicorn' as 'teddy')).toBe(false)

    api.setPosePreset('scene-stroll')
    expect(api.setHandProp('A', 'right', 'bouquet')).toBe(true)
    api.setHeights(180, 170)
    vi.advanceTimersByTime(500)
    expect(api.measureHandPropContact('A', 'right')).toMatchObject({ propId: 'bouquet', present: true })
    api.setPosePreset('official-lying-hug')
    // Both tables have to be empty, what the user chose and what the rig shows.
    expect(api.getState()).toMatchObject({
      userHandProps: { A: NO_PROPS, B: NO_PROPS },
      handProps: { A: NO_PROPS, B: NO_PROPS },
    })
  })

  it('is held over both when it is a parasol, until the hand has something else to do', () => {
    const { api, stage, drag } = testPosing()
    api.setPosePreset('scene-hug-front')
    const { rig } = stage.pose
    // The number of the action's own touches, to see later that putting the parasol away brings
    // back the one it replaced.
    const anchors = rig.armAnchorTargets.length
    api.setHandProp('B', 'left', 'parasol')
    expect(rig.armTargets.bLeft).not.toBeNull()
    expect(api.measureUmbrellaClearance('B', 'left')).toMatchObject({ present: true })
    api.setHandProp('B', 'left', 'none')
    expect([rig.armTargets.bLeft, rig.armAnchorTargets.length]).toEqual([null, anchors])

    api.setHandProp('B', 'left', 'parasol')
    api.setEditMode(true)
    drag('bLeft', 60, 20)
    const dragged = rig.armTargets.bLeft
    api.setHandProp('B', 'left', 'none')
    // Once the user has dragged the raised hand, its target belongs to them and outlives the
    // parasol.
    expect(rig.armTargets.bLeft).toEqual(dragged)
  })
})

describe('free mode', () => {
  it('changes the stance of one, and leaves the other with place, turn and flowers', () => {
    const { api, stage, drag } = testPosing()
    expect(api.setFreeStance('A', 'sit')).toMatchObject({ ok: false, reason: 'not-free' })
    // An unknown stance doesn't keep free mode from starting, as the successful calls below show.
    api.startFreeMode('hover' as 'stand')
    api.setHandProp('B', 'left', 'bouquet')
    api.setEditMode(true)
    drag('bMove', 40, 0)
    drag('bTurn', 30, 0)
    const { offsets, manualBody } = copyEdit(stage.pose.rig)
    // Makes sure that the drag did something; otherwise equal offsets afterwards would prove
    // nothing.
    expect(offsets.B.x).toBeGreaterThan(0.15)
    for (const stance of ['sit', 'kneel', 'lie', 'stand'] as const)
      expect(api.setFreeStance('A', stance)).toMatchObject({ ok: true, pose: { A: { stance } } })
    expect(stage.pose.rig.offsets.B).toEqual(offsets.B)
    expect(stage.pose.rig.manualBody.B.rotationY).toBe(manualBody.B.rotationY)
    expect(api.getFreePose().A).toMatchObject({ x: expect.closeTo(-0.36), z: expect.closeTo(0) })
    expect(api.measureHandPropContact('B', 'left')).toMatchObject({ propId: 'bouquet', present: true })
  })

  it('lets no body into the other or into the floor', () => {
    const { api, stage, told, drag } = testPosing()
    api.startFreeMode()
    api.setEditMode(true)
    drag('aMove', 160, 0)
    expect(told).toContain('free-blocked')
    // A slight overlap of up to 0.013 is accepted where the bodies press together.
    expect(api.measureFreeContact()!.pair).toBeGreaterThan(-0.013)

    // Turned to the other one, whoever lies down needs their place.
    drag('aTurn', 87, 0)
    const before = copyEdit(stage.pose.rig)
    expect(api.setFreeStance('A', 'lie')).toMatchObject({ ok: false, reason: 'contact' })
    expect(copyEdit(stage.pose.rig)).toEqual(before)
    expect(api.getFreePose().A.stance).toBe('stand')

    api.resetFreeMode()
    // Right after the reset even a nudge by 0 is turned down as contact, while one upwards goes
    // through.
    expect(api.nudgeFreeLift('A', 0)).toMatchObject({ ok: false, reason: 'contact' })
    expect(api.nudgeFreeLift('A', 0.03).ok).toBe(true)
    // Four steps down are 0.12 against 0.03 up, so without a stop at the floor A would sink far
    // below it.
    for (let i = 0; i < 4; i++) api.nudgeFreeLift('A', -0.03)
    expect(api.measureFreeContact()!.floor.A).toBeGreaterThan(-0.0086)
  })
})

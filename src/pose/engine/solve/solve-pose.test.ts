/*
 * Checks arms and props on whole solved poses: at rest, with targets and anchors, with arms that
 * cross, with things in the hands, and after a new solve has replaced the old meshes. A test
 * changes the rig and then solves, since the rig alone moves nothing. Arm states hold points of
 * the unturned pair, while a solve leaves the pair turned, so tests that compare them with a point
 * on a figure take the turn out first.
 */
import { type Mesh, Vector3 } from 'three'
import { describe, expect, it, vi } from 'vitest'
import { createFigureMaterials } from '../figures/figure-materials'
import { DEFAULT_POSE_SETTINGS } from '../figures/proportions'
import { PAIR_YAW } from '../layout/pair-layout'
import { createPoseState, setPoseHeights, solvePose } from './solve-pose'

const materials = createFigureMaterials(DEFAULT_POSE_SETTINGS)
const newState = (heightA = 165, heightB = 185) => createPoseState({ heightA, heightB }, materials)

describe('arms', () => {
  it('hang straight at rest and touch nobody', () => {
    const { armStates, pair } = newState()
    expect(armStates.aRight?.wrist.distanceTo(new Vector3(-0.426, 0.828, 0.028))).toBeLessThan(0.001)
    expect(pair.rotation.y).toBe(PAIR_YAW)
    for (const { shoulder, elbow, wrist, partnerTorsoHits, crossArmGap } of Object.values(armStates)) {
      // The two halves add up to the direct distance only if the elbow lies on the line from
      // shoulder to wrist, so this is the test for a straight arm.
      expect(shoulder.distanceTo(elbow) + elbow.distanceTo(wrist)).toBeCloseTo(shoulder.distanceTo(wrist), 4)
      expect(partnerTorsoHits).toBe(0)
      expect(crossArmGap).toBeGreaterThan(0.01)
    }
  })

  it('keep a hand out of the chest, and end at their reach', () => {
    const state = newState()
    state.rig.armTargets.aLeft = { x: 0, y: 0.1, z: 0.02 }
    // Two units to the side is beyond the arm, which then stops 0.002 short of its full reach.
    state.rig.armTargets.bRight = { x: -2, y: 0.2, z: 0 }
    const { armStates } = solvePose(state)
    expect(armStates.aLeft?.torsoHits).toBe(0)
    const { shoulder, wrist, maxReach } = armStates.bRight!
    expect(shoulder.distanceTo(wrist)).toBeCloseTo(maxReach - 0.002)
  })

  it('take a wrist and an elbow that were both given as they are', () => {
    const state = newState()
    state.rig.armTargets.aLeft = { x: 0.2, y: 0.4, z: 0.2 }
    state.rig.armElbowTargets.aLeft = { x: 0.3, y: 0, z: 0 }
    const { armStates } = solvePose(state)
    // Without this the torso would stand turned against the wrist and elbow, and the local points
    // would not match the targets.
    state.pair.rotation.y = 0
    state.pair.updateMatrixWorld(true)
    const { torsoPivot } = state.personA.userData.poseRig
    // The clone keeps the state's own vectors from being overwritten by worldToLocal.
    const inTorso = (point: Vector3) => torsoPivot.worldToLocal(point.clone()).toArray()
    expect(inTorso(armStates.aLeft!.wrist)).toEqual([0.2, 0.4, 0.2].map((value) => expect.closeTo(value)))
    expect(inTorso(armStates.aLeft!.elbow)).toEqual([0.3, 0, 0].map((value) => expect.closeTo(value)))
  })

  it('reach a point exactly and turn until they are clear of the partner', () => {
    const state = newState()
    state.rig.armAnchorTargets = [
      { owner: 'B', side: 'right', kind: 'head', person: 'A', point: [0.1, 0.1, 0.03], exact: true },
    ]
    const { armStates } = solvePose(state)
    state.pair.rotation.y = 0
    // The same local point as in the anchor, carried into the world by A's head, so the wrist
    // should lie within 0.001 of it.
    const cheek = state.personA.userData.head.localToWorld(new Vector3(0.1, 0.1, 0.03))
    expect(armStates.bRight?.wrist.distanceTo(cheek)).toBeLessThan(0.001)
    expect(armStates.bRight?.partnerTorsoHits).toBe(0)
  })

  it('move out of the way of each other unless that may wait', () => {
    const state = newState()
    const { rig } = state
    rig.manualOverlap = true
    rig.offsets = { A: { x: 0.1, z: 0 }, B: { x: -0.1, z: 0 } }
    // The first solve leaves the arms crossed on purpose, which gives the gap that the second one
    // has to beat.
    rig.skipCrossArmClearance = true
    solvePose(state)
    // Reads the rig at each call, because a solve puts a new set of states there.
    const gap = () => Math.min(...Object.values(rig.armStates).map(({ crossArmGap }) => crossArmGap))
    const crossed = gap()
    expect(rig.crossArmClearance).toEqual({ skipped: true, adjusted: 0 })
    rig.skipCrossArmClearance = false
    solvePose(state)
    expect(rig.crossArmClearance?.adjusted).toBeGreaterThan(0)
    expect(gap()).toBeGreaterThan(crossed)
  })
})

describe('props', () => {
  it('are put into the hand and shown to whoever wants to move them', () => {
    const state = newState()
    state.rig.handProps.A.left = 'book'
    state.rig.handProps.B.right = 'phone'
    state.rig.nudgeHandProp = vi.fn()
    const { phone, propObjects, armStates } = solvePose(state)
    expect(phone).toBe(propObjects.bRight)
    // Turning an offset does not change its length, so the distance is about 0.0632 however the
    // torso stands.
    expect(propObjects.aLeft?.position.distanceTo(armStates.aLeft!.wrist)).toBeCloseTo(Math.hypot(0.06, 0.02))
    // A's book comes before B's phone because props are placed in the order in which the arms were
    // solved.
    expect(
      vi.mocked(state.rig.nudgeHandProp).mock.calls.map(([, { ownerId, propId }]) => [ownerId, propId]),
    ).toEqual([
      ['A', 'book'],
      ['B', 'phone'],
    ])
  })
})

it('frees the arms of the last solve', () => {
  const state = newState()
  // Taken before the heights change, so this geometry belongs to the solve that is about to be
  // replaced.
  const [sleeve] = state.pose.children[0].children as Mesh[]
  const freed = vi.fn()
  sleeve.geometry.addEventListener('dispose', freed)
  const count = state.pose.children.length
  setPoseHeights(state, 150, 200)
  // Exactly once: the old mesh is freed, and not a second time. The same number of children
  // afterwards shows that the old arms also left the group.
  expect(freed).toHaveBeenCalledTimes(1)
  expect(state.pose.children).toHaveLength(count)
  // 200 centimetres give a scale of 2, the height in metres.
  expect(state.personB.scale.y).toBe(2)
})

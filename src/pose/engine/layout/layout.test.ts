/*
 * Lays out real figures and checks where bodies, feet and ankles end up. Most tests change the rig
 * of a new pair, call layoutPair and measure again, so within a test the steps build on each
 * other. The materials are shared by all pairs here.
 */
import { Box3, Vector3 } from 'three'
import { expect, it } from 'vitest'
import { createFigureMaterials } from '../figures/figure-materials'
import { disposeObjectTree } from '../figures/shared-resources'
import { DEFAULT_POSE_SETTINGS } from '../figures/proportions'
import { createPair } from './create-pair'
import { pairDistance } from './pair-distance'
import { layoutPair } from './pair-layout'

const materials = createFigureMaterials(DEFAULT_POSE_SETTINGS)
const newPair = (heightA = 165, heightB = 185) => createPair({ heightA, heightB }, materials)
const footLevel = (state: ReturnType<typeof newPair>) =>
  new Box3().setFromObject(state.personA.userData.poseRig.legs[0].foot).min.y

it('lets a couple at rest stand a finger apart', () => {
  expect(pairDistance(1.65, 1.85)).toBeCloseTo(0.31721328, 8)
  const { rig } = newPair()
  expect(rig.bodyCollision).toMatchObject({ passes: 1, lastAxis: 'x', resolved: true })
  expect(rig.bodyCollision?.gap).toBeCloseTo(0.01)
  // The single push is split evenly: 0.0281 each way, 0.0562 in all.
  expect(rig.offsets.A.x).toBeCloseTo(-0.0281, 4)
  expect(rig.offsets.B.x).toBeCloseTo(0.0281, 4)
})

it('grounds who stands on tiptoe, and leaves who is lifted or floats', () => {
  const state = newPair()
  const { A } = state.rig.manualBody
  // A pitched ankle lets groundFeet correct the lift: the body sinks by about 0.235, from 0.3 to
  // 0.0645, until the foot is at floor level.
  A.anklePitch = 0.95
  A.liftY = 0.3
  layoutPair(state)
  expect(A.liftY).toBeCloseTo(0.06454200043305586, 12)
  expect(footLevel(state)).toBeCloseTo(0)

  // With a flat foot the same lift means being carried, so it must stay exactly as set.
  A.anklePitch = 0
  A.liftY = 0.3
  layoutPair(state)
  expect(A.liftY).toBe(0.3)

  A.liftY = 0
  // One leg marked as not grounded is enough to leave the whole body at its height.
  state.rig.legTargets.aLeft = { x: 0.05, y: -0.2, z: 0.2, grounded: false }
  layoutPair(state)
  expect(A.liftY).toBe(0)
})

it('bends a leg to its target, and stretches it towards one out of reach', () => {
  const state = newPair(170, 170)
  const [right, left] = state.personA.userData.poseRig.legs
  state.rig.legTargets.aRight = { x: -0.05, y: -0.3, z: 0.15, grounded: false, footPitch: 0.4 }
  // Two metres down is farther than the leg can reach, so the ankle stops about 0.472 from the
  // leg's root.
  state.rig.legTargets.aLeft = { x: 0.05, y: -2, z: 0, bend: [0, -1, 0], grounded: false }
  layoutPair(state)
  // Leg targets are given in the frame of the body's root, so the ankle is brought into it before
  // comparing.
  const inBody = (leg: typeof right) =>
    state.personA.userData.poseRig.bodyRoot.worldToLocal(leg.ankle.getWorldPosition(new Vector3()))
  expect(inBody(right).distanceTo(new Vector3(-0.05, -0.3, 0.15))).toBeLessThan(1e-9)
  expect(inBody(left).distanceTo(left.root.position)).toBeCloseTo(0.472)
  expect(right.articulated.visible).toBe(true)
  // Without a target the standing leg is shown again.
  state.rig.legTargets.aRight = null
  layoutPair(state)
  expect(right.standing.visible).toBe(true)
})

it('keeps a distance unless the rig allows less', () => {
  const roots = ({ personA, personB }: ReturnType<typeof newPair>) =>
    Math.hypot(personA.position.x - personB.position.x, personA.position.z - personB.position.z)
  const state = newPair()
  // These offsets bring the two 0.24 closer, from about 0.317 to 0.077, which is less than the
  // distances expected below. Each case starts from its own copy, because a layout can write to
  // the offsets.
  const inside = { A: { x: 0.12, z: 0 }, B: { x: -0.12, z: 0 } }
  state.rig.collisionPolicy.body = 'measure'
  state.rig.offsets = structuredClone(inside)
  layoutPair(state)
  expect(roots(state)).toBeCloseTo(0.315)
  // Measuring reports the overlap but pushes nothing, hence no passes and no resolution.
  expect(state.rig.bodyCollision).toMatchObject({ passes: 0, resolved: false })

  state.rig.offsets = structuredClone(inside)
  state.rig.minimumPairDistanceOverride = 0.2
  layoutPair(state)
  expect(roots(state)).toBeCloseTo(0.2)

  state.rig.offsets = structuredClone(inside)
  // The override of 0.2 is still set; manual overlap goes before it and leaves the bodies at about
  // 0.077.
  state.rig.manualOverlap = true
  layoutPair(state)
  expect(roots(state)).toBeLessThan(0.1)
  expect(state.rig.bodyCollision).toMatchObject({ mode: 'manual', resolved: true, gap: null })
})

it('frees what belongs to a couple and keeps what the next one uses', () => {
  const state = newPair()
  const freed: string[] = []
  materials.skin.addEventListener('dispose', () => freed.push('skin'))
  const [leg] = state.personA.userData.poseRig.legs
  leg.foot.geometry.addEventListener('dispose', () => freed.push('foot'))
  disposeObjectTree(state.pair)
  // The foot's geometry belongs to this couple and is freed once; the skin material is shared, so
  // its listener must stay silent.
  expect(freed).toEqual(['foot'])
})

/*
 * Checks the conversions between a body's local fractions and metres in the pair's space, then the
 * postures built on them. Lengths in the expected values follow from a height times a body
 * fraction.
 */
import { expect, it } from 'vitest'
import { BodyFrame } from './body-frame'
import { vec3 } from './points'
import { FACING, standingFrame } from './pose-records'
import { lyingFrame, seatedFrame } from './postures'
import { weddingStance } from './wedding-stance'

it('says where a turned body is, and takes it back', () => {
  const body = new BodyFrame('B', 1.8, { yaw: 1, pitch: -1.2, roll: 0.4 }).pin(vec3(0, 0.5), vec3(1, 2, 3))
  expect(body.world(0, 0.5, 0).distanceTo(vec3(1, 2, 3))).toBeCloseTo(0)
  expect(body.local(body.world(0.1, 0.2, 0.3)).distanceTo(vec3(0.1, 0.2, 0.3))).toBeCloseTo(0)
})

it('takes off the turn that the layout adds', () => {
  const body = standingFrame('A', 1.65, -0.3, 0.1, FACING.right)
  expect(body.placement()).toEqual({ x: -0.3, y: 0, z: 0.1, yaw: Math.PI / 2 - 0.035, pitch: 0, roll: 0 })
  // 0.046 is the ankle's height as a fraction; less the hip's 0.52 it gives -0.474.
  const ankle = body.hipJoint('left').setY(0.046 * 1.65)
  expect(body.leg(ankle, null).point[1]).toBeCloseTo(-0.474)
})

it('seats and lays down', () => {
  const { body } = seatedFrame('A', 1.65, { x: 0, z: 0, seatY: 0.45 })
  // The hip lies 0.052 of the height above the seat: 0.45 + 0.052 × 1.65 = 0.5358.
  expect(body.world(0, 0.52, 0.006).y).toBeCloseTo(0.5358)
  const lying = lyingFrame('B', 1.8, { headX: 0.2, headZ: -0.7, heading: 0 })
  const head = lying.world(0, 0.953, 0.008)
  expect([head.x, head.z]).toEqual([expect.closeTo(0.2), expect.closeTo(-0.7)])
  expect(lying.world(0, 0.568, -0.05).y).toBeCloseTo(0.006)
})

it('brings the taller one down and the shorter one up', () => {
  const { placement, body } = weddingStance(1.85, 1.65)
  expect([placement?.A?.y, body?.A?.anklePitch, body?.B?.anklePitch]).toEqual([0, 0, 0.95])
  // 0.2 is the difference of the heights, 0.925 half of the taller one's.
  expect(body?.A?.torsoPitch).toBeCloseTo(Math.asin(0.2 / 0.925))
  // Equal heights leave nothing to even out, so each angle of A is zero.
  expect(weddingStance(1.7, 1.7).body?.A).toEqual({ torsoPitch: 0, torsoRoll: 0, anklePitch: 0 })
})

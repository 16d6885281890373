/*
 * Reports in numbers how props sit in the hands: how near the palm is to what it holds, and how
 * near a parasol comes to either body. Both reports find the arm and prop through the same lookup
 * and test a thinned set of the prop's vertices in world space. They read the solved pose and
 * change nothing in the rig, so the pose has to be solved before.
 */
import { Box3, type Object3D, Vector3 } from 'three'
import type { CollisionPart } from '../../../engine/figures/figure'
import { limbKey, partnerOf, type PersonId, type Side } from '../../../engine/figures/person'
import type { PoseState } from '../../../engine/layout/pose-state'
import { figureOf } from '../figure-of'
import { boxOfMesh, eachVisibleMesh, isMesh, sampleVertices, signedBoxDistance } from './prop-clearance'

/**
 * Rounds to a tenth of a centimetre: 0.01234 becomes 1.2.
 */
const toCm = (metres: number): number => Math.round(1000 * metres) / 10

function heldProp({ armStates, propObjects }: PoseState, person: PersonId, side: Side) {
  const key = limbKey(person, side)
  const [arm, prop] = [armStates[key], propObjects[key]]
  // Without a solved arm or a prop object there is nothing to measure, and both reports say so
  // with present: false.
  if (!arm || !prop) return null
  // The offset grows with the hand, so hands of any size are measured at the same spot.
  const palm = arm.hand.localToWorld(new Vector3(0, -0.02 * arm.handRadius, 0))
  return { arm, prop, palm, origin: prop.getWorldPosition(new Vector3()) }
}

const worldSamples = (prop: Object3D): { mesh: string; point: Vector3 }[] => {
  const samples: { mesh: string; point: Vector3 }[] = []
  prop.traverse((node) => {
    if (!isMesh(node)) return
    // Each sample is a new vector, so moving it into world space leaves the geometry alone.
    for (const point of sampleVertices(node, 96))
      samples.push({ mesh: node.name, point: point.applyMatrix4(node.matrixWorld) })
  })
  return samples
}

/** Whether a hand really touches what it holds. */
export function measureHandPropContact(pose: PoseState, ownerId: PersonId, side: Side) {
  const propId = pose.rig.handProps[ownerId][side]
  const held = heldProp(pose, ownerId, side)
  if (!held) return { ownerId, side, propId, present: false }
  const { prop, palm, origin } = held
  let nearest: Vector3 | null = null
  for (const { point } of worldSamples(prop))
    if (!nearest || point.distanceToSquared(palm) < nearest.distanceToSquared(palm)) nearest = point
  // Infinity when no mesh has vertices, so that the smaller of the two distances is then the one
  // to the box.
  const vertexDistance = nearest?.distanceTo(palm) ?? Infinity
  const boxDistance = new Box3().setFromObject(prop).distanceToPoint(palm)
  // The box distance is 0 anywhere within the prop's world box. With the palm in it and the
  // nearest vertex 0.03 away, distCm is 0 while vertexDistCm says 3.
  const distance = Math.min(vertexDistance, boxDistance)
  const originDistance = origin.distanceTo(palm)
  return {
    ownerId,
    side,
    propId,
    present: true,
    palm: palm.toArray(),
    origin: origin.toArray(),
    nearest: nearest?.toArray() ?? null,
    distM: distance,
    distCm: toCm(distance),
    originDistM: originDistance,
    originDistCm: toCm(originDistance),
    boxDistCm: toCm(boxDistance),
    vertexDistCm: toCm(vertexDistance),
  }
}

interface Obstacle {
  readonly role: 'holder' | 'partner'
  readonly part: CollisionPart | string
  readonly box: Box3
}

/** Both bodies with their arms, but not the hand that holds the parasol. */
function bodiesAround(pose: PoseState, owner: PersonId, holdingHand: Object3D): Obstacle[] {
  const obstacles: Obstacle[] = []
  // A mesh without a body part goes by its own name, so that a hit can still be told apart.
  const add = (node: Object3D, role: Obstacle['role']) =>
    eachVisibleMesh(node, (mesh, part) =>
      obstacles.push({ role, part: part ?? (mesh.name || 'mesh'), box: boxOfMesh(mesh) }),
    )
  add(figureOf(pose, owner), 'holder')
  add(figureOf(pose, partnerOf(owner)), 'partner')
  // Hands come from the arm states, and the id of the arm's owner decides whose they are.
  for (const { hand, owner: whose } of Object.values(pose.armStates))
    if (hand !== holdingHand) add(hand, whose.userData.id === owner ? 'holder' : 'partner')
  return obstacles
}

/** How near a parasol comes to anybody, away from the hand that holds it. */
export function measureUmbrellaClearance(pose: PoseState, ownerId: PersonId, side: Side) {
  const held = heldProp(pose, ownerId, side)
  const originDistCm = held ? toCm(held.origin.distanceTo(held.palm)) : null
  // Another thing in that hand also counts as no parasol, but the distance from palm to origin is
  // still given.
  if (!held || pose.rig.handProps[ownerId][side] !== 'parasol')
    return { ownerId, side, present: false, originDistCm }
  const obstacles = bodiesAround(pose, ownerId, held.arm.hand)
  // Nothing beyond 1 is looked for: a parasol farther away than that reports 1 and no hit.
  let clearance = 1
  let hit: { mesh: string; role: string; part: string; point: number[] } | null = null
  for (const { mesh, point } of worldSamples(held.prop)) {
    // The handle and everything within 9 cm of the palm are meant to be near the holder and would
    // hide the real hits.
    if (mesh === 'handle' || point.distanceTo(held.palm) < 0.09) continue
    for (const { role, part, box } of obstacles) {
      const distance = signedBoxDistance(box, point)
      // On a tie the first hit stays. Distances within a box are negative, so the deepest point
      // wins: -0.012 ends up as minCm -1.2.
      if (distance >= clearance) continue
      clearance = distance
      hit = { mesh, role, part, point: point.toArray() }
    }
  }
  return { ownerId, side, present: true, originDistCm, minM: clearance, minCm: toCm(clearance), hit }
}

/*
 * Finds a place for a thing the user chose where it doesn't stick into bodies or scenery. It is
 * first placed as usual; if that leaves too little air, a fixed list of small turns and shifts is
 * tried and the freest one wins. The search ends at the first place that is free enough, so the
 * order of the list decides which of several good places is taken.
 */
import { type Object3D, Quaternion, Vector3 } from 'three'
import type { PropPlacement } from '../../../engine/layout/prop-definition'
import type { PropId } from '../../../engine/props/prop-ids'
import type { Posing } from '../posing'
import { occupiedHands } from './occupied-hands'
import { outwardOf, placeUserProp } from './place-user-prop'
import { clearanceMeter, propObstacles } from './prop-clearance'

/** Things that tip over or spill: they turn about the vertical only. */
const UPRIGHT: ReadonlySet<PropId> = new Set<PropId>([
  'parasol',
  'balloon',
  'milkTea',
  'iceCream',
  'bouquet',
  'teddy',
  'book',
])
/**
 * Small turns come first, so that a thing is turned far only when less doesn't help.
 */
const TURNS = [0, 0.45, -0.45, 0.9, -0.9]
const UPRIGHT_TURNS = [...TURNS, 1.35, -1.35, Math.PI]
const OTHER_TURNS = [...TURNS, Math.PI / 2, -Math.PI / 2, Math.PI]
const FREE_ENOUGH = 0.008
/** Less air than this isn't worth an odd look. */
const WORTH_IT = 0.002
/**
 * A hair above 1 cm, so that rounding doesn't drop the full step outward. With 0.01 outward and
 * 0.006 along at right angles the length is 0.0117, and the place is left out.
 */
const FARTHEST = 0.010001

interface Place {
  readonly position: Vector3
  readonly quaternion: Quaternion
}

function* otherPlaces(start: Place, { propId, arm }: PropPlacement, outward: Vector3): Generator<Place> {
  const isUpright = UPRIGHT.has(propId)
  const axis = new Vector3(0, 1, 0)
  // Things that may tip turn about the hand's own y axis instead of the vertical.
  if (!isUpright) axis.transformDirection(arm.hand.matrixWorld)
  const forward = new Vector3(0, 0, 1).transformDirection(arm.hand.matrixWorld)
  for (const angle of isUpright ? UPRIGHT_TURNS : OTHER_TURNS) {
    const quaternion = new Quaternion().setFromAxisAngle(axis, angle).multiply(start.quaternion)
    for (const along of [0, 0.006, -0.006]) {
      for (const out of [0, 0.005, 0.01]) {
        const move = outward.clone().multiplyScalar(out).addScaledVector(forward, along)
        if (move.length() <= FARTHEST) yield { position: move.add(start.position), quaternion }
      }
    }
  }
}

/** Called for everything that a solve puts into a hand: turns and shifts the user's own things out of the bodies. */
export function nudgeUserProp(posing: Posing, prop: Object3D, placement: PropPlacement): void {
  const { stage, userHandProps } = posing
  const { pose, environment } = stage
  const { ownerId, side, propId } = placement
  // A hand that the action fills itself keeps the action's way of holding.
  if (userHandProps[ownerId][side] !== propId || occupiedHands(pose)[ownerId][side]) return
  const outward = outwardOf(pose, placement)
  placeUserProp(prop, pose, placement, outward)

  const measure = clearanceMeter(prop, propId, propObstacles(pose, environment?.colliders ?? []))
  const start: Place = { position: prop.position.clone(), quaternion: prop.quaternion.clone() }
  const put = ({ position, quaternion }: Place) => {
    prop.position.copy(position)
    prop.quaternion.copy(quaternion)
  }
  let best = start
  let clearance = measure()
  if (clearance >= FREE_ENOUGH) return
  for (const place of otherPlaces(start, placement, outward)) {
    put(place)
    // The best clearance so far lets the meter give up on a place as soon as it can't win.
    const found = measure(clearance)
    if (found <= clearance) continue
    best = place
    clearance = found
    if (clearance >= FREE_ENOUGH) break
  }
  // The prop still stands at the last place tried, so the winner has to be put back.
  put(clearance < WORTH_IT ? start : best)
}

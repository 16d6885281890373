import type { PersonId } from '../figures/person'
import { kissLean, resolveKissRoles } from '../official/kiss-roles'
import type { ActionParts } from './action-types'
import { FACING, perPerson, standingFrame } from './pose-records'
import { type Bearing, faceElevation, standClose } from './stand-close'

const WEDDING_TIPTOE = 0.95
/** What a figure rises by on tiptoe. */
const WEDDING_LIFT = 0.06454200043305586
/** Who bends down looks a little further down than to the other's eyes. */
const CHIN_DOWN = 0.08
/** Metres between two faces that kiss. */
const FACE_GAP = 0.0015
/** Radians; whose face is higher up than that bends deeper instead. */
const STEEPEST_KISS = 0.9
const DEEPEST_LEAN = 1
const ROUNDS = 30

/** The two look at each other, and that moves their faces: they come to rest after a few rounds. */
function meetFaces(short: number, tall: number, lean: number) {
  const isEven = lean === 0
  let elevation = 0
  let apart = 0
  for (let round = 0; round < ROUNDS; round++) {
    const lower: Bearing = { height: short, headTilt: -elevation, lift: isEven ? 0 : WEDDING_LIFT }
    const higher: Bearing = {
      height: tall,
      torsoPitch: lean,
      headTilt: elevation + (isEven ? 0 : CHIN_DOWN),
    }
    apart = standClose(lower, higher, FACE_GAP)
    elevation = (elevation + faceElevation(lower, higher, apart)) / 2
  }
  return { elevation, apart }
}

/** Face to face for a kiss: the taller one bends down, the shorter one stands on tiptoe. */
export function weddingStance(hA: number, hB: number): ActionParts {
  const { taller, shorter } = resolveKissRoles(hA, hB)
  const [short, tall] = [Math.min(hA, hB), Math.max(hA, hB)]
  let lean = kissLean(tall, short)
  let kiss = meetFaces(short, tall, lean)
  while (kiss.elevation > STEEPEST_KISS && lean < DEEPEST_LEAN) kiss = meetFaces(short, tall, (lean += 0.05))

  const body = (person: PersonId) => ({
    torsoPitch: person === taller ? lean : 0,
    torsoRoll: 0,
    anklePitch: person === shorter ? WEDDING_TIPTOE : 0,
  })
  const head = (person: PersonId) => ({
    yaw: -0.04,
    pitch: person === taller ? kiss.elevation + CHIN_DOWN - lean : person === shorter ? -kiss.elevation : 0,
    roll: 0,
  })
  const lift = (person: PersonId) => ({ y: person === shorter ? WEDDING_LIFT : 0 })
  return {
    placement: perPerson(
      standingFrame('A', hA, -kiss.apart / 2, 0, FACING.right).placement(lift('A')),
      standingFrame('B', hB, kiss.apart / 2, 0, FACING.left).placement(lift('B')),
    ),
    body: perPerson(body('A'), body('B')),
    head: perPerson(head('A'), head('B')),
    lookAt: perPerson(null, null),
  }
}

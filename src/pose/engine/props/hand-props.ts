/*
 * Maps each prop id to how it is built and how it sits in the hand, and builds props on request.
 * Two helpers fill in the defaults, one for props that keep to the world's axes and one for those
 * that follow the torso. Looking up an id and building it share one guarded access, so an unknown
 * id gives null instead of an exception.
 */
import { Group } from 'three'
import type { FigureMaterials } from '../figures/figure-materials'
import type { Triple } from '../geometry/triple'
import type { PropDefinition } from '../layout/prop-definition'
import { buildBalloonProp } from './hand/balloon/balloon'
import { buildBookProp } from './hand/book'
import { buildBouquetProp } from './hand/bouquet'
import { buildChocolateProp } from './hand/chocolate'
import { buildIceCreamProp } from './hand/ice-cream'
import { buildLetterProp } from './hand/letter'
import { buildMilkTeaProp } from './hand/milk-tea'
import { buildParasolProp } from './hand/parasol/parasol'
import { buildPhoneProp } from './hand/phone'
import { buildRingProp } from './hand/ring'
import { buildRoseProp } from './hand/rose'
import { buildTeddyProp } from './hand/teddy'
import { buildUmbrellaProp } from './hand/umbrella'
import { buildWeddingBouquetProp } from './hand/wedding-bouquet'
import type { PropId } from './prop-ids'

/**
 * One array serves many definitions as offset or rotation, so it must not be written to.
 */
const STRAIGHT: Triple = [0, 0, 0]
const PHONE_TILT = 0.7045

/**
 * A builder and an offset are required of each entry; the rest may come from the defaults.
 */
type Placed = Pick<PropDefinition, 'build' | 'offset'> & Partial<PropDefinition>

/**
 * The definition is spread last, so its own values win: the wedding bouquet's rotation replaces
 * the straight one.
 */
const upright = (definition: Placed): PropDefinition => ({
  handPose: 'grip',
  rotation: STRAIGHT,
  orientation: 'world',
  ...definition,
})
/**
 * Here the orientation comes after the spread, so an entry can't override it.
 */
const turnedWithTorso = (definition: Placed): PropDefinition => ({
  ...upright(definition),
  orientation: 'torso',
})
/** Somebody's own choice sits right in the hand. */
const IN_HAND = { userOffset: STRAIGHT, userOrientation: 'world' } as const

/**
 * The record type demands an entry for each prop id, so a new id without a definition fails to
 * compile.
 */
const PROP_DEFINITIONS: Readonly<Record<PropId, PropDefinition>> = Object.freeze({
  book: upright({ build: buildBookProp, offset: [0, 0.06, -0.02], userScale: 1.35, ...IN_HAND }),
  phone: turnedWithTorso({
    build: buildPhoneProp,
    // Mirrored between the hands: the phone is shifted by 0.042 along x, positive in the left hand
    // and negative in the right.
    offset: (side) => [side === 'left' ? 0.042 : -0.042, 0.036, 0.012],
    // The tilt about z is 0.7045 on the right and π - 0.7045 ≈ 2.437 on the left, with the half
    // turn about x reversed.
    rotation: (side) => (side === 'left' ? [-Math.PI, 0, Math.PI - PHONE_TILT] : [Math.PI, 0, PHONE_TILT]),
    userScale: 1.25,
    userRotation: [0, 0, -0.45],
    ...IN_HAND,
  }),
  letter: turnedWithTorso({ build: buildLetterProp, offset: [0, 0.045, 0.055], rotation: [0.12, 0, 0] }),
  chocolate: turnedWithTorso({ build: buildChocolateProp, offset: [0, 0.045, 0.05], rotation: [0.08, 0, 0] }),
  rose: turnedWithTorso({ build: buildRoseProp, offset: [0, 0.08, 0.045], rotation: [0.08, 0, 0] }),
  ring: turnedWithTorso({ build: buildRingProp, offset: [0, 0.04, 0.05], rotation: [0.08, 0, 0] }),
  umbrella: upright({ build: buildUmbrellaProp, offset: [0, 0.08, 0.035] }),
  parasol: upright({ build: buildParasolProp, offset: [0, 0.06, 0.03], userRotation: STRAIGHT, ...IN_HAND }),
  bouquet: upright({ build: buildBouquetProp, offset: [0, 0.09, 0.05], ...IN_HAND }),
  // The hand closes around something that belongs to the set.
  handleGrip: upright({ build: () => new Group(), offset: STRAIGHT }),
  weddingBouquet: upright({
    build: buildWeddingBouquetProp,
    offset: [0, 0.07, 0.04],
    rotation: [0.15, 0.2, 0],
  }),
  milkTea: upright({
    build: buildMilkTeaProp,
    offset: [0, 0.08, 0.055],
    userRotation: [0.62, 0, 0],
    ...IN_HAND,
  }),
  iceCream: upright({ build: buildIceCreamProp, offset: [0, 0.09, 0.055], ...IN_HAND }),
  balloon: upright({ build: buildBalloonProp, offset: [0, 0.02, 0.03], ...IN_HAND }),
  teddy: upright({ build: buildTeddyProp, offset: [0, 0.07, 0.06], ...IN_HAND }),
})

/**
 * Empty, null and undefined ids stop at the first test. The own-property check then rejects
 * inherited names such as 'constructor', and it is what makes the cast to a prop id hold.
 */
export function getPropDefinition(id: string | null | undefined): PropDefinition | null {
  return id && Object.hasOwn(PROP_DEFINITIONS, id) ? PROP_DEFINITIONS[id as PropId] : null
}

/**
 * Runs the builder anew on each call; builders that choose their own colours ignore the materials.
 */
export function buildHandProp(id: string | null | undefined, materials: FigureMaterials): Group | null {
  return getPropDefinition(id)?.build(materials) ?? null
}

import type { PersonId } from '../figures/person'
import type { KissStyle } from '../layout/kiss-record'

export type KissBand = 'neck' | 'upper' | 'mid' | 'waist' | 'flank'

/** Where palms may rest on the partner's torso box, seen from its middle. */
interface ContactBand {
  /** Up and down, in fractions of the partner's height. */
  readonly y: readonly number[]
  /** Outward, and from the back (-1) to the front: fractions of the half box. */
  readonly x: readonly number[]
  readonly z: readonly number[]
  readonly preferred: { readonly y: number; readonly x: number }
}

const ACROSS = [0, 0.25, 0.5, 0.75, 1]

export const KISS_CONTACT_BANDS: Readonly<Record<KissBand, ContactBand>> = {
  neck: { y: [0.15, 0.17, 0.183], x: ACROSS, z: [-1, -0.6, -0.2], preferred: { y: 0.183, x: 0.25 } },
  upper: {
    y: [0.03, 0.06, 0.09, 0.12, 0.15, 0.17],
    x: ACROSS,
    z: [-1],
    preferred: { y: 0.12, x: 0.5 },
  },
  mid: { y: [-0.06, -0.03, 0], x: ACROSS, z: [-1], preferred: { y: 0, x: 0.5 } },
  waist: { y: [-0.15, -0.12, -0.09], x: [0.5, 0.75, 1], z: [-1, -0.5, 0], preferred: { y: -0.12, x: 1 } },
  flank: {
    y: [-0.15, -0.09, -0.03, 0.03, 0.09, 0.15],
    x: [1],
    z: [-0.6, -0.3, 0],
    preferred: { y: 0.03, x: 1 },
  },
}

export type KissArmRole = 'hang' | 'waist' | 'neck'

/** What each role tries, the best first. An arm that is too short to hold the partner hangs. */
export const KISS_BAND_ORDER: Readonly<Record<KissArmRole, readonly (KissBand | 'hang')[]>> = {
  hang: ['hang'],
  waist: ['waist', 'flank', 'mid', 'upper', 'hang'],
  neck: ['neck', 'upper', 'mid', 'waist', 'flank', 'hang'],
}

/** Of two who are equally tall, B counts as the taller one. */
export function kissArmRole(variant: KissStyle, taller: PersonId | null, person: PersonId): KissArmRole {
  const isTaller = person === (taller ?? 'B')
  if (variant === 'waist') return isTaller ? 'waist' : 'hang'
  // On tiptoe one reaches up to the other's neck.
  if (variant === 'short') return isTaller ? 'hang' : 'neck'
  if (variant === 'embrace') return isTaller ? 'waist' : 'neck'
  return 'hang'
}

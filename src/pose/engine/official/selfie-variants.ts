import { otherSide, type Side } from '../figures/person'
import type { SelfieVariant } from '../layout/pose-rig'

export const DEFAULT_SELFIE_ID = 'official-selfie'

/** Who holds the phone, and on which side that one stands. */
export const OFFICIAL_SELFIE_VARIANTS: Readonly<Record<string, SelfieVariant>> = Object.freeze({
  [DEFAULT_SELFIE_ID]: Object.freeze({ holder: 'B', side: 'left' }),
  'official-selfie-b-right': Object.freeze({ holder: 'B', side: 'right' }),
  'official-selfie-a-left': Object.freeze({ holder: 'A', side: 'left' }),
  'official-selfie-a-right': Object.freeze({ holder: 'A', side: 'right' }),
})

export const isOfficialSelfie = (id: string | null | undefined): id is string =>
  typeof id === 'string' && Object.hasOwn(OFFICIAL_SELFIE_VARIANTS, id)

export const getOfficialSelfieVariant = (id: string | null | undefined): SelfieVariant | null =>
  isOfficialSelfie(id) ? OFFICIAL_SELFIE_VARIANTS[id] : null

/** The hand away from the partner holds the phone, unless the variant names one. */
export const phoneSideOf = ({ side, phoneSide }: { side: Side; phoneSide?: Side }): Side =>
  phoneSide ?? otherSide(side)

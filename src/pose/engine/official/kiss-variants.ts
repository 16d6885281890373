/*
 * Turns a small table of kiss presets into frozen records keyed by id, and looks them up by an id
 * that may be missing or unknown. Each record repeats its key as `id`, so it can be passed on
 * alone.
 */
import type { KissStyle } from '../layout/kiss-record'
import type { KissInitiatorMode } from './kiss-roles'

export interface KissVariant {
  readonly id: string
  readonly variant: KissStyle
  readonly initiator: KissInitiatorMode
}

const VARIANTS = {
  'official-kiss': { variant: 'hang', initiator: 'taller' },
  'official-kiss-short': { variant: 'short', initiator: 'shorter' },
  'official-kiss-waist': { variant: 'waist', initiator: 'taller' },
  'official-kiss-embrace': { variant: 'embrace', initiator: 'taller' },
} as const

export const OFFICIAL_KISS_VARIANTS: Readonly<Record<string, KissVariant>> = Object.freeze(
  Object.fromEntries(Object.entries(VARIANTS).map(([id, row]) => [id, Object.freeze({ id, ...row })])),
)

export const DEFAULT_KISS = OFFICIAL_KISS_VARIANTS['official-kiss']

/**
 * Own keys only, so an inherited name such as `toString` is not taken for a kiss.
 */
export const isOfficialKiss = (id: string | null | undefined): id is string =>
  typeof id === 'string' && Object.hasOwn(OFFICIAL_KISS_VARIANTS, id)

export const getOfficialKissVariant = (id: string | null | undefined): KissVariant | null =>
  isOfficialKiss(id) ? OFFICIAL_KISS_VARIANTS[id] : null

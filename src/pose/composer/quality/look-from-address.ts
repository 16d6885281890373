import { isQualityTier, QUALITY_TIER_NAMES, type QualityTier } from './quality-profiles'

export interface AddressLook {
  readonly theme: 'legacy' | 'film' | 'dezaz'
  /** None when the address leaves the choice to the device. */
  readonly tier: QualityTier | null
}

const TIER_FLAGS: Readonly<Record<QualityTier, string>> = {
  high: 'qualityHigh',
  medium: 'qualityMedium',
  low: 'qualityLow',
}

/** What a query string asks of the stage: flags count by their presence, and before `quality`. */
export function lookFromAddress(search: string): AddressLook {
  const query = new URLSearchParams(search)
  const named = query.get('quality')?.toLowerCase()
  return {
    theme: query.has('legacyTheme') ? 'legacy' : query.has('film') ? 'film' : 'dezaz',
    tier:
      QUALITY_TIER_NAMES.find((tier) => query.has(TIER_FLAGS[tier])) ?? (isQualityTier(named) ? named : null),
  }
}

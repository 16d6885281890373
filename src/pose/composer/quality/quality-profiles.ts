/** Strongest first. */
export const QUALITY_TIER_NAMES = Object.freeze(['high', 'medium', 'low'] as const)

/**
 * Derived from the list, so the type and the names checked at run time can't drift apart.
 */
export type QualityTier = (typeof QUALITY_TIER_NAMES)[number]

/** What the renderer may spend. Pairs are width and height. */
export interface QualityProfile {
  /**
   * The profiles are shared and frozen; to vary one, spread it into a new object.
   */
  readonly tier: QualityTier
  readonly pixelRatioMax: number
  readonly antialias: boolean
  readonly shadowMap: boolean
  readonly shadowMapSize: number
  readonly shadowType: 'soft' | 'basic'
  readonly phonePreview: boolean
  readonly phonePreviewSize: readonly [number, number]
  readonly phonePreviewMinMs: number
  readonly backdropSegLegacy: readonly [number, number]
  readonly backdropSegThemed: readonly [number, number]
  readonly groundSegments: number
  readonly shadowCatcherSegments: number
  readonly blobShadow: boolean
  readonly glass: 'full' | 'reduced' | 'off'
  readonly powerPreference: 'high-performance' | 'low-power'
}

/**
 * Frozen on its own, because Object.freeze on a profile doesn't reach the arrays inside it. That
 * matters as medium takes over some of the very same pairs from HIGH.
 */
const pair = (width: number, height: number): readonly [number, number] =>
  Object.freeze([width, height] as const)

/**
 * Stands outside the table because medium is spread from it and qualityPreset falls back on it.
 */
const HIGH: QualityProfile = Object.freeze({
  tier: 'high',
  pixelRatioMax: 2,
  antialias: true,
  shadowMap: true,
  shadowMapSize: 2048,
  shadowType: 'soft',
  phonePreview: true,
  phonePreviewSize: pair(512, 266),
  phonePreviewMinMs: 50,
  backdropSegLegacy: pair(32, 20),
  backdropSegThemed: pair(48, 28),
  groundSegments: 96,
  shadowCatcherSegments: 64,
  blobShadow: false,
  glass: 'full',
  powerPreference: 'high-performance',
})

/**
 * Medium names only what differs, so a change to HIGH carries over to every field it doesn't list.
 * Low is written out in full and stays as it is; a new field has to be added there by hand.
 */
const PROFILES: Readonly<Record<QualityTier, QualityProfile>> = {
  high: HIGH,
  medium: Object.freeze({
    ...HIGH,
    tier: 'medium',
    shadowMapSize: 1024,
    shadowType: 'basic',
    phonePreviewSize: pair(256, 134),
    phonePreviewMinMs: 80,
    glass: 'reduced',
  }),
  low: Object.freeze({
    tier: 'low',
    pixelRatioMax: 1,
    antialias: false,
    shadowMap: false,
    shadowMapSize: 512,
    shadowType: 'basic',
    phonePreview: false,
    phonePreviewSize: pair(128, 68),
    phonePreviewMinMs: 120,
    backdropSegLegacy: pair(24, 14),
    backdropSegThemed: pair(24, 16),
    groundSegments: 48,
    shadowCatcherSegments: 32,
    blobShadow: true,
    glass: 'off',
    powerPreference: 'low-power',
  }),
}

/**
 * Takes a value of any type, null and undefined included, and is strict about case: 'low' passes,
 * 'Low' doesn't.
 */
export function isQualityTier(name: unknown): name is QualityTier {
  // The cast lets includes accept an unknown value; the tuple's own type would allow tier names
  // only.
  return (QUALITY_TIER_NAMES as readonly unknown[]).includes(name)
}

/**
 * A name that is no tier gets the high profile without any notice, so 'ultra' and 'high' give the
 * same object.
 */
export function qualityPreset(tier: string): QualityProfile {
  return isQualityTier(tier) ? PROFILES[tier] : HIGH
}

/** The next weaker tier, or none below the weakest. */
export function tierBelow(tier: QualityTier): QualityTier | undefined {
  // Relies on the list running from strong to weak: 'high' at 0 leads to 'medium' at 1, while
  // 'low' at 2 asks for 3 and gets undefined.
  return QUALITY_TIER_NAMES[QUALITY_TIER_NAMES.indexOf(tier) + 1]
}

/**
 * A larger index means a weaker tier: 'low' against 'medium' compares 2 > 1 and is true. Equal
 * tiers give false.
 */
export function isWeaker(tier: QualityTier, than: QualityTier): boolean {
  return QUALITY_TIER_NAMES.indexOf(tier) > QUALITY_TIER_NAMES.indexOf(than)
}

/*
 * Looks up titles and the default among the frequency options, and converts between the stored
 * tier, where null means following the default, and the tier in effect.
 */
import type { ProactiveOption } from '@/core/profile/proactive-settings'
import { normalizeFrequencyTier } from '@/core/profile/proactive-settings'

type Options = readonly ProactiveOption[]

const USUAL_TIER = 3

export function optionTitleByKey(options: Options, key: string): string {
  return options.find((option) => option.key === key)?.title ?? ''
}

export function defaultFrequencyTier(options: Options): number | null {
  return normalizeFrequencyTier(options.find(({ isDefault }) => isDefault)?.key)
}

/** Who chooses the default goes on following it. */
export function frequencyTierToStore(chosen: number, options: Options): number | null {
  // With a default tier of 2, choosing 2 gives null and choosing 4 gives 4.
  return chosen === effectiveFrequencyTier(null, options) ? null : chosen
}

export function effectiveFrequencyTier(stored: number | null, options: Options): number {
  return stored ?? defaultFrequencyTier(options) ?? USUAL_TIER
}

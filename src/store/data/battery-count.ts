/**
 * Turns raw battery counts into whole numbers, display texts and charge levels. Both formatters
 * rely on parseBatteryCount, whose null means that there is nothing to show. The keys of this
 * table also define the level names.
 */
const LEVEL_ICONS = {
  empty: 'ph-bold ph-battery-empty',
  low: 'ph-bold ph-battery-low',
  medium: 'ph-bold ph-battery-medium',
  high: 'ph-bold ph-battery-high',
  full: 'ph-bold ph-battery-full',
}
export type BatteryLevel = keyof typeof LEVEL_ICONS

/** A whole count from what the server says, which may be a text with thousands commas. */
export function parseBatteryCount(value: unknown): number | null {
  if (value === null || value === undefined) return null
  const text = String(value).trim().replaceAll(',', '')
  // An empty text has to become NaN, since Number('') is 0 and a blank balance would pass as zero.
  const count = typeof value === 'number' ? value : text ? Number(text) : NaN
  return Number.isFinite(count) && count >= 0 ? Math.trunc(count) : null
}

export function batteryLevelOf(count: number): BatteryLevel {
  if (count <= 0) return 'empty'
  if (count < 100) return 'low'
  if (count < 500) return 'medium'
  return count < 2000 ? 'high' : 'full'
}

export function batteryLevelIconClass(level: string): string {
  return LEVEL_ICONS[level as BatteryLevel] ?? LEVEL_ICONS.empty
}

export function formatBatteryCount(value: unknown): string | null {
  const count = parseBatteryCount(value)
  if (count === null) return null
  if (count >= 100_000_000) return `${Math.floor(count / 100_000_000)}亿`
  // Shortening starts at ten times the unit: 99,999 stays whole, while 345,678 becomes 34万.
  if (count >= 100_000) return `${Math.floor(count / 10_000)}万`
  return String(count)
}

export function formatPositiveBatteryCount(value: unknown): string | null {
  // Zero is falsy just like null, so both end as null here.
  return parseBatteryCount(value) ? formatBatteryCount(value) : null
}

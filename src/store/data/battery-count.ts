const LEVELS = ['empty', 'low', 'medium', 'high', 'full'] as const
export type BatteryLevel = (typeof LEVELS)[number]

/** A whole count from what the server says, which may be a text with thousands commas. */
export function parseBatteryCount(value: unknown): number | null {
  if (value === null || value === undefined) return null
  const text = String(value).trim().replaceAll(',', '')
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
  return `ph-bold ph-battery-${LEVELS.find((known) => known === level) ?? 'empty'}`
}

export function formatBatteryCount(value: unknown): string | null {
  const count = parseBatteryCount(value)
  if (count === null) return null
  if (count >= 100_000_000) return `${Math.floor(count / 100_000_000)}亿`
  if (count >= 100_000) return `${Math.floor(count / 10_000)}万`
  return String(count)
}

export function formatPositiveBatteryCount(value: unknown): string | null {
  return parseBatteryCount(value) ? formatBatteryCount(value) : null
}

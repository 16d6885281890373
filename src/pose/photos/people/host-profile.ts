import { HEIGHT_RANGE_CM } from '@/pose/engine/figures/proportions'
import { oneOf, trimmedText } from '@/platform/read-values'

/** The first whole number of a profile's height, within what the figures can be. */
export function parseHostHeight(value: unknown, fallback: number): number {
  const text = typeof value === 'number' && Number.isFinite(value) ? String(value) : trimmedText(value)
  const digits = /-?\d+/.exec(text)?.[0]
  if (!digits) return fallback
  return Math.min(HEIGHT_RANGE_CM.max, Math.max(HEIGHT_RANGE_CM.min, Number(digits)))
}

export const normalizeHostGender = (value: unknown): string => oneOf(['男', '女'], trimmedText(value)) ?? ''

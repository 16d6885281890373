export const ORVIL_UNIT = 'Orvil'

/** Whole cents, never below 0; 0 for what is no number. */
export function orvilCents(value: unknown): number {
  const cents = Math.round(typeof value === 'string' && !value.trim() ? NaN : Number(value))
  return Number.isFinite(cents) ? Math.max(0, cents) : 0
}

export function formatOrvilAmount(cents: unknown): string {
  const value = orvilCents(cents)
  return `${Math.floor(value / 100)}.${String(value % 100).padStart(2, '0')}`
}

export function formatOrvilAmountSpaced(cents: unknown): string {
  return `${formatOrvilAmount(cents)} ${ORVIL_UNIT}`
}

/** "12.5" for 1250: whole units, without the zeros at the end. */
export function formatPriceCents(cents: unknown): string {
  const value = Number(cents)
  return Number.isFinite(value) ? (value / 100).toFixed(2).replace(/\.?0+$/, '') : '—'
}

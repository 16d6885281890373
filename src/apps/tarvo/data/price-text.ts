/** What a shop takes for bringing the food. */
export const deliveryFeeText = (cents: number | null | undefined): string =>
  cents ? `配送费 ${formatPriceCents(cents)} Orvil` : '免配送费'

/** "12.5" for 1250: whole units, without the zeros at the end. */
export function formatPriceCents(cents: unknown): string {
  const value = Number(cents)
  return Number.isFinite(value) ? (value / 100).toFixed(2).replace(/\.?0+$/, '') : '—'
}

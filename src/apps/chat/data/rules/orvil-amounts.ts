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

export function formatOrvilAmountWithUnit(cents: unknown): string {
  return `${formatOrvilAmount(cents)}${ORVIL_UNIT}`
}

export function formatOrvilAmountSpaced(cents: unknown): string {
  return `${formatOrvilAmount(cents)} ${ORVIL_UNIT}`
}

/** Whole amounts without decimals. */
export function formatOrvilAmountCompact(cents: unknown): string {
  return formatOrvilAmount(cents).replace(/\.00$/, '')
}

/** Only for numbers: a text counts as no amount. */
export function formatOrvilAmountOrZero(cents: unknown): string {
  return formatOrvilAmount(typeof cents === 'number' ? cents : 0)
}

/** Whole units with decimals, in which money is sent; everywhere else it is in cents. */
export function orvilCentsToUnits(cents: number): number {
  const value = Math.round(cents)
  return Number.isSafeInteger(value) && value > 0 ? value / 100 : 0
}

/** The digits of a card in its four groups; none for a number that is no card's. */
export function splitOrvilCardNumber(cardNumber: string | null | undefined): string[] | null {
  const digits = (cardNumber ?? '').replace(/\D/g, '')
  return digits.length === 16 ? digits.match(/\d{4}/g) : null
}

export function formatOrvilCardNumber(cardNumber: string | null | undefined): string {
  return splitOrvilCardNumber(cardNumber)?.join(' ') ?? ''
}

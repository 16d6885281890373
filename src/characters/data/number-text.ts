/**
 * Reads whole numbers out of stored values and typed text, and prepares them for display. Stored
 * values may end in one of the units listed here, and the match is exact, so '175cM' is no number.
 * Everything that parses goes through parsePositiveInteger, which makes null the one sign for "not
 * a usable number". Typed text is treated more loosely: its digits are kept and cut to a maximum.
 */
const UNIT = /^(\d+)\s*(?:cm|CM|Cm|厘米|公分|岁|周岁)?$/

/**
 * Zero, negatives, fractions and numbers beyond the safe integer range give null. A text must
 * consist of digits alone, apart from space around it.
 */
export function parsePositiveInteger(value: unknown): number | null {
  if (typeof value !== 'number' && !(typeof value === 'string' && /^\d+$/.test(value.trim()))) return null
  const number = Number(value)
  return Number.isSafeInteger(number) && number > 0 ? number : null
}

/** Profiles hold ages and heights as bare numbers and with their unit. */
export function parseNumberWithUnit(value: unknown): number | null {
  const digits = typeof value === 'string' ? UNIT.exec(value.trim())?.[1] : value
  return parsePositiveInteger(digits)
}

export function formatNumberWithSuffix(value: unknown, suffix = ''): string {
  const number = parseNumberWithUnit(value)
  // A text that is no number is shown trimmed as it stands, and null or undefined as an empty
  // text.
  return number === null ? String(value ?? '').trim() : `${number}${suffix.trim()}`
}

export function clampInteger(value: number, min: number, max: number): number {
  return Math.min(Math.max(Math.trunc(value), min), max)
}

/** Which numbers the slider leaves to typing. */
export type CustomNumberMode = 'above-max' | 'outside'

export function isOutsideNumberRange(
  value: number | null,
  min: number,
  max: number,
  mode: CustomNumberMode,
): boolean {
  // No number at all isn't outside the range.
  if (value === null) return false
  return value > max || (mode === 'outside' && value < min)
}

/** What of a typed text counts. `clamped` tells that it was more than `max`. */
export function sanitizeCustomNumber(text: string, max: number): { value: string; clamped: boolean } {
  // The lookahead spares the last digit: '0042米' becomes '42' and '000' becomes '0'.
  const digits = text.replace(/\D/g, '').replace(/^0+(?=\d)/, '')
  // Very long digit strings lose precision as numbers, so they are treated as above the maximum
  // without being compared.
  const clamped = digits !== '' && (!Number.isSafeInteger(Number(digits)) || Number(digits) > max)
  return { value: clamped ? String(max) : digits, clamped }
}

export function isValidCustomNumber(text: string, max: number): boolean {
  const number = parsePositiveInteger(text)
  return number !== null && number <= max
}

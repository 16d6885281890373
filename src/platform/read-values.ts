/** Readers for what comes from outside: each gives its type, or the nothing of that type. */

export type Dictionary = Record<string, unknown>

export function isDictionary(value: unknown): value is Dictionary {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

/** The fields of an object; none for anything else. */
export function fieldsOf(value: unknown): Dictionary {
  return isDictionary(value) ? value : {}
}

export function textOf(value: unknown): string {
  return typeof value === 'string' ? value : ''
}

/** The trimmed text; empty for anything that is no text. */
export function trimmedText(value: unknown): string {
  return textOf(value).trim()
}

/** The same for ids and orders, which a server may also send as numbers. */
export function trimmedId(value: unknown): string {
  return typeof value === 'number' ? String(value) : trimmedText(value)
}

export function numberOf(value: unknown): number | null {
  return typeof value === 'number' && Number.isFinite(value) ? value : null
}

export function isWholeNumber(value: unknown): value is number {
  return Number.isInteger(value) && Number(value) >= 0
}

export function listOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : []
}

/** The value, when it is one of these texts. */
export function oneOf<const T extends string>(choices: readonly T[], value: unknown): T | undefined {
  return choices.find((choice) => choice === value)
}

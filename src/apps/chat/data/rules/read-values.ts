export type Dictionary = Record<string, unknown>

export function isDictionary(value: unknown): value is Dictionary {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

/** The trimmed text; empty for anything that is no text. */
export function trimmedText(value: unknown): string {
  return typeof value === 'string' ? value.trim() : ''
}

/** The same for ids and orders, which a server may also send as numbers. */
export function trimmedId(value: unknown): string {
  return typeof value === 'number' ? String(value) : trimmedText(value)
}

/** The value, when it is one of these texts. */
export function oneOf<const T extends string>(choices: readonly T[], value: unknown): T | undefined {
  return choices.find((choice) => choice === value)
}

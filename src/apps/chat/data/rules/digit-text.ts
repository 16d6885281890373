/** Revisions and orders travel as decimal digits of any length; null for anything else. */
export function digitText(value: unknown): string | null {
  return typeof value === 'string' && /^\d+$/.test(value) ? value : null
}

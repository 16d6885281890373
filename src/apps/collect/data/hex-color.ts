/** The colour as #RRGGBB in capitals, or the fallback. */
export function normalizeCollectHexColor(value: unknown, fallback: string): string {
  const hex = typeof value === 'string' ? value.trim().toUpperCase() : ''
  return /^#[\dA-F]{6}$/.test(hex) ? hex : fallback
}

/** A colour that may be left to the thing itself. */
export function optionalHexColor(value: unknown, fallback: string): string | null {
  return value === null || value === undefined ? null : normalizeCollectHexColor(value, fallback)
}

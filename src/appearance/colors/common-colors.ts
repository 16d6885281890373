/*
 * Keeps a short list of colours for each user in local storage, newest first. Adding and removing
 * start from the loaded list and write the result back. On the way the list is normalized, freed
 * of duplicates and cut to the limit, and an empty one becomes the defaults. When storage can't be
 * read or written, the caller still gets a list.
 */
import { getSessionUserId } from '@/core/session/access'
import { LocalStorageAdapter } from '@/platform/storage'
import { normalizeColorHex } from './color-math'

export const COMMON_COLOR_DEFAULTS: readonly string[] = Object.freeze([
  '#FFFFFF',
  '#191919',
  '#8A8A8A',
  '#FEE500',
  '#FF6B8A',
  '#8B5CF6',
  '#3B82F6',
  '#22C55E',
])
const LIMIT = 8

const store = new LocalStorageAdapter()

export function commonColorsStorageKey(userId = getSessionUserId()): string {
  // Without a user id, or with a blank one, the palette is kept under `anon`.
  return `cw:appearance-common-colors:${userId?.trim() || 'anon'}`
}

function sanitized(stored: unknown): string[] {
  if (!Array.isArray(stored)) return [...COMMON_COLOR_DEFAULTS]
  // The set keeps the first of two equal colours, so one put in front wins over its older place.
  // Null is filtered out before the cut and takes up none of the eight places.
  const colors = [...new Set(stored.map(normalizeColorHex))].filter((color) => color !== null).slice(0, LIMIT)
  return colors.length ? colors : [...COMMON_COLOR_DEFAULTS]
}

/** The colours that the user took last, newest first. */
export function loadCommonColors(userId = getSessionUserId()): string[] {
  try {
    const stored = store.getItem(commonColorsStorageKey(userId))
    if (stored) return sanitized(JSON.parse(stored))
    return saved([...COMMON_COLOR_DEFAULTS], userId)
  } catch {
    return [...COMMON_COLOR_DEFAULTS]
  }
}

function saved(colors: string[], userId: string | null | undefined): string[] {
  try {
    store.setItem(commonColorsStorageKey(userId ?? undefined), JSON.stringify(colors))
  } catch {
    // The palette starts over next time.
  }
  return colors
}

export function recordCommonColor(color: unknown, userId = getSessionUserId()): string[] {
  const hex = normalizeColorHex(color)
  const colors = loadCommonColors(userId)
  // A colour that can't be read leaves the list as it was.
  return saved(hex ? sanitized([hex, ...colors]) : colors, userId)
}

export function removeCommonColor(color: unknown, userId = getSessionUserId()): string[] {
  const hex = normalizeColorHex(color)
  return saved(sanitized(loadCommonColors(userId).filter((each) => each !== hex)), userId)
}

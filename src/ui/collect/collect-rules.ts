/*
 * Turns loosely typed values into the texts, timestamps, names and character references that a
 * notebook entry accepts. The functions keep no state and don't throw: what doesn't fit comes back
 * as '', undefined or null, or as a refusal that carries the text to show. Callers spread these
 * results into an input, so a detail that can't be used simply drops out.
 */
import { COLLECT_BODY_MAX_CHARS, COLLECT_BODY_TOO_LONG_TEXT } from '@/apps/collect/data/collect-texts'
import type { CollectIngestInput, CollectInputResult } from '@/apps/collect/data/ingest-input'

const CHARACTER_ID = /^[\da-f]{8}-[\da-f]{4}-[1-5][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i
const NOBODYS_NAMES = ['我', '对方', '已删除的角色']
const MAX_NAME = 128

export const refused = (error: string): CollectInputResult => ({ ok: false, error })

export const isUuid = (value: string): boolean => CHARACTER_ID.test(value.trim())

export function splitBodyAndTranslation(
  body: unknown,
  translation: unknown,
): { bodyText: string; zhTranslation?: string } {
  const bodyText = typeof body === 'string' ? body : ''
  const zhTranslation = typeof translation === 'string' ? translation.trim() : ''
  // A translation that only repeats the body is dropped: 'Hi' with ' Hi ' gives { bodyText: 'Hi'
  // }.
  if (!zhTranslation || zhTranslation === bodyText) return { bodyText }
  // Without a body the translation takes its place, so '' with '你好' gives { bodyText: '你好' }.
  return bodyText ? { bodyText, zhTranslation } : { bodyText: zhTranslation }
}

export function isCollectBodyTooLong(body: string, translation = ''): boolean {
  // The longer text decides; the two lengths aren't added up.
  return Math.max(body.length, translation.length) > COLLECT_BODY_MAX_CHARS
}

/** The input, unless its texts are longer than a notebook takes. */
export function unlessTooLong(input: CollectIngestInput): CollectInputResult {
  const isTooLong = isCollectBodyTooLong(input.bodyText ?? '', input.zhTranslation)
  return isTooLong ? refused(COLLECT_BODY_TOO_LONG_TEXT) : { ok: true, input }
}

export function toIsoTimestamp(value: unknown): string | undefined {
  // NaN stands for blank, non-string and unreadable values alike; toISOString would throw on it.
  const time = typeof value === 'string' && value.trim() ? Date.parse(value) : NaN
  return Number.isNaN(time) ? undefined : new Date(time).toISOString()
}

/** The name by which an entry may speak of somebody, or none. */
export function usableName(name: string | null | undefined): string {
  const trimmed = name?.trim() ?? ''
  // A name of 128 characters passes, one of 129 counts as none.
  return trimmed.length > MAX_NAME || NOBODYS_NAMES.includes(trimmed) ? '' : trimmed
}

export function relatedCharacterRef(
  id: string | null | undefined,
  name: string | null | undefined,
): { relatedCharacterId: string; relatedCharacterName: string } | null {
  const relatedCharacterId = id?.trim() ?? ''
  const relatedCharacterName = usableName(name)
  // Both or neither: an id without a usable name gives null, which spreads to nothing.
  return isUuid(relatedCharacterId) && relatedCharacterName
    ? { relatedCharacterId, relatedCharacterName }
    : null
}

/** Its Chinese text has been asked for and isn't there yet. */
export function isZhTranslationPending(
  canRequest: boolean | undefined,
  translation: string | null | undefined,
  isPending: boolean,
): boolean {
  return canRequest === true && !translation?.trim() && isPending
}

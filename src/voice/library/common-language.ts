import { trimmedText } from '@/platform/read-values'

export const DEFAULT_COMMON_LANGUAGE = '普通话'
export const MANDARIN_COMMON_LANGUAGES = Object.freeze([DEFAULT_COMMON_LANGUAGE, '中文', '汉语'])

/** The language that a character speaks, as its profile names it. */
export function normalizeCommonLanguage(language: unknown): string {
  return trimmedText(language) || DEFAULT_COMMON_LANGUAGE
}

export function isMandarinCommonLanguage(language: unknown): boolean {
  return MANDARIN_COMMON_LANGUAGES.includes(normalizeCommonLanguage(language))
}

import { trimmedText } from '@/platform/read-values'
import type { TtsVoice, VoiceLanguageOption } from './catalogue/tts-voice'
import { isMandarinCommonLanguage, normalizeCommonLanguage } from './common-language'

type LanguageOptions = readonly VoiceLanguageOption[] | null | undefined
type Languages = Pick<TtsVoice, 'ttsLanguage' | 'ttsLanguages'>

export const OFFICIAL_ACCENT_MISMATCH_TEXT = '请使用口音一致的官方声音'

export function isOfficialSelectableVoice(voice: Partial<TtsVoice> | null | undefined): boolean {
  return voice?.officialSelectable === true && !trimmedText(voice.ownerUserId)
}

/** As the user reads it; null for a language that isn't offered. */
export function languageLabelForValue(value: unknown, options: LanguageOptions): string | null {
  const wanted = trimmedText(value)
  return (wanted && options?.find((option) => option.value === wanted)?.label.trim()) || null
}

/** The voices' name for the language that a character speaks. */
export function languageValueForCommonLanguage(language: unknown, options: LanguageOptions): string | null {
  const wanted = normalizeCommonLanguage(language)
  const option = options?.find(({ value, label }) => label.trim() === wanted || value.trim() === wanted)
  return option?.value.trim() || null
}

interface LanguageMatch {
  commonLanguage: unknown
  languageOptions: LanguageOptions
}

export function ttsLanguageMatchesCommonLanguage({
  ttsLanguage,
  commonLanguage,
  languageOptions,
}: LanguageMatch & { ttsLanguage: unknown }): boolean {
  return languageLabelForValue(ttsLanguage, languageOptions) === normalizeCommonLanguage(commonLanguage)
}

/** Those that the voice lists, or else its first one alone. */
export function voiceLanguages({ ttsLanguage, ttsLanguages }: Languages): string[] {
  const listed = (Array.isArray(ttsLanguages) ? ttsLanguages : []).map(trimmedText).filter(Boolean)
  return listed.length ? listed : [trimmedText(ttsLanguage)].filter(Boolean)
}

export function voiceSupportsCommonLanguage({
  voice,
  ...match
}: LanguageMatch & { voice: Languages }): boolean {
  return voiceLanguages(voice).some((ttsLanguage) =>
    ttsLanguageMatchesCommonLanguage({ ttsLanguage, ...match }),
  )
}

/** An official voice can't be given to a character whose language it doesn't speak. Mandarin is spoken by all. */
export function hasOfficialAccentMismatch({
  commonLanguage,
  voice,
  languageOptions,
}: LanguageMatch & { voice: TtsVoice | null | undefined }): boolean {
  if (!voice || !isOfficialSelectableVoice(voice) || isMandarinCommonLanguage(commonLanguage)) return false
  if (!languageOptions?.length) return false
  return !voiceSupportsCommonLanguage({ voice, commonLanguage, languageOptions })
}

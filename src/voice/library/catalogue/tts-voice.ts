/*
 * Turns untyped server answers into voices and editor options. Readers drop an entry that fails
 * its check instead of throwing, so one bad record costs only itself. A list of voices passes
 * through the guard `isTtsVoice`, while the editor options are rebuilt field by field with two
 * helpers at the end.
 */
import { isDictionary, trimmedText, type Dictionary } from '@/platform/read-values'

/** A voice that a character can speak with, as the server lists it. */
export interface TtsVoice {
  voiceId: string
  displayTitle?: string | null
  gender?: string | null
  /** The first of those that it speaks. */
  ttsLanguage?: string | null
  ttsLanguages?: string[] | null
  /** For an official voice the user's own. */
  ttsSpeed?: number | null
  provider?: string | null
  /** Empty for an official voice. */
  ownerUserId?: string | null
  officialSelectable?: boolean
  previewAudioUrl?: string | null
  displayTags?: string[] | null
  enabled?: boolean
  officialSortOrder?: number | null
}

export interface VoiceLanguageOption {
  /** As it stands in voices. */
  value: string
  /** As it stands in characters' profiles. */
  label: string
}

export interface VoiceSpeedOption {
  value: number
  label: string
}

export interface PreviewPresets {
  short: string
  medium: string
  long: string
}

export interface TtsEditorOptions {
  languageOptions: VoiceLanguageOption[]
  speedOptions: VoiceSpeedOption[]
  /** By language value. */
  previewPresets: Record<string, Partial<PreviewPresets>>
  previewTextMaxLength?: number
  previewGenerationLimit?: number
  defaults: { ttsLanguage?: string; ttsSpeed?: number }
}

export const DEFAULT_TTS_LANGUAGE = 'Chinese'
const UNNAMED = '未命名声音'

export const voiceTitle = ({ displayTitle }: Pick<TtsVoice, 'displayTitle'>): string =>
  trimmedText(displayTitle) || UNNAMED

/**
 * Only the id is checked. The other fields stay as the server sent them, whatever the type says,
 * and the id itself is not trimmed here.
 */
export function isTtsVoice(value: unknown): value is TtsVoice & Dictionary {
  return isDictionary(value) && trimmedText(value.voiceId) !== ''
}

export const readTtsVoices = (items: unknown): TtsVoice[] =>
  Array.isArray(items) ? items.filter(isTtsVoice) : []

export function readEditorOptions(config: Dictionary): TtsEditorOptions {
  const { languageOptions, speedOptions, previewPresets, defaults } = config
  // A missing or malformed `defaults` leaves both values undefined, not an error.
  const { ttsLanguage, ttsSpeed } = isDictionary(defaults) ? defaults : {}
  return {
    languageOptions: optionsIn(languageOptions).map(({ value, label }) => ({ value: String(value), label })),
    speedOptions: optionsIn(speedOptions)
      .map(({ value, label }) => ({ value: Number(value), label }))
      .filter(({ value }) => Number.isFinite(value)),
    previewPresets: isDictionary(previewPresets)
      ? (previewPresets as TtsEditorOptions['previewPresets'])
      : {},
    previewTextMaxLength: countOf(config.previewTextMaxLength),
    previewGenerationLimit: countOf(config.previewGenerationLimit),
    defaults: { ttsLanguage: trimmedText(ttsLanguage) || undefined, ttsSpeed: countOf(ttsSpeed) },
  }
}

/**
 * Only the label is checked here, so each caller converts `value` itself: a speed of '1.2' becomes
 * 1.2, while 'fast' becomes NaN and is filtered out.
 */
const optionsIn = (list: unknown) =>
  (Array.isArray(list) ? list : []).filter(
    (option): option is { value: unknown; label: string } =>
      isDictionary(option) && typeof option.label === 'string',
  )

/**
 * Whatever is not above zero counts as not set: '3' gives 3, but 0, -1 and 'x' give undefined.
 */
const countOf = (value: unknown) => (Number(value) > 0 ? Number(value) : undefined)

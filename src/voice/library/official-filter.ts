/*
 * Turns a gender and an accent into the list of official voices to show, and supplies the opening
 * filter, the accent options and the chips that go with it. Nothing here holds state: the caller
 * keeps the filter and passes in voices and language options. The list and the check on a selected
 * voice share one predicate, so they can't disagree about a listed voice.
 */
import { trimmedText } from '@/platform/read-values'
import { languageLabelForValue, languageValueForCommonLanguage, voiceLanguages } from './accent-rule'
import { DEFAULT_TTS_LANGUAGE, type TtsVoice, type VoiceLanguageOption } from './catalogue/tts-voice'

export type VoiceGender = 'male' | 'female'

export interface VoiceFilter {
  gender: 'all' | VoiceGender
  /** `all` or a language value. */
  accent: string
}

export interface VoiceFilterChip {
  key: keyof VoiceFilter
  label: string
}

type LanguageOptions = readonly VoiceLanguageOption[]

export const GENDER_FILTER_OPTIONS = Object.freeze([
  { label: '全部', value: 'all' },
  { label: '男', value: 'male' },
  { label: '女', value: 'female' },
] as const)

export const defaultVoiceFilter = (): VoiceFilter => ({ gender: 'all', accent: 'all' })

export const isVoiceFilterActive = ({ gender, accent }: VoiceFilter): boolean =>
  gender !== 'all' || accent !== 'all'

/**
 * Accepts anything: null becomes an empty text, and what isn't recognised gives null instead of a
 * guess. ` FEMALE ` and 女 both give `female`.
 */
export function normalizeVoiceGender(value: unknown): VoiceGender | null {
  const gender = String(value ?? '')
    .trim()
    .toLowerCase()
  if (gender === 'female' || gender === '女') return 'female'
  return gender === 'male' || gender === '男' ? 'male' : null
}

export const voicePrimaryLanguage = ({ ttsLanguage }: Pick<TtsVoice, 'ttsLanguage'>): string =>
  trimmedText(ttsLanguage) || DEFAULT_TTS_LANGUAGE

/** A voice that names no language counts as Chinese here. */
function spokenBy(voice: TtsVoice): string[] {
  const languages = voiceLanguages(voice)
  return languages.length ? languages : [DEFAULT_TTS_LANGUAGE]
}

const hasAccent = (voice: TtsVoice, accent: string) => accent === 'all' || spokenBy(voice).includes(accent)

/**
 * A voice whose gender can't be read normalizes to null, so it passes under `all` but under
 * neither gender.
 */
const passes = (voice: TtsVoice, { gender, accent }: VoiceFilter) =>
  (gender === 'all' || normalizeVoiceGender(voice.gender) === gender) && hasAccent(voice, accent)

export const filterOfficialVoices = (voices: readonly TtsVoice[], filter: VoiceFilter): TtsVoice[] =>
  voices.filter((voice) => passes(voice, filter))

/** Those with the accent first. */
export function orderVoicesByAccent(voices: readonly TtsVoice[], accent: string): TtsVoice[] {
  // Two passes with opposite tests keep the order inside each group and neither lose nor repeat a
  // voice. With `all` the first group is the whole list.
  return [
    ...voices.filter((voice) => hasAccent(voice, accent)),
    ...voices.filter((voice) => !hasAccent(voice, accent)),
  ]
}

/** Only languages that some voice speaks. */
export function accentFilterOptions(
  voices: readonly TtsVoice[],
  languageOptions: LanguageOptions,
): VoiceLanguageOption[] {
  // A voice without a language adds Chinese to the set. The result follows the order of the
  // options, not that of the voices.
  const spoken = new Set(voices.flatMap(spokenBy))
  return languageOptions.filter(({ value }) => spoken.has(value))
}

/** What suits a character. */
export function defaultVoiceFilterFor({
  gender,
  commonLanguage,
  languageOptions,
}: {
  gender: unknown
  commonLanguage: unknown
  languageOptions: LanguageOptions
}): VoiceFilter {
  // Both lookups may give null, which widens that field to `all`. 四川话 has no option of its own, so
  // it leaves the accent open.
  return {
    gender: normalizeVoiceGender(gender) ?? 'all',
    accent: languageValueForCommonLanguage(commonLanguage, languageOptions) ?? 'all',
  }
}

export function voiceFilterChips({
  filter: { gender, accent },
  languageOptions,
}: {
  filter: VoiceFilter
  languageOptions: LanguageOptions
}): VoiceFilterChip[] {
  const chips: VoiceFilterChip[] = []
  if (gender !== 'all') chips.push({ key: 'gender', label: gender === 'male' ? '男' : '女' })
  // An accent without a matching option is shown by its own value, so a filter that is in force
  // still gets a chip that can be seen.
  const label = accent === 'all' ? '' : (languageLabelForValue(accent, languageOptions) ?? accent.trim())
  if (label) chips.push({ key: 'accent', label })
  return chips
}

/** True also for a voice that isn't in the list, such as one of the user's own. */
export function selectedVoiceMatchesFilter(
  voiceId: string | null | undefined,
  voices: readonly TtsVoice[],
  filter: VoiceFilter,
): boolean {
  const id = voiceId?.trim()
  // Ids are trimmed on both sides. An empty or absent id finds no voice, which counts as a match
  // below.
  const voice = id && voices.find((each) => each.voiceId.trim() === id)
  return !voice || passes(voice, filter)
}

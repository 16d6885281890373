/*
 * Turns the official catalogue into a short list for one character and keeps room for a chosen
 * voice that isn't in it. Voices are filtered, freed of duplicates, sorted and cut before they
 * become candidates. The caller then passes the resulting ids to resolveHeldVoiceId, and its
 * answer to withHeldVoice, which puts that voice first. All of it is computed from the arguments,
 * so the caller has to remember the held id between calls.
 */
import { trimmedText } from '@/platform/read-values'
import { ttsLanguageMatchesCommonLanguage } from '@/voice/library/accent-rule'
import type { TtsVoice, VoiceLanguageOption } from '@/voice/library/catalogue/tts-voice'
import { normalizeVoiceGender, voicePrimaryLanguage } from '@/voice/library/official-filter'

/** A voice that can be heard and chosen in the stage itself. */
export interface WriterVoiceCandidate {
  voiceId: string
  title: string
  /** Empty only for a voice from elsewhere. */
  previewAudioUrl: string
}

const USUAL_LIMIT = 4

type TitleFor = (voice: TtsVoice) => string

const candidateOf = (voice: TtsVoice, titleFor: TitleFor): WriterVoiceCandidate => ({
  voiceId: voice.voiceId.trim(),
  title: titleFor(voice),
  previewAudioUrl: trimmedText(voice.previewAudioUrl),
})

export interface VoiceWishes {
  officialVoices: readonly TtsVoice[]
  gender: unknown
  commonLanguage: unknown
  languageOptions: readonly VoiceLanguageOption[] | null | undefined
  limit?: unknown
  titleFor: TitleFor
}

/** The first official voices that suit a character's gender and language. */
export function recommendWriterVoices(wishes: VoiceWishes): WriterVoiceCandidate[] {
  const { officialVoices, commonLanguage, languageOptions, limit, titleFor } = wishes
  // A gender that normalizes to an empty value switches the gender filter off.
  const gender = normalizeVoiceGender(wishes.gender)
  const suits = (voice: TtsVoice) =>
    voice.officialSelectable !== false &&
    voice.enabled !== false &&
    trimmedText(voice.previewAudioUrl) !== '' &&
    (!gender || normalizeVoiceGender(voice.gender) === gender) &&
    ttsLanguageMatchesCommonLanguage({
      ttsLanguage: voicePrimaryLanguage(voice),
      commonLanguage,
      languageOptions,
    })
  const byId = new Map<string, TtsVoice>()
  for (const voice of officialVoices) {
    const id = voice.voiceId.trim()
    // The first suitable voice wins an id. An unsuitable one isn't recorded, so a later entry with
    // the same id can still take the place.
    if (id && !byId.has(id) && suits(voice)) byId.set(id, voice)
  }
  // A voice without a usable order ranks as 0, ahead of one with 1 and level with an explicit 0.
  const rank = ({ officialSortOrder: order }: TtsVoice) =>
    typeof order === 'number' && Number.isFinite(order) ? order : 0
  const count = typeof limit === 'number' && Number.isInteger(limit) && limit > 0 ? limit : USUAL_LIMIT
  return [...byId.values()]
    .sort((a, b) => rank(a) - rank(b) || a.voiceId.localeCompare(b.voiceId))
    .slice(0, count)
    .map((voice) => candidateOf(voice, titleFor))
}

/** Which voice from outside the recommendations keeps its place at the top. */
export function resolveHeldVoiceId(given: {
  recommendedIds: readonly string[]
  selectedId: string
  heldExtraId: string
  languageChanged: boolean
  selectionChanged: boolean
}): string | null {
  const { recommendedIds, languageChanged, selectionChanged } = given
  const [selected, held] = [given.selectedId.trim(), given.heldExtraId.trim()]
  const isExtra = (id: string) => id !== '' && !recommendedIds.includes(id)
  // A new language brings a new list, so the old extra stays only if it is the current choice.
  if (languageChanged) return isExtra(held) && held === selected ? held : null
  // With a recommended and x selected from elsewhere, x is held; choosing a afterwards falls
  // through to the next line, which keeps x.
  if (selectionChanged && isExtra(selected)) return selected
  return isExtra(held) ? held : null
}

export function withHeldVoice(
  candidates: readonly WriterVoiceCandidate[],
  heldId: string | null,
  allVoices: readonly TtsVoice[],
  titleFor: TitleFor,
): WriterVoiceCandidate[] {
  const isListed = !heldId || candidates.some(({ voiceId }) => voiceId === heldId)
  // An id that no voice has adds nothing, and the candidates come back as a plain copy.
  const held = !isListed && allVoices.find(({ voiceId }) => voiceId.trim() === heldId)
  return held ? [candidateOf(held, titleFor), ...candidates] : [...candidates]
}

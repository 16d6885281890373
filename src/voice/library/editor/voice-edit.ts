/*
 * Holds the rules for editing a voice, free of page state: which voices are official, how stored
 * values are fitted to the offer, and what may be sent. buildVoiceEditPatch picks the fields that
 * count for a kind, and changes are found by comparing two such patches. So an edit to a field
 * that wouldn't be sent doesn't make the voice savable.
 */
import { trimmedText } from '@/platform/read-values'
import { voiceLanguages } from '../accent-rule'
import {
  DEFAULT_TTS_LANGUAGE,
  type TtsVoice,
  type VoiceLanguageOption,
  type VoiceSpeedOption,
} from '../catalogue/tts-voice'

/** What can be changed: an official voice's speed, all of an own voice, or only its name. */
export type VoiceEditMode = 'official-speed' | 'mine' | 'title-only'

export interface VoiceEditValues {
  displayTitle: string
  ttsSpeed: number
  ttsLanguage: string
}

export interface VoiceEditKind {
  mode: VoiceEditMode
  /** An official voice that can speak with several accents. */
  isMinimax: boolean
}

export const MAX_VOICE_NAME = 20

/**
 * An empty owner id counts as none.
 */
export const isOfficialVoice = ({ ownerUserId }: Pick<TtsVoice, 'ownerUserId'>): boolean => !ownerUserId

export const isMinimaxOfficialVoice = (voice: Pick<TtsVoice, 'ownerUserId' | 'provider'>): boolean =>
  isOfficialVoice(voice) && trimmedText(voice.provider).toLowerCase() === 'minimax'

/** Of two equally near ones the first. */
export function nearestSpeedOption(
  speed: unknown,
  options: readonly VoiceSpeedOption[],
  fallback: number,
): number {
  // Number would turn null into 0 and so choose the slowest speed, hence NaN, which leads to the
  // fallback.
  const wanted = speed === null || speed === undefined ? NaN : Number(speed)
  if (!Number.isFinite(wanted) || !options.length) return fallback
  const distance = ({ value }: VoiceSpeedOption) => Math.abs(value - wanted)
  // Only a strictly smaller distance replaces the choice: for 0.9 among 0.8, 1 and 1.2 it stays at
  // 0.8.
  return options.reduce((nearest, option) => (distance(option) < distance(nearest) ? option : nearest)).value
}

export function pickLanguageOption(
  value: unknown,
  options: readonly VoiceLanguageOption[],
  fallback: string,
): string {
  const offered = options.map((option) => option.value)
  // The fallback too must be on offer, else the first option is taken. It is returned unchecked
  // only when there are no options.
  return [trimmedText(value), fallback].find((each) => offered.includes(each)) ?? offered[0] ?? fallback
}

export function voiceAccentOptions(
  voice: Pick<TtsVoice, 'ttsLanguage' | 'ttsLanguages'>,
  options: readonly VoiceLanguageOption[],
): VoiceLanguageOption[] {
  const spoken = voiceLanguages(voice)
  // A voice that names no language is offered just the default one.
  return options.filter(({ value }) => (spoken.length ? spoken : [DEFAULT_TTS_LANGUAGE]).includes(value))
}

/** The request for what this kind of voice can have changed. */
export function buildVoiceEditPatch(
  { displayTitle, ttsSpeed, ttsLanguage }: VoiceEditValues,
  { mode, isMinimax }: VoiceEditKind,
): Partial<VoiceEditValues> {
  if (mode === 'title-only') return { displayTitle: displayTitle.trim() }
  if (mode === 'mine') return { displayTitle: displayTitle.trim(), ttsSpeed, ttsLanguage }
  return isMinimax ? { ttsSpeed, ttsLanguage } : { ttsSpeed }
}

export function hasVoiceEditChanges(
  before: VoiceEditValues,
  now: VoiceEditValues,
  kind: VoiceEditKind,
): boolean {
  // Comparing as text works because both patches come from the same kind and so have the same
  // fields in the same order.
  return JSON.stringify(buildVoiceEditPatch(before, kind)) !== JSON.stringify(buildVoiceEditPatch(now, kind))
}

export function canSaveVoiceEdit(
  before: VoiceEditValues | null,
  now: VoiceEditValues,
  kind: VoiceEditKind,
): boolean {
  if (!before || !hasVoiceEditChanges(before, now, kind)) return false
  const { length } = now.displayTitle.trim()
  // The patch of an official voice has no name, so the length matters only for the other modes.
  return kind.mode === 'official-speed' || (length > 0 && length <= MAX_VOICE_NAME)
}

import type { Backend } from '../context'
import { ApiFailure, text } from '../http'
import { OFFICIAL_VOICES, previewTextsOf } from '../people/voices'

/** What a user has set for a voice. */
interface VoiceSettings {
  ttsSpeed?: number
  ttsLanguage?: string
}

/** A voice that a user has cloned. */
export interface OwnVoice {
  voiceId: string
  ownerUserId: string
  displayTitle: string
  ttsLanguage: string
  ttsSpeed: number
  previewText: string
}

export interface StoredDraft {
  draftId: string
  ownerUserId: string
  voiceId: string
  objectKey: string
  ttsLanguage: string
  previewText: string
  previewCount: number
  /** Until then it is being made. */
  readyAt: number
  /** Why nothing came of it. */
  errorMessage?: string
}

interface VoiceBook {
  own: Record<string, OwnVoice>
  drafts: Record<string, StoredDraft>
  settings: Record<string, Record<string, VoiceSettings>>
  /** By user, how the next voice in the making fails. */
  nextError?: Record<string, string>
}

export const voicesIn = (backend: Backend): VoiceBook =>
  backend.state.slice<VoiceBook>('voices', () => ({ own: {}, drafts: {}, settings: {} }))

export const previewUrl = (voiceId: string, text: string, speed = 1): string =>
  `/media/voices/${encodeURIComponent(voiceId)}/preview.wav?${new URLSearchParams({ text, speed: String(speed) })}`

export function officialVoicesFor(backend: Backend, userId: string) {
  const chosen = voicesIn(backend).settings[userId] ?? {}
  return OFFICIAL_VOICES.map(
    ({ key, title, gender, languages, tags, provider, isRetired, isForPhone }, index) => {
      const { ttsSpeed = 1, ttsLanguage = languages[0] ?? '' } = chosen[key] ?? {}
      return {
        voiceId: key,
        displayTitle: title,
        gender,
        ttsLanguage,
        ttsLanguages: languages,
        ttsSpeed,
        provider: provider ?? 'local',
        ownerUserId: null,
        officialSelectable: !isForPhone,
        enabled: !isRetired,
        officialSortOrder: index + 1,
        displayTags: tags,
        previewAudioUrl: previewUrl(key, previewTextsOf(ttsLanguage).medium, ttsSpeed),
      }
    },
  )
}

export function ownVoicesFor(backend: Backend, userId: string) {
  return Object.values(voicesIn(backend).own)
    .filter(({ ownerUserId }) => ownerUserId === userId)
    .reverse()
    .map(ownVoiceForClient)
}

export const ownVoiceForClient = ({ previewText, ...voice }: OwnVoice) => ({
  ...voice,
  ttsLanguages: [],
  provider: 'local',
  officialSelectable: false,
  enabled: true,
  previewAudioUrl: previewUrl(voice.voiceId, previewText, voice.ttsSpeed),
})

/** A voice of the library, or one of the user's own: nobody speaks with another user's voice. */
export function usableVoice(backend: Backend, userId: string, value: unknown): string | null {
  const id = text(value)
  const isOfficial = OFFICIAL_VOICES.some(({ key, isForPhone }) => key === id && !isForPhone)
  if (id && !isOfficial && voicesIn(backend).own[id]?.ownerUserId !== userId) {
    throw new ApiFailure(404, 'tts_voice_not_found')
  }
  return id || null
}

/** How fast this user wants to hear the voice. */
export function speedOfVoice(backend: Backend, userId: string, voiceId: string | null): number {
  const { own, settings } = voicesIn(backend)
  const voice = own[voiceId ?? '']
  if (voice?.ownerUserId === userId) return voice.ttsSpeed
  return settings[userId]?.[voiceId ?? '']?.ttsSpeed ?? 1
}

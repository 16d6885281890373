/*
 * Gives chat messages their sound, spoken in a character's voice or recorded by the user, by
 * writing a URL and a length into the metadata. `speakMessage` keeps a voice URL that is already
 * there, while `respeakMessage` replaces it once voice or speed differ. Speaking makes no audio
 * yet: the URL only names the voice and the seconds, and `humming` makes a sound from such a pair.
 */
import { matchSmallCommand } from '../../src/apps/chat/room/small-commands/match-small-command'
import { wavFile } from '../art/wav'
import type { Backend } from '../context'
import { findByVirtualAccount, type CharacterRecord } from '../domains/characters'
import { mediaUrl, ownMediaKey } from '../domains/media'
import { ApiFailure } from '../http'
import { topicOf } from '../people/topics'
import { pitchOf } from '../people/voices'
import { speedOfVoice } from '../voices/records'
import type { StoredMessage } from './records'

const PER_SECOND = 3.8
const SAMPLE_RATE = 8000

/** Has the sender's voice speak the message, unless it already did. */
export function speakMessage(backend: Backend, message: StoredMessage): StoredMessage {
  return message.metadata?.voiceUrl ? message : speakAgain(backend, message)
}

function speakAgain(backend: Backend, message: StoredMessage): StoredMessage {
  const { voice, speed } = voiceOf(backend, message)
  // 20 characters at speed 1 take 20 / 3.8 = 5.26, so 6 seconds; at speed 2 they take 3. An empty
  // message still gets 1 second, and a long one stops at 60.
  const seconds = Math.min(60, Math.max(1, Math.ceil(message.body.trim().length / PER_SECOND / speed)))
  message.metadata = {
    ...message.metadata,
    ttsVoiceId: voice,
    ttsSpeed: speed,
    voiceUrl: `/media/speech/${encodeURIComponent(voice)}/${seconds}.wav`,
    mediaDuration: seconds * 1000,
  }
  backend.state.changed()
  return message
}

export function respeakMessage(backend: Backend, message: StoredMessage, confirmed: boolean): StoredMessage {
  const { voice, speed } = voiceOf(backend, message)
  const { ttsVoiceId, ttsSpeed = 1 } = message.metadata ?? {}
  // Unchanged settings are refused even when confirmed, so this check comes before the one for
  // consent. A message without a stored speed counts as spoken at speed 1.
  if (ttsVoiceId === voice && ttsSpeed === speed) {
    throw new ApiFailure(409, 'wechat_voice_tts_settings_unchanged')
  }
  if (!confirmed) throw new ApiFailure(409, 'wechat_voice_tts_revoice_confirmation_required')
  return speakAgain(backend, message)
}

/** Whether the character answers this with its voice. */
export function speaksAloud(speaker: CharacterRecord, answered: StoredMessage | undefined): boolean {
  if (!speaker.wechatVoiceEnabled || !voiceIdOf(speaker)) return false
  const asked = answered?.body ?? ''
  const wantsVoice = matchSmallCommand(asked)?.id === 'voice_request' || topicOf(asked) === 'askVoice'
  return speaker.isVoiceOnly === true || wantsVoice
}

/** Gives the user's voice message its recording, which must be an upload of their own. */
export function attachRecording(
  backend: Backend,
  userId: string,
  message: StoredMessage,
  { objectKey, duration }: Record<string, unknown>,
): StoredMessage {
  const key = ownMediaKey(backend, userId, objectKey)
  if (message.messageKind !== 'voice') throw new ApiFailure(400, 'voice_message_required')
  // A missing or unreadable duration fails the test below and leaves `mediaDuration` as it was;
  // 2.5 seconds become 2500 milliseconds.
  const seconds = Number(duration)
  message.metadata = {
    ...message.metadata,
    voiceObjectKey: key,
    voiceUrl: mediaUrl(key),
    ...(seconds > 0 && { mediaDuration: Math.round(seconds * 1000) }),
  }
  backend.state.changed()
  return message
}

/**
 * Goes by the sender's present settings, not by those stored in the message. It throws when there
 * is no sender or no voice, before the callers have changed any metadata.
 */
function voiceOf(backend: Backend, { senderVirtualAccountId }: StoredMessage) {
  const sender = senderVirtualAccountId ? findByVirtualAccount(backend, senderVirtualAccountId) : null
  const voice = sender && voiceIdOf(sender)
  if (!voice) throw new ApiFailure(409, 'wechat_voice_tts_voice_missing')
  return { voice, speed: speedOfVoice(backend, sender.ownerUserId, voice) }
}

/** Who comes without a voice speaks once one has been chosen, and whose is taken away falls silent. */
export function voiceIdOf({ characterType, ttsVoiceId }: CharacterRecord): string | null {
  // A persona gets null even if a voice id is stored for it.
  return characterType === 'npc' ? ttsVoiceId : null
}

/** Speech without words: a hum of the given length, at a pitch of its own for each voice. */
export function humming(voice: string, seconds: number): Uint8Array<ArrayBuffer> {
  const pitch = pitchOf(voice)
  let phase = 0
  return wavFile(Math.min(60, Math.max(1, seconds)), SAMPLE_RATE, (time) => {
    // Runs from 0 to 1 for each syllable; the sine of it below swells from silence and back, so
    // syllables join without a click.
    const syllable = (time * PER_SECOND) % 1
    // The pitch sways by up to 12 percent, so the phase is added up sample by sample to keep the
    // wave unbroken. This relies on the samples being asked for once each and in order.
    phase += (2 * Math.PI * pitch * (1 + 0.12 * Math.sin(time * 2.3))) / SAMPLE_RATE
    return Math.sin(phase) * Math.sin(Math.PI * syllable) * 0.15
  })
}

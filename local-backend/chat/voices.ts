import type { Backend } from '../context'
import { findByVirtualAccount } from '../domains/characters'
import { mediaUrl, ownMediaKey } from '../domains/media'
import { ApiFailure } from '../http'
import type { StoredMessage } from './records'

const PER_SECOND = 3.8
const SAMPLE_RATE = 8000

/** Has the sender's voice speak the message; with the voice unchanged there is nothing to speak again. */
export function speakMessage(backend: Backend, message: StoredMessage): StoredMessage {
  const voice = voiceOf(backend, message)
  if (message.metadata?.voiceUrl && message.metadata.ttsVoiceId === voice) return message
  const seconds = Math.min(60, Math.max(1, Math.ceil(message.body.trim().length / PER_SECOND)))
  message.metadata = {
    ...message.metadata,
    ttsVoiceId: voice,
    voiceUrl: `/media/speech/${encodeURIComponent(voice)}/${seconds}.wav`,
    mediaDuration: seconds * 1000,
  }
  backend.state.changed()
  return message
}

export function respeakMessage(backend: Backend, message: StoredMessage, confirmed: boolean): StoredMessage {
  if (message.metadata?.ttsVoiceId === voiceOf(backend, message)) {
    throw new ApiFailure(409, 'wechat_voice_tts_settings_unchanged')
  }
  if (!confirmed) throw new ApiFailure(409, 'wechat_voice_tts_revoice_confirmation_required')
  return speakMessage(backend, message)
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

/** The first friends come with a voice; others speak once theirs has been chosen. */
function voiceOf(backend: Backend, { senderVirtualAccountId }: StoredMessage): string {
  const sender = senderVirtualAccountId ? findByVirtualAccount(backend, senderVirtualAccountId) : null
  const voice = sender?.characterType === 'npc' && (sender.ttsVoiceId ?? sender.manner)
  if (!voice) throw new ApiFailure(409, 'wechat_voice_tts_voice_missing')
  return voice
}

/** Speech without words: a hum of the given length, at a pitch of its own for each voice. */
export function humming(voice: string, seconds: number): Uint8Array<ArrayBuffer> {
  const samples = Math.round(Math.min(60, Math.max(1, seconds)) * SAMPLE_RATE)
  const bytes = new Uint8Array(44 + samples * 2)
  const view = new DataView(bytes.buffer)
  const write = (at: number, word: string) => bytes.set(new TextEncoder().encode(word), at)
  write(0, 'RIFF')
  view.setUint32(4, 36 + samples * 2, true)
  write(8, 'WAVEfmt ')
  view.setUint32(16, 16, true)
  view.setUint16(20, 1, true)
  view.setUint16(22, 1, true)
  view.setUint32(24, SAMPLE_RATE, true)
  view.setUint32(28, SAMPLE_RATE * 2, true)
  view.setUint16(32, 2, true)
  view.setUint16(34, 16, true)
  write(36, 'data')
  view.setUint32(40, samples * 2, true)

  const pitch = 180 + ([...voice].reduce((sum, letter) => sum + letter.charCodeAt(0), 0) % 8) * 20
  let phase = 0
  for (let i = 0; i < samples; i++) {
    const time = i / SAMPLE_RATE
    const syllable = (time * PER_SECOND) % 1
    phase += (2 * Math.PI * pitch * (1 + 0.12 * Math.sin(time * 2.3))) / SAMPLE_RATE
    view.setInt16(44 + i * 2, Math.sin(phase) * Math.sin(Math.PI * syllable) * 5000, true)
  }
  return bytes
}

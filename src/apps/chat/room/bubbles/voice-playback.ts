import { shallowRef } from 'vue'
import { errorCodeOf } from '@/ui/chat/voice-error-texts'
import { reportAudioPlaybackTelemetry } from '@/ui/media/audio-playback-telemetry'
import { playSilentPrimer, unloadAudio } from '@/ui/media/audio-primer'
import {
  prepareSpeechPlayback,
  releaseSpeechWebMediaPlayback,
  type SpeechPlaybackReport,
} from '@/ui/speech/speech-playback'

const LONGEST_WAIT_MS = 10_000
const LEAST_MS = 800
const VOICE_MISSING = 'wechat_voice_tts_voice_missing'
const VOICELESS = { msPerSecond: 240, mostMs: 1600 }

export interface VoicePlaybackRequest {
  messageId: string
  voiceUrl: string
  blockSide: 'user' | 'npc'
  /** What the bubble says. */
  fallbackDurationSeconds: number
  /** Has the character read the message aloud; '' when there is nothing to hear. */
  requestVoiceTts?: (messageId: string) => Promise<string>
}

/** One tap on a voice message. Whoever waits goes on only while its attempt is the current one. */
type Attempt = VoicePlaybackRequest

const current = shallowRef<Attempt | null>(null)
let audio: { element: HTMLAudioElement; url: string } | null = null
let primer: ReturnType<typeof playSilentPrimer> | null = null
let timer: ReturnType<typeof setTimeout> | undefined
let session: Promise<unknown> = Promise.resolve()
/** Recordings of the user's own that were let go while they played. */
const deferredUrls = new Set<string>()
const endCallbacks = new Map<string, Set<() => void>>()

export function isWechatVoiceMessagePlaying(messageId: string): boolean {
  return current.value?.messageId === messageId
}

/** '' while nothing plays. */
export function playingVoiceMessageId(): string {
  return current.value?.messageId ?? ''
}

/** Stops that message, or without an id whatever plays. */
export function stopWechatVoiceMessagePlayback(messageId?: string): void {
  const attempt = current.value
  if (!attempt || (messageId !== undefined && attempt.messageId !== messageId)) return
  stopAudio()
  void inSession(releaseSpeechWebMediaPlayback)
  current.value = null
  tellEnd(attempt)
}

/** Plays the message, or stops it when it plays already. The latest tap wins. */
export async function toggleWechatVoiceMessagePlayback(request: VoicePlaybackRequest): Promise<void> {
  const attempt = { ...request, messageId: request.messageId.trim() }
  if (!attempt.messageId) return
  if (isWechatVoiceMessagePlaying(attempt.messageId)) return stopWechatVoiceMessagePlayback()

  const before = current.value
  stopAudio()
  current.value = attempt
  if (before) tellEnd(before)
  const mustRequest = !attempt.voiceUrl && attempt.blockSide === 'npc'
  if (before || mustRequest) await inSession(releaseSpeechWebMediaPlayback)
  if (current.value !== attempt) return

  if (attempt.voiceUrl) await startAudio(attempt, attempt.voiceUrl)
  else if (!mustRequest) finish(attempt)
  else if (attempt.messageId.startsWith('temp:')) pretend(attempt)
  else await speak(attempt)
}

/** Calls back once when the message stops playing; at once when it doesn't play. */
export function whenWechatVoicePlaybackEnds(messageId: string, callback: () => void): () => void {
  if (!isWechatVoiceMessagePlaying(messageId)) {
    callback()
    return () => undefined
  }
  const callbacks = endCallbacks.get(messageId) ?? new Set()
  endCallbacks.set(messageId, callbacks.add(callback))
  return () => void callbacks.delete(callback)
}

/** Frees a local recording; false when it still plays and is freed after that. */
export function releaseLocalVoiceUrl(url: string): boolean {
  if (!url) return true
  if (audio?.url === url) {
    deferredUrls.add(url)
    return false
  }
  URL.revokeObjectURL(url)
  return true
}

function finish(attempt: Attempt): void {
  if (current.value === attempt) stopWechatVoiceMessagePlayback()
}

function tellEnd({ messageId }: Attempt): void {
  const callbacks = endCallbacks.get(messageId)
  endCallbacks.delete(messageId)
  callbacks?.forEach((callback) => callback())
}

function stopAudio(): void {
  clearTimeout(timer)
  primer?.stop()
  primer = null
  if (!audio) return
  const { element, url } = audio
  audio = null
  unloadAudio(element)
  if (deferredUrls.delete(url)) URL.revokeObjectURL(url)
}

/** The phone's audio session changes hands in the order of the calls. */
function inSession(step: () => Promise<SpeechPlaybackReport>): Promise<SpeechPlaybackReport> {
  const next = session.then(step)
  session = next.catch(() => undefined)
  return next
}

async function startAudio(attempt: Attempt, url: string): Promise<void> {
  const element = new Audio()
  audio = { element, url }
  const fail = (errorName: string, errorMessage?: string): void => {
    if (current.value !== attempt) return
    reportAudioPlaybackTelemetry({
      context: 'wechat_message_voice',
      messageId: attempt.messageId,
      hasVoiceUrl: url !== '',
      errorName,
      ...(errorMessage && { errorMessage }),
      readyState: element.readyState,
      networkState: element.networkState,
    })
    finish(attempt)
  }
  element.addEventListener('ended', () => finish(attempt))
  element.addEventListener('error', () => fail('audio_error'))

  const isOwn = attempt.blockSide === 'user'
  const { errorCode, errorMessage } = await inSession(
    isOwn ? prepareSpeechPlayback : releaseSpeechWebMediaPlayback,
  )
  const isRefused = isOwn ? Boolean(errorCode || errorMessage) : errorCode === 'speech_recording_active'
  if (isRefused) return fail(errorCode || 'audio_session_prepare_failed', errorMessage)
  if (isOwn && current.value === attempt) {
    primer = playSilentPrimer()
    await primer.done
  }
  if (current.value !== attempt) return
  element.src = url
  try {
    await element.play()
  } catch (error) {
    const { name, message } = error instanceof Error ? error : { name: '', message: String(error) }
    fail(name || 'play_rejected', message)
  }
}

/** Has the character's voice made first. */
async function speak(attempt: Attempt): Promise<void> {
  const { messageId, fallbackDurationSeconds, requestVoiceTts } = attempt
  finishIn(attempt, Math.min(LONGEST_WAIT_MS, Math.max(LEAST_MS, fallbackDurationSeconds * 1000)))
  let url = ''
  try {
    url = (await requestVoiceTts?.(messageId)) ?? ''
  } catch (error) {
    // Whatever else went wrong, the room has said it.
    if (current.value === attempt && errorCodeOf(error).includes(VOICE_MISSING)) return pretend(attempt)
  }
  if (current.value !== attempt) return
  if (!url) return finish(attempt)
  clearTimeout(timer)
  await startAudio(attempt, url)
}

/** Looks as if it played: there is no voice to hear. */
function pretend(attempt: Attempt): void {
  const ms = attempt.fallbackDurationSeconds * VOICELESS.msPerSecond
  finishIn(attempt, Math.min(VOICELESS.mostMs, Math.max(LEAST_MS, ms)))
}

function finishIn(attempt: Attempt, ms: number): void {
  clearTimeout(timer)
  timer = setTimeout(() => finish(attempt), ms)
}

/*
 * Uploads a recording and returns the words the server heard. Failures travel as the message of an
 * Error, often a short code, which speechTranscribeErrorText turns into a sentence for the user.
 */
import { getAccessToken } from '@/core/session/access'
import { detectPlatformRuntime } from '@/platform/bridge'
import { callApi } from '@/platform/call-api'
import { UnansweredError } from '@/platform/call-outcome'
import { trimmedText } from '@/platform/read-values'

const LIMIT_MS = 30_000
const FAILED = 'speech_transcribe_failed'

/**
 * Looked up by `includes`, first match first, so a code is also found inside a longer message.
 */
const TEXTS: readonly [code: string, text: string][] = [
  ['尚未登录', '尚未登录，无法识别语音'],
  ['speech_audio_too_large', '录音过长，请短一点再试'],
  ['speech_transcribe_timeout', '识别超时，请重试'],
]

/** For phones that only record: the server hears the words. */
export async function transcribeSpeechFile(recording: Blob, name = 'wechat-voice.m4a'): Promise<string> {
  if (detectPlatformRuntime().platform !== 'android') throw new Error('speech_transcribe_android_only')
  if (!getAccessToken()) throw new Error('尚未登录，无法识别语音')
  const body = new FormData()
  body.append('file', recording, name)
  const call = { method: 'POST', body, limitMs: LIMIT_MS } as const
  const { ok, fields } = await callApi('/v1/speech/file-transcribe', call).catch((error: unknown) => {
    // Only an answer that came too late becomes the timeout code; other errors go on unchanged.
    const isLate = error instanceof UnansweredError && error.reason === 'late'
    throw isLate ? new Error('speech_transcribe_timeout') : error
  })
  if (!ok) throw new Error(speechTranscribeErrorCode(fields))
  return trimmedText(fields.transcript)
}

export function speechTranscribeErrorCode(answer: unknown): string {
  // Object() makes an empty object of null or undefined, so reading the fields can't throw.
  const { error, message } = Object(answer) as Record<'error' | 'message', unknown>
  // In order of preference; blank texts and non-strings are passed over. For { error: { message:
  // 'x' } } the error is an object, so 'x' is taken.
  const said = [error, (Object(error) as { message?: unknown }).message, message]
  return said.find((each): each is string => typeof each === 'string' && each.trim() !== '') ?? FAILED
}

export function speechTranscribeErrorText(message: string): string {
  return TEXTS.find(([code]) => message.includes(code))?.[1] ?? '语音识别失败，请重试'
}

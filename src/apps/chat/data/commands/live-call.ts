/*
 * Checks that a voice command is meant for the running call, and reduces thrown values to a code
 * and a message for the logs and for the decision whether to retry.
 */
import { trimmedText, type Dictionary } from '@/platform/read-values'
import { getActiveVoiceCall, type ActiveVoiceCall } from '../active-voice-call'
import { voiceCallLog } from '../calls/voice-call-log'

/** The running call, when the command means it. */
export function liveCallOf(
  payload: Dictionary,
  step: string,
  detail: Dictionary = {},
): ActiveVoiceCall | null {
  const voiceCallId = trimmedText(payload.voiceCallId)
  // A missing id is dropped silently; only an id that differs from the running call's is logged.
  if (!voiceCallId) return null
  const call = getActiveVoiceCall()
  if (call?.voiceCallId === voiceCallId) return call
  const activeId = call?.voiceCallId ?? null
  voiceCallLog(`cmd.${step}.skip`, { voiceCallId, activeId, ...detail }, 'warn')
  return null
}

/**
 * An error with the message `voice_session_busy` and no code yields that text as both code and
 * message.
 */
export function failureOf(error: unknown): { code: string; message: string } {
  const message = error instanceof Error ? error.message : String(error)
  const code = error instanceof Error && 'code' in error ? trimmedText(error.code) : ''
  return { code: code || message, message }
}

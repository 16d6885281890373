/*
 * Plays a call's short sounds on the phone and always describes the outcome as a CallSfxResult. A
 * missing native side and a failed request take the same path as a real answer, with only err
 * filled in, so callers check played instead of catching.
 */
import type { Dictionary } from '@/platform/read-values'
import { errorText } from './native-steps'
import { callNativeVoice, isRealtimeVoiceNativeAvailable } from './native-voice'

export interface CallSfxResult {
  played: boolean
  kind: string
  via: string | null
  sessionAlive: boolean | null
  standalone: boolean | null
  categoryChanged: boolean | null
  audioCategory: string | null
  err: string | null
}

/**
 * A value of the wrong type becomes null, meaning unknown; a flag that is false stays false.
 */
const textOf = (value: unknown) => (typeof value === 'string' ? value : null)
const flagOf = (value: unknown) => (typeof value === 'boolean' ? value : null)

/** Never fails: a call goes on without its sounds. */
export async function playVoiceCallSfxDetailed(kind: string): Promise<CallSfxResult> {
  if (!isRealtimeVoiceNativeAvailable()) return soundResult(kind, { err: 'native_unavailable' })
  try {
    return soundResult(kind, await callNativeVoice('playCallSfx', { kind }))
  } catch (error) {
    return soundResult(kind, { err: errorText(error) })
  }
}

/**
 * Only a literal true counts as played, and an answer without a kind keeps the one asked for.
 */
function soundResult(kind: string, answer: Dictionary): CallSfxResult {
  return {
    played: answer.played === true,
    kind: textOf(answer.kind) || kind,
    via: textOf(answer.via),
    sessionAlive: flagOf(answer.sessionAlive),
    standalone: flagOf(answer.standalone),
    categoryChanged: flagOf(answer.categoryChanged),
    audioCategory: textOf(answer.audioCategory),
    err: textOf(answer.err),
  }
}

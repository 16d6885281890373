/*
 * Picks the native or the web recorder by the runtime it finds, and hands it a limit in
 * milliseconds.
 */
import { detectPlatformRuntime } from '@/platform/bridge'
import { startNativeVoiceRecorder } from './native-voice-recorder'
import type { VoiceRecorderHandle } from './voice-recording'
import { startWebVoiceRecorder } from './web-voice-recorder'

export const VOICE_ENTRY_MAX_MS = 180_000
const LONGEST_MS = 300_000

/** Records as soon as it is there. */
export function createVoiceRecorder({
  maxDurationMs = 0,
}: { maxDurationMs?: number } = {}): Promise<VoiceRecorderHandle> {
  // Zero, negative, NaN and infinite limits count as not given and become LONGEST_MS, five
  // minutes.
  const isGiven = Number.isFinite(maxDurationMs) && maxDurationMs > 0
  const limitMs = isGiven ? Math.round(maxDurationMs) : LONGEST_MS
  return detectPlatformRuntime().nativeShell
    ? startNativeVoiceRecorder(limitMs)
    : startWebVoiceRecorder(limitMs)
}

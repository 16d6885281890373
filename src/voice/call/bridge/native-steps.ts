/*
 * Sends the steps of the phone's side to the call telemetry under a 'native.' prefix. One shared
 * listener feeds the phone's own diagnostics into the same report.
 */
import type { VoiceCallSeverity } from '@/apps/chat/data/calls/voice-call-log'
import { trimmedText, type Dictionary } from '@/platform/read-values'
import { reportVoiceCallStep } from '../../data/call-telemetry'
import { onNativeVoice } from './native-voice'

/**
 * A match wins over the severity given, so 'mic.set_muted' passed as 'info' is reported as 'warn'.
 */
const WORTH_A_WARNING = /^voice_ws\.|^mic\.set_muted$|reconnect|grace|\.fail/

/** Reports what the phone's side of a call does. */
export function reportNativeStep(
  step: string,
  payload: Dictionary = {},
  severity: VoiceCallSeverity = 'info',
): void {
  reportVoiceCallStep(`native.${step}`, payload, WORTH_A_WARNING.test(step) ? 'warn' : severity)
}

export const errorText = (error: unknown): string => (error instanceof Error ? error.message : String(error))

/**
 * Holds the registration itself, not just its outcome, so callers that come while it is pending
 * join it and no step is reported twice.
 */
let listening: Promise<(() => void) | null> | null = null

/** The phone's own diagnostics are reported while a call has an owner. */
export async function listenForNativeDiagnostics(): Promise<void> {
  listening ??= onNativeVoice('nativeDiag', ({ step, ...detail }) => {
    const name = trimmedText(step) || 'diag'
    reportNativeStep(name, detail, name.includes('fail') ? 'error' : 'info')
  }).catch((error: unknown) => {
    // Forgetting the failed attempt lets the next call try again.
    listening = null
    reportNativeStep('nativeDiag.listen_fail', { err: errorText(error) }, 'warn')
    return null
  })
  await listening
}

export async function stopNativeDiagnostics(): Promise<void> {
  const stopping = listening
  // Cleared before the wait, so a start in the meantime registers anew instead of joining a
  // listener about to be removed.
  listening = null
  const stop = await stopping
  stop?.()
}

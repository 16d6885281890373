export type VoiceCallSeverity = 'info' | 'warn' | 'error'

export type VoiceCallLogSink = (
  step: string,
  payload: Record<string, unknown>,
  severity: VoiceCallSeverity,
) => void

let sink: VoiceCallLogSink | null = null

export function setVoiceCallLogSink(next: VoiceCallLogSink | null): void {
  sink = next
}

/** Tells whoever reports on calls what this one has just done. */
export function voiceCallLog(
  step: string,
  payload: Record<string, unknown> = {},
  severity: VoiceCallSeverity = 'info',
): void {
  try {
    sink?.(step, payload, severity)
  } catch {
    // A call goes on without its report.
  }
}

import { getAccessToken } from '@/core/session/access'
import { callApi } from '@/platform/call-api'

const KEEPALIVE_LENGTH = 60_000

export interface AudioPlaybackTelemetryEvent {
  /** Where the sound was to be heard. */
  context: string
  /** For a voice message. */
  messageId?: string
  hasVoiceUrl: boolean
  errorName: string
  errorMessage?: string
  readyState?: number
  networkState?: number
}

/** Tells that a sound didn't play. Nobody waits for it. */
export function reportAudioPlaybackTelemetry(event: AudioPlaybackTelemetryEvent): void {
  if (!getAccessToken()) return
  const platform = (typeof navigator === 'undefined' ? '' : navigator.userAgent) || 'unknown'
  const body = { platform, ...event }
  const keepalive = JSON.stringify(body).length < KEEPALIVE_LENGTH
  // A lost report is only a gap.
  callApi('/v1/client/telemetry/audio-playback', { method: 'POST', body, keepalive }).catch(() => undefined)
}

import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'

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
  const token = getAccessToken()
  if (!token) return
  const platform = (typeof navigator === 'undefined' ? '' : navigator.userAgent) || 'unknown'
  const body = JSON.stringify({ platform, ...event })
  fetch(apiUrl('/v1/client/telemetry/audio-playback'), {
    method: 'POST',
    headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
    body,
    keepalive: body.length < KEEPALIVE_LENGTH,
    // A lost report is only a gap.
  }).catch(() => undefined)
}

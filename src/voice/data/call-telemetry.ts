/*
 * Collects the steps of a voice call in memory and posts them in batches. A reported step gets the
 * ids of its call, joins the buffer and schedules a flush, which runs at once for an urgent step
 * or a full batch. One request runs at a time, and when it ends it schedules the next flush for
 * whatever is left. Steps are taken only while there is an access token.
 */
import { setVoiceCallLogSink, type VoiceCallSeverity } from '@/apps/chat/data/calls/voice-call-log'
import { forgetOnUserChange, getAccessToken } from '@/core/session/access'
import { detectPlatformRuntime } from '@/platform/bridge'
import { callApi } from '@/platform/call-api'

type Payload = Record<string, unknown>

interface CallIds {
  voiceCallId: string | null
  sessionId: string | null
}

interface VoiceCallTelemetryEvent extends CallIds {
  step: string
  severity: VoiceCallSeverity
  seq: number
  t: number
  platform: string
  payload: Payload
}

const FLUSH_MS = 1000
const BATCH_SIZE = 25
const BUFFER_CAP = 100
const STEP_LENGTH = 120
/**
 * Browsers limit the bodies of keepalive requests to 64 KiB, so a larger batch is sent without the
 * flag.
 */
const KEEPALIVE_BYTES = 60_000
const URGENT_STEPS = new Set([
  'page.together.enter.ok',
  'page.together.exit.ok',
  'page.together.ws_drop.ignored',
  'page.nativeError',
  'page.forceHangUp.blocked_together',
])
const URGENT_PREFIXES = [
  'page.together.exit.ensure.',
  'page.forceHangUp',
  'native.voice_ws.',
  'native.sess.discard_playback.',
]

const buffer: VoiceCallTelemetryEvent[] = []
const bound: CallIds = { voiceCallId: null, sessionId: null }
let sequence = 0
let sending = false
let installed = false
let timer: ReturnType<typeof setTimeout> | null = null

const idOf = (value: unknown): string | null => (typeof value === 'string' && value.trim()) || null

export function isUrgentVoiceCallStep(step: string, severity: VoiceCallSeverity): boolean {
  return (
    severity !== 'info' || URGENT_STEPS.has(step) || URGENT_PREFIXES.some((prefix) => step.startsWith(prefix))
  )
}

/** A payload that names another call is not told with the bound one's session. */
export function voiceCallTelemetrySubject(
  boundCallId: string | null,
  boundSessionId: string | null,
  payload: Payload,
): CallIds {
  const voiceCallId = idOf(payload.voiceCallId)
  const sessionId = idOf(payload.sessionId)
  // With call "a" and session "s" bound, a payload naming "b" yields "b" and a null session,
  // unless it brings its own session id.
  if (voiceCallId && voiceCallId !== boundCallId) return { voiceCallId, sessionId }
  return { voiceCallId: voiceCallId ?? boundCallId, sessionId: sessionId ?? boundSessionId }
}

export function bindVoiceCallTelemetryIds(ids: Partial<CallIds>): void {
  // An absent key leaves the bound id as it is, while a key that is present with null or a blank
  // string clears it.
  if ('voiceCallId' in ids) bound.voiceCallId = idOf(ids.voiceCallId)
  if ('sessionId' in ids) bound.sessionId = idOf(ids.sessionId)
}

export function resetVoiceCallTelemetryBind(): void {
  bound.voiceCallId = null
  bound.sessionId = null
  sequence = 0
}

export function reportVoiceCallStep(
  step: string,
  payload: Payload = {},
  severity: VoiceCallSeverity = 'info',
): void {
  const name = step.trim().slice(0, STEP_LENGTH)
  if (!name || !getAccessToken()) return
  // Counted before the oldest step may be dropped, so a loss shows as a gap in the numbers.
  sequence += 1
  if (buffer.length >= BUFFER_CAP) buffer.shift()
  buffer.push({
    step: name,
    severity,
    seq: sequence,
    t: Date.now(),
    platform: platformName(),
    ...voiceCallTelemetrySubject(bound.voiceCallId, bound.sessionId, payload),
    payload,
  })
  scheduleFlush(buffer.length >= BATCH_SIZE || isUrgentVoiceCallStep(name, severity) ? 0 : FLUSH_MS)
}

function platformName(): string {
  try {
    const { nativeShell, platform } = detectPlatformRuntime()
    return `${platform}-${nativeShell ? 'native' : 'web'}`
  } catch {
    return 'unknown'
  }
}

function scheduleFlush(delay: number): void {
  // A waiting timer is kept when the new delay is above zero, so a steady stream of steps can't
  // postpone the flush. A delay of 0 replaces it.
  if (sending || !buffer.length || (timer && delay > 0)) return
  if (timer) clearTimeout(timer)
  timer = setTimeout(flushVoiceCallTelemetryNow, delay)
}

export function flushVoiceCallTelemetryNow(): void {
  if (timer) clearTimeout(timer)
  timer = null
  void sendVoiceCallTelemetryBatch()
}

export async function sendVoiceCallTelemetryBatch(): Promise<void> {
  if (!getAccessToken() || sending || !buffer.length) return
  sending = true
  // The batch leaves the buffer before the request, so a failed one is not sent again.
  const body = { events: buffer.splice(0, BATCH_SIZE) }
  const keepalive = JSON.stringify(body).length < KEEPALIVE_BYTES
  try {
    await callApi('/v1/client/telemetry/voice-call', { method: 'POST', body, keepalive })
  } catch {
    // A lost batch is only a gap in a report.
  } finally {
    // Must be cleared before the next line, because scheduleFlush does nothing while a batch is
    // being sent.
    sending = false
    scheduleFlush(buffer.length >= BATCH_SIZE ? 0 : FLUSH_MS)
  }
}

// Steps that are left behind must not travel under the next user's token.
forgetOnUserChange(() => buffer.splice(0))

/** Every step that the running call logs is reported, at the latest when the page goes away. */
export function installVoiceCallTelemetrySink(): void {
  if (installed) return
  installed = true
  setVoiceCallLogSink(reportVoiceCallStep)
  // Several events are watched because a phone's browser may drop a hidden page without firing
  // pagehide.
  window.addEventListener('pagehide', flushVoiceCallTelemetryNow)
  document.addEventListener('freeze', flushVoiceCallTelemetryNow)
  document.addEventListener('visibilitychange', () => document.hidden && flushVoiceCallTelemetryNow())
}

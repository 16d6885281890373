/*
 * Offers a signal a second way to the server, by HTTP POST, and tells listeners how it ended. A
 * caller can first ask for the delay, which is three seconds, or null for a signal that must stay
 * on the gateway, and later post. Posting doesn't check eligibility again. The ids under way and
 * the listeners belong to the module, so everyone who imports it shares them.
 */
import { callApi } from '@/platform/call-api'
import { getAuthSession } from '@/platform/auth-session'
import { UnansweredError } from '@/platform/call-outcome'
import { trackJourneyEvent } from '@/platform/journey-events'
import { codedError } from './coded-error'
import { Listeners } from './listeners'
import type { SignalAck, SignalEnvelope } from './signal-types'

const DELAY_MS = 3000
const TIMEOUT_MS = 15_000
const EXCLUDED_APPS = ['dovuvarozire', 'ziverorozuz', 'zovadudureveviv']

export interface HttpFallbackOutcome {
  clientEventId: string
  outcome: 'succeeded' | 'failed'
  code?: string
}

const pending = new Set<string>()
const listeners = new Listeners<[HttpFallbackOutcome]>()

export function isHttpFallbackEligible({ appId, kind }: Pick<SignalEnvelope, 'appId' | 'kind'>): boolean {
  // An empty app or kind is never eligible, and the kind needs only to contain `voice_call`, so
  // `voice_call_end` would be out too.
  return Boolean(appId && kind) && !EXCLUDED_APPS.includes(appId) && !kind.includes('voice_call')
}

/** How long the gateway has for itself; null when this signal may go no other way. */
export function httpFallbackDelayFor(envelope: SignalEnvelope): number | null {
  return isHttpFallbackEligible(envelope) ? DELAY_MS : null
}

/** Whether the signal is on its way over HTTP right now. */
export function isHttpFallbackPending(clientEventId: string): boolean {
  return pending.has(clientEventId)
}

export function onHttpFallbackOutcome(listener: (event: HttpFallbackOutcome) => void): () => void {
  return listeners.add(listener)
}

export function emitHttpFallbackOutcome(event: HttpFallbackOutcome): void {
  listeners.emit(event)
}

export function isTimeoutError(error: unknown): boolean {
  return error instanceof UnansweredError && error.reason === 'late'
}

export function httpFallbackErrorCode(error: unknown): string {
  // A timeout goes by its own code whatever else the error carries; another error without a code
  // becomes `http_failed`.
  return isTimeoutError(error) ? 'http_timeout' : textOf(error, 'code') || 'http_failed'
}

/** Carries a signal to the server when the gateway doesn't get it there in time. */
export async function postSignalHttpFallback(envelope: SignalEnvelope): Promise<SignalAck> {
  const { clientEventId, appId, kind } = envelope
  const session = getAuthSession()
  // After a change of user, the former user's signal must not travel under the new one's token.
  if (!session || session.userId.trim() !== envelope.userId) {
    emitHttpFallbackOutcome({ clientEventId, outcome: 'failed', code: 'unauthorized' })
    throw codedError('unauthorized')
  }
  const finish = (result: Omit<HttpFallbackOutcome, 'clientEventId'>) => {
    // The id goes first, so a listener that asks `isHttpFallbackPending` on hearing the outcome
    // gets false.
    pending.delete(clientEventId)
    trackJourneyEvent('signal.http_fallback', { clientEventId, appId, kind, ...result })
    emitHttpFallbackOutcome({ clientEventId, ...result })
  }
  pending.add(clientEventId)
  try {
    const answer = await post(envelope)
    finish({ outcome: 'succeeded' })
    return answer
  } catch (error) {
    finish({ outcome: 'failed', code: httpFallbackErrorCode(error) })
    // Listeners have been told, and the caller still gets the error itself.
    throw error
  }
}

async function post(envelope: SignalEnvelope): Promise<SignalAck> {
  const body = { id: envelope.clientEventId, envelope }
  const call = { method: 'POST', body, limitMs: TIMEOUT_MS } as const
  const { ok, status, json } = await callApi('/v1/gateway/signal', call)
  // A successful status isn't enough, as the body may still be of type `error`. On failure the
  // body's own code wins over the status, which gives for instance `http_503`.
  if (ok && json && textOf(json, 'type') !== 'error') return json as SignalAck
  throw codedError(textOf(json, 'code') || `http_${status}`)
}

function textOf(source: unknown, field: string): string {
  const value = (source as Record<string, unknown> | null | undefined)?.[field]
  return typeof value === 'string' ? value.trim() : ''
}

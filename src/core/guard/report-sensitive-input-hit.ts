/*
 * Reports a hit from a zero-delay timer, so the caller has gone on before anything is sent.
 * Repeats are dropped first, then the session is checked, then the text is cut and posted.
 */
import { getAuthSession } from '@/platform/auth-session'
import { callApi } from '@/platform/call-api'
import { telemetryRoute } from '@/platform/telemetry-route'
import type { SensitiveContext } from './classify-sensitive-input'

export interface SensitiveInputHit {
  hitType: 'block' | 'crisis'
  context: SensitiveContext
  text: string
}

const REPEAT_MS = 3_000
const KEY_LENGTH = 256
const TEXT_LENGTH = 8_000

/**
 * Only the latest hit is remembered, so a, b, a within three seconds gives three reports.
 */
let lastKey = ''
let lastAt = 0

/** Tells the back end, later and quietly: the caller never waits for it and never sees it fail. */
export function reportSensitiveInputHit({ hitType, context, text }: SensitiveInputHit): void {
  const words = text.trim()
  if (words) setTimeout(() => void send({ hitType, context, text: words }).catch(() => undefined), 0)
}

async function send({ hitType, context, text }: SensitiveInputHit): Promise<void> {
  // Long texts that differ only after the first 256 characters count as the same hit.
  const key = `${hitType}:${context}:${text.slice(0, KEY_LENGTH)}`
  const now = Date.now()
  if (key === lastKey && now - lastAt < REPEAT_MS) return
  lastKey = key
  lastAt = now

  if (!getAuthSession()) return
  const body = { hitType, context, route: telemetryRoute(), text: text.slice(0, TEXT_LENGTH) }
  await callApi('/v1/sensitive-input-audit/events', { method: 'POST', keepalive: true, body })
}

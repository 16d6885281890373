/*
 * Remembers the one call that is in together mode and since when, and tells a listener when that
 * begins or ends. Queries may name a call or leave the id blank to mean the current one. The
 * answer on suppressed transcripts joins this state with the opening hold.
 */
import { isVoiceCallOpeningHoldArmed } from './opening-hold'
import { voiceCallLog } from './voice-call-log'

export interface TogetherModeChange {
  voiceCallId: string
  reason: string
  /** Epoch milliseconds. */
  startedAt: number
}

export type TogetherModeListener = (active: boolean, change: TogetherModeChange) => void

/** The call in which both listen to something together and the character is silent. */
let together: { voiceCallId: string; startedAt: number } | null = null
let listener: TogetherModeListener | null = null

export function setTogetherModeListener(next: TogetherModeListener | null): void {
  listener = next
}

export function enterTogetherMode(callId: string, reason = 'enter'): boolean {
  const voiceCallId = callId.trim()
  if (!voiceCallId) return false
  // Entering again succeeds without telling anyone and keeps the first start: entered at 1000 and
  // again at 5000, it still says 1000.
  if (together?.voiceCallId === voiceCallId) return true
  together = { voiceCallId, startedAt: Date.now() }
  tell('together.enter', true, { ...together, reason })
  return true
}

export function exitTogetherMode(callId = '', reason = 'exit'): boolean {
  if (!together || !isTogetherModeActive(callId)) return false
  const ended = together
  // Cleared before the listener is told, so that it finds the mode ended if it asks.
  together = null
  tell('together.exit', false, { ...ended, reason })
  return true
}

export function clearTogetherMode(reason = 'clear'): void {
  exitTogetherMode('', reason)
}

export function isTogetherModeActive(callId = ''): boolean {
  return together !== null && (!callId.trim() || callId.trim() === together.voiceCallId)
}

export function getTogetherModeStartedAt(callId = ''): number | null {
  return together && isTogetherModeActive(callId) ? together.startedAt : null
}

/** Why what the user says in this call isn't listened to now; null when it is. */
export function voiceCallTranscriptSuppression(callId: string): 'opening_hold' | 'together' | null {
  // A blank id has to be turned away here, as the two checks below would take it for any call.
  if (!callId.trim()) return null
  // Asked first, so `opening_hold` is the answer when both apply.
  if (isVoiceCallOpeningHoldArmed(callId)) return 'opening_hold'
  return isTogetherModeActive(callId) ? 'together' : null
}

function tell(step: string, active: boolean, change: TogetherModeChange): void {
  voiceCallLog(step, { ...change })
  // A listener that throws doesn't undo the change or keep the caller from its result.
  try {
    listener?.(active, change)
  } catch (error) {
    console.warn('[voice-call] together mode listener failed:', error)
  }
}

/*
 * Keeps one timed hold over the opening of a call and tells a listener about its changes.
 * `connect_ok` begins a hold, another reason restarts the time of the one that runs, and a release
 * or the timer ends it. The end seals the call against further arming until the next `connect_ok`.
 * Hold, seals and listener are shared by the whole module.
 */
import { voiceCallLog } from './voice-call-log'

/** Told when a hold begins and when it ends. */
export type OpeningHoldListener = (armed: boolean, detail: { voiceCallId: string; reason: string }) => void

const HOLD_MS = 10_000

let hold: { voiceCallId: string; armedAt: number; timer: ReturnType<typeof setTimeout> } | null = null
let listener: OpeningHoldListener | null = null
/** Calls whose opening is over; only connecting anew begins another. */
const sealed = new Set<string>()

export function setVoiceCallOpeningHoldListener(next: OpeningHoldListener | null): void {
  listener = next
}

/** Keeps the character's first words from being cut into; anything but `connect_ok` only prolongs that. */
export function armVoiceCallOpeningHold(callId: string, reason = 'arm'): void {
  const voiceCallId = callId.trim()
  if (!voiceCallId) return
  if (reason === 'connect_ok') {
    sealed.delete(voiceCallId)
  } else if (sealed.has(voiceCallId)) {
    return voiceCallLog('opening_hold.arm_rejected_sealed', { voiceCallId, reason })
  } else if (hold?.voiceCallId !== voiceCallId) {
    return voiceCallLog('opening_hold.arm_rejected_not_connect', { voiceCallId, reason })
  }
  // The earlier timer must go, or it would end the prolonged hold too soon.
  clearTimeout(hold?.timer)
  const timer = setTimeout(() => releaseVoiceCallOpeningHold(voiceCallId, 'timeout_10s'), HOLD_MS)
  hold = { voiceCallId, armedAt: Date.now(), timer }
  tell('opening_hold.arm', true, voiceCallId, reason)
}

export function isVoiceCallOpeningHoldArmed(callId = ''): boolean {
  // The clock is asked as well because a timer can fire late: 10,000 ms after arming the answer is
  // already false.
  return hold !== null && isMeant(hold, callId) && Date.now() - hold.armedAt < HOLD_MS
}

export function releaseVoiceCallOpeningHold(callId = '', reason = 'unlock'): void {
  if (!hold || !isMeant(hold, callId)) return
  const { voiceCallId, timer } = hold
  clearTimeout(timer)
  // Cleared before the listener is told, so a listener that asks finds no hold, and a release from
  // within it does nothing.
  hold = null
  sealed.add(voiceCallId)
  tell('opening_hold.unlock', false, voiceCallId, reason)
}

/**
 * A blank id means whichever call has the hold.
 */
function isMeant({ voiceCallId }: { voiceCallId: string }, callId: string): boolean {
  return !callId.trim() || callId.trim() === voiceCallId
}

function tell(step: string, armed: boolean, voiceCallId: string, reason: string): void {
  voiceCallLog(step, { voiceCallId, reason })
  try {
    listener?.(armed, { voiceCallId, reason })
  } catch (error) {
    console.warn('[voice-call] opening hold listener failed:', error)
  }
}

/*
 * Decides for the active call whether a piece of speech may still be delivered, and tracks which
 * utterance is playing. A delivery is claimed first and settled later with its outcome; stopping a
 * generation closes it for both kinds of speech. The ledger belongs to the call object, so a new
 * call object starts with an empty one, and without an active call claims are refused.
 */
import { getActiveVoiceCall, type ActiveVoiceCall } from '../active-voice-call'
import { releaseVoiceCallOpeningHold } from './opening-hold'
import { voiceCallLog } from './voice-call-log'

export type SpeechKind = 'npc_reply' | 'npc_speak'
/**
 * Each of the three blocks a further claim. Just `in_flight` can be taken back, by a retryable
 * failure.
 */
type Delivery = 'in_flight' | 'delivered' | 'terminal'

/** What has been said in one call, so that every line is spoken at most once and a stopped one never. */
interface Ledger {
  stopped: Set<string>
  deliveries: Map<string, Delivery>
}

/**
 * Keyed weakly, so a ledger can go once nothing else holds its call.
 */
const ledgers = new WeakMap<ActiveVoiceCall, Ledger>()

function activeLedger(): Ledger | null {
  const call = getActiveVoiceCall()
  if (!call) return null
  const ledger = ledgers.get(call) ?? { stopped: new Set(), deliveries: new Map() }
  ledgers.set(call, ledger)
  return ledger
}

/**
 * The kind is part of the key: `npc_reply:g1` and `npc_speak:g1` are claimed apart from each
 * other.
 */
const keyOf = (generationId: string, kind: SpeechKind) => `${kind}:${generationId.trim()}`

/** True for the one who may have the session say the line. */
export function claimGenerationDelivery(generationId: string, kind: SpeechKind): boolean {
  const ledger = activeLedger()
  const key = keyOf(generationId, kind)
  // The check and the entry below run without an await between them, so two callers can't both win
  // the same key.
  if (!ledger || !generationId.trim() || isGenerationStopped(generationId) || ledger.deliveries.has(key)) {
    return false
  }
  ledger.deliveries.set(key, 'in_flight')
  return true
}

export function settleGenerationDelivery(
  generationId: string,
  kind: SpeechKind,
  outcome: 'delivered' | 'terminal' | 'retryable_failure',
): void {
  const deliveries = activeLedger()?.deliveries
  const key = keyOf(generationId, kind)
  // A retryable failure frees the key for another claim, but one that arrives after `delivered` or
  // `terminal` changes nothing.
  if (outcome !== 'retryable_failure') deliveries?.set(key, outcome)
  else if (deliveries?.get(key) === 'in_flight') deliveries.delete(key)
}

export function markGenerationStopped(generationId: string): void {
  const ledger = activeLedger()
  if (!ledger || !generationId.trim()) return
  ledger.stopped.add(generationId.trim())
  settleGenerationDelivery(generationId, 'npc_reply', 'terminal')
  settleGenerationDelivery(generationId, 'npc_speak', 'terminal')
}

export function isGenerationStopped(generationId: string): boolean {
  return activeLedger()?.stopped.has(generationId.trim()) ?? false
}

export function setPlayingUtterance(generation: string, utterance: string): void {
  const call = getActiveVoiceCall()
  const [generationId, utteranceId] = [generation.trim(), utterance.trim()]
  if (!call?.session || !generationId || !utteranceId || isGenerationStopped(generationId)) return
  // An utterance of a generation that isn't the active one is ignored.
  if (call.activeGenerationId === generationId) call.playingUtteranceId = utteranceId
}

export function clearPlayingUtterance(): void {
  const call = getActiveVoiceCall()
  if (call) call.playingUtteranceId = null
}

/** Only when it is this one that plays. */
export function releasePlayingUtterance(utteranceId: string, generationId = ''): void {
  const call = getActiveVoiceCall()
  const isMeant = !generationId.trim() || call?.activeGenerationId === generationId.trim()
  if (isMeant && call?.playingUtteranceId === utteranceId.trim()) clearPlayingUtterance()
}

/** Silences the character for the time in which both listen to something. */
export function clearGenerationForTogether(callId: string, reason = 'together'): void {
  const call = getActiveVoiceCall()
  const voiceCallId = callId.trim()
  // Covers a missing call too: its id is then undefined, which equals no string.
  if (call?.voiceCallId !== voiceCallId) return
  const generationId = call.activeGenerationId?.trim() || null
  // The active id stays on the call, but as it is now stopped, `setPlayingUtterance` turns its
  // later utterances away.
  if (generationId) markGenerationStopped(generationId)
  clearPlayingUtterance()
  releaseVoiceCallOpeningHold(voiceCallId, reason)
  voiceCallLog('gen.clear_on_together', { voiceCallId, generationId, reason })
}

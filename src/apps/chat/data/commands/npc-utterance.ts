/*
 * Has the character speak a line in the running call, at most one successful delivery per
 * generation. The command first passes a row of checks, each of which logs why it skipped, and
 * then claims the generation. After that the line is announced to the call and submitted in the
 * background, as an answer to the open turn or as speech of its own. The result settles the claim
 * and so decides whether a repeated command may try again.
 */
import { oneOf, trimmedText, type Dictionary } from '@/platform/read-values'
import type { ActiveVoiceCall, LiveVoiceSession, SpeechOptions } from '../active-voice-call'
import {
  claimGenerationDelivery,
  isGenerationStopped,
  releasePlayingUtterance,
  setPlayingUtterance,
  settleGenerationDelivery,
  type SpeechKind,
} from '../calls/generations'
import { isTogetherModeActive } from '../calls/together-mode'
import { resolveVoiceCallGenerationId, type DeliveryMode } from '../calls/voice-call-ids'
import { voiceCallLog, type VoiceCallSeverity } from '../calls/voice-call-log'
import type { RunChatCommand } from './command-context'
import { failureOf, liveCallOf } from './live-call'

/**
 * What the background part needs once the command has returned; either of the two ids
 * `sessionTurnId` and `utteranceId` may be empty.
 */
interface Line {
  text: string
  deliveryMode: DeliveryMode
  generationId: string
  sessionTurnId: string
  utteranceId: string
  speech: SpeechOptions
}

/** Failures that a repeated command would only meet again. */
const FINAL_FAILURES = [
  'generation_mismatch',
  'playback_stop_requested',
  'turn_id_required',
  'utterance_id_required',
]

/** The character says something in the call. */
export const speakUtterance: RunChatCommand = (_context, payload) => {
  const text = trimmedText(payload.text)
  // Empty text ends the command before the call is looked up, so it leaves no log entry.
  const call = text && liveCallOf(payload, 'npc_utterance')
  if (!call) return
  const { voiceCallId, session } = call
  const skip = (reason: string, severity: VoiceCallSeverity = 'warn', detail: Dictionary = {}) =>
    voiceCallLog('cmd.npc_utterance.skip', { voiceCallId, reason, ...detail }, severity)

  const deliveryMode = oneOf(['proactive', 'reactive'], payload.deliveryMode)
  if (isTogetherModeActive(voiceCallId)) {
    return skip('together_active', 'info', { deliveryMode: deliveryMode ?? null })
  }
  if (!session) return skip('media_parked')
  if (!deliveryMode) return skip('delivery_mode_required')
  const sessionTurnId = trimmedText(payload.sessionTurnId)
  const utteranceId = trimmedText(payload.utteranceId)
  let generationId: string
  try {
    const identity = { deliveryMode, sessionTurnId, utteranceId }
    // Throws when the ids are missing or contradict each other, and the error's code becomes the
    // skip reason. A proactive line with utterance `u1` and no explicit id gets `proactive:u1`.
    generationId = resolveVoiceCallGenerationId(trimmedText(payload.generationId), identity)
  } catch (error) {
    return skip(failureOf(error).code)
  }
  // An answer belongs to one turn: with `reactive:t2` active, or nothing at all, `reactive:t1`
  // comes too late. Proactive lines have no turn to match.
  if (deliveryMode === 'reactive' && session.activeGenerationId !== generationId) {
    const { activeGenerationId } = session
    return skip('stale_generation', 'warn', { generationId, activeGenerationId })
  }
  // Keep this as the last check. A claim is settled only in `speak`, so a return after this point
  // would leave it open.
  if (!claimGenerationDelivery(generationId, kindOf(deliveryMode))) {
    return skip('generation_already_delivered', 'info', { generationId })
  }

  announce(call, payload, text)
  const speech = speechOptions(payload)
  voiceCallLog('cmd.npc_utterance', {
    voiceCallId,
    deliveryMode,
    textLen: text.length,
    ttsScriptLen: speech.ttsScript?.length ?? 0,
    ttsVoiceId: speech.ttsVoiceId ?? null,
    utteranceId: utteranceId || null,
    utteranceUuid: trimmedText(payload.utteranceUuid) || null,
    sessionTurnId: sessionTurnId || null,
    generationId,
    languageGateRequired: payload.languageGateRequired === true,
  })
  // Not awaited, so the dispatcher can't catch its errors; `speak` turns failures of the session
  // into an outcome itself.
  void speak(voiceCallId, session, {
    text,
    deliveryMode,
    generationId,
    sessionTurnId,
    utteranceId,
    speech,
  })
}

const kindOf = (mode: DeliveryMode): SpeechKind => (mode === 'reactive' ? 'npc_reply' : 'npc_speak')

/**
 * Errors are kept in here because the generation is already claimed; a throw would leave the line
 * unspoken and the claim unsettled.
 */
function announce(call: ActiveVoiceCall, payload: Dictionary, text: string): void {
  try {
    call.onNpcUtteranceMeta?.({
      utteranceUuid: trimmedText(payload.utteranceUuid),
      utteranceId: trimmedText(payload.utteranceId),
      text,
      languageGateRequired: payload.languageGateRequired === true,
    })
  } catch (error) {
    console.warn('[voice-call] line not shown:', error)
  }
}

/**
 * Leaves out what is unusable instead of passing it on empty. Numbers aren't converted from text:
 * 1.1 and 0 are kept, '1.1' is dropped.
 */
function speechOptions(payload: Dictionary): SpeechOptions {
  const texts = ['ttsScript', 'ttsVoiceId', 'ttsLanguage', 'ttsEmotion', 'ttsModel'] as const
  const numbers = ['ttsSpeed', 'ttsVolume'] as const
  return Object.fromEntries([
    ...texts.map((name) => [name, trimmedText(payload[name])] as const).filter(([, value]) => value),
    ...numbers.map((name) => [name, payload[name]] as const).filter(([, value]) => Number.isFinite(value)),
  ])
}

async function speak(voiceCallId: string, session: LiveVoiceSession, line: Line): Promise<void> {
  const { text, deliveryMode, generationId, sessionTurnId, utteranceId, speech } = line
  const kind = kindOf(deliveryMode)
  try {
    if (deliveryMode === 'reactive') {
      await session.submitNpcReply(text, { ...speech, turnId: sessionTurnId, generationId })
    } else {
      // A stop can arrive before its line. The throw leads to the catch below, where this code is
      // final, so a repeat won't speak either.
      if (isGenerationStopped(generationId)) throw new Error('playback_stop_requested')
      await session.submitNpcSpeak(text, { ...speech, utteranceId, generationId })
    }
    // Reached only once the session has accepted the line; until then it counts neither as
    // delivered nor as playing.
    settleGenerationDelivery(generationId, kind, 'delivered')
    setPlayingUtterance(generationId, utteranceId)
  } catch (error) {
    const { code, message } = failureOf(error)
    voiceCallLog('cmd.npc_utterance.fail', { voiceCallId, generationId, code, message }, 'error')
    releasePlayingUtterance(utteranceId)
    // `voice_session_busy` gives `retryable_failure`, so the same command can speak the line
    // later, whereas `generation_mismatch` closes the generation for good.
    const outcome = FINAL_FAILURES.includes(code) ? 'terminal' : 'retryable_failure'
    settleGenerationDelivery(generationId, kind, outcome)
  }
}

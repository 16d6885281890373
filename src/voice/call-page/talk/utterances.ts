/*
 * Sends a user's turn to the server and sees to it that one turn of a call goes out once. Blank
 * text and suppressed calls end early, the turn is claimed before the request, and a failure gives
 * it back and reaches the caller. When the server answers that the text was blocked, the reply to
 * this turn is interrupted and the user is told why.
 */
import { voiceCallTranscriptSuppression } from '@/apps/chat/data/calls/together-mode'
import { voiceCallEventId } from '@/apps/chat/data/calls/voice-call-ids'
import { codedError } from '@/core/gateway/coded-error'
import { logCallStep } from '../../call/call-steps'
import type { VoiceCallSession } from '../../call/session/voice-call-session'
import type { CallParts } from '../call-parts'

export const SENSITIVE_TEXT = '内容包含敏感词，角色听到了但无法回答'

/** Brings what the user has said to the character, each turn once. */
export function createUtterances({ state, chat, peer, clock }: CallParts) {
  /** On their way or there, by call and turn. */
  const submitted = new Set<string>()

  return async function submitUtterance(
    said: string,
    turn: string,
    voiceCallId: string,
    session: VoiceCallSession,
  ): Promise<void> {
    const [text, sessionTurnId] = [said.trim(), turn.trim()]
    if (!text || !voiceCallId) return
    // Without a turn id neither the duplicate key nor the event id could tell two turns of a call
    // apart.
    if (!sessionTurnId) throw codedError('session_turn_id_required')
    const detail = { voiceCallId, sessionTurnId }
    if (voiceCallTranscriptSuppression(voiceCallId)) {
      return logCallStep('submitUtterance.hold_or_together_skip', detail)
    }
    const key = `${voiceCallId}:${sessionTurnId}`
    if (submitted.has(key)) return logCallStep('submitUtterance.duplicate', detail)
    // Claimed before the wait, so a second delivery during the request already counts as a
    // duplicate. Call "c" and turn "3" give the key "c:3".
    submitted.add(key)
    state.userText = text
    state.partialText = ''
    try {
      const context = peer.context()
      if (!context) throw codedError('dm_context_missing')
      logCallStep('submitUtterance', { ...detail, text: text.slice(0, 80) })
      const ack = await chat.submitVoiceCallUtterance(
        state.conversationLocalId,
        voiceCallId,
        text,
        context,
        voiceCallEventId('utterance', voiceCallId, sessionTurnId),
        { sessionTurnId },
      )
      clock.readDeadline(ack)
      if (ack.sensitiveBlocked !== true) return
      logCallStep('submitUtterance.sensitiveBlocked', detail)
    } catch (error) {
      // A turn that failed must be free again, or a later try would be dropped as a duplicate.
      submitted.delete(key)
      throw error
    }
    const generationId = `reactive:${sessionTurnId}`
    // Turn "3" is answered as "reactive:3". If the session has another generation by now, neither
    // the message nor the interrupt may hit that one.
    if (!session.isActiveGeneration(generationId)) return
    state.errorText = SENSITIVE_TEXT
    await session.interrupt('user_sensitive_blocked', generationId)
  }
}

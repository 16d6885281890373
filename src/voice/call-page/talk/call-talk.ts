/*
 * Joins the two ways in which the page hears of a call: the handlers of a session that it runs,
 * and the events of a phone that holds the call. It also publishes the call, so that code
 * elsewhere can halt listening, hang up or deliver a line through the callbacks given here.
 * Subtitles, the pending ticket and the sound statistics are small services that the rest of the
 * page shares.
 */
import { getActiveVoiceCall, setActiveVoiceCall } from '@/apps/chat/data/active-voice-call'
import type { Dictionary } from '@/platform/read-values'
import { logCallStep, sinceTogetherEnterMs } from '../../call/call-steps'
import type { VoiceSessionHandlers } from '../../call/session/session-types'
import type { CallParts } from '../call-parts'
import { createPhoneEvents } from './phone-events'
import { createSessionHandlers } from './session-handlers'

const FIRST_STATS = 8
const STATS_PAUSE_MS = { together: 1000, talk: 5000 }

/** What is said in the call, from wherever the page hears of it. */
export function createCallTalk(call: CallParts) {
  const { state } = call
  const sessionHandlers = createSessionHandlers(call)
  const hearPhone = createPhoneEvents(call)
  let statsLogged = 0
  let statsLoggedAt = 0

  return {
    sessionHandlers: (voiceCallId: string, callOwnerToken: string): VoiceSessionHandlers =>
      sessionHandlers(voiceCallId, callOwnerToken),
    /** An event of a phone that holds the call itself. */
    hearPhone: (event: string, data: Dictionary): void => hearPhone(event, data),

    /** From now on the server's commands reach this page. */
    publishActiveCall(): void {
      // The values are taken as they are now. A call published while it rings has to be published
      // again once its session exists, as the relayed path does.
      const { voiceCallId, conversationLocalId, peerCharacterId, session, zhSubtitleOn } = state
      setActiveVoiceCall({
        voiceCallId,
        conversationLocalId,
        peerCharacterId,
        session,
        zhSubtitleEnabled: zhSubtitleOn,
        onListeningSuspended: ({ reason }) => call.halt.begin(reason || 'listening_suspended'),
        // Just `cancelled` is passed on as it is; any other reason, or none, ends the call as
        // `completed`.
        onForceHangUp: ({ reason, source }) =>
          void call.ending.hangUp(
            reason === 'cancelled' ? reason : 'completed',
            source || 'duration_deadline_fc',
          ),
        onNpcUtteranceMeta: (meta) => call.subtitles.hearLine(meta),
      })
    },
    shareSubtitles(): void {
      // Another call may have been published since; its setting is not touched.
      const active = getActiveVoiceCall()
      if (active?.voiceCallId === state.voiceCallId) active.zhSubtitleEnabled = state.zhSubtitleOn
    },

    clearPendingTicket(reason: string): void {
      // Leaving early keeps the log to real changes, as each spoken reply calls this.
      if (!state.specialTicketPending) return
      state.specialTicketPending = false
      logCallStep('special_ticket_pending.clear', { reason })
    },

    logPcmStats(stats: Dictionary): void {
      const pause = STATS_PAUSE_MS[state.togetherOn ? 'together' : 'talk']
      // The first 8 reports are logged as they come. The ninth, in plain talk, has to be at least
      // 5000 ms after the eighth, in together mode 1000 ms. The count is not reset between calls
      // of this function.
      if (statsLogged >= FIRST_STATS && Date.now() - statsLoggedAt < pause) return
      statsLogged += 1
      statsLoggedAt = Date.now()
      const { tap, out, empty, inPeak, peak, rms, chunk, status } = stats
      const { phase, sessionState, togetherOn } = state
      const measured = { tap, out, empty, inPeak, peak, rms, chunk, status }
      const since = { sinceTogetherEnterMs: sinceTogetherEnterMs(state) }
      logCallStep('pcm.stats', { ...measured, phase, sessionState, togetherOn, ...since })
    },
  }
}

export type CallTalk = ReturnType<typeof createCallTalk>

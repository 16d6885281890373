/*
 * Reacts to what a page-run session reports and keeps `state` in step with it. The main path goes
 * from partial to final words and on to `onAwaitingReply`, which submits the utterance through
 * `answer` unless the call is halted, suppressed or muted. Playback events feed the watch for
 * unheard speech and tell the server how a line ended. Handlers are made for one call and owner,
 * so a late playback end can be told from one of the present call.
 */
import { getActiveVoiceCall } from '@/apps/chat/data/active-voice-call'
import { clearPlayingUtterance } from '@/apps/chat/data/calls/generations'
import { isVoiceCallOpeningHoldArmed, releaseVoiceCallOpeningHold } from '@/apps/chat/data/calls/opening-hold'
import { voiceCallTranscriptSuppression } from '@/apps/chat/data/calls/together-mode'
import { voiceCallEventId } from '@/apps/chat/data/calls/voice-call-ids'
import { errorText } from '../../call/bridge/native-steps'
import { logCallStep } from '../../call/call-steps'
import type { VoiceSessionHandlers } from '../../call/session/session-types'
import { callErrorText, sessionErrorText } from '../call-error-text'
import type { CallParts } from '../call-parts'
import { createUtterances } from './utterances'

/**
 * Stripped before the length is judged: "嗯。" leaves one character and does not count, "OK!" leaves
 * two and does.
 */
const NO_WORDS = /[\s.,!?;:'"，。！？、…~·\-_/\\|()[\]{}<>]/g
const PREVIEW_LENGTH = 40

/** More than a sound or a mark. */
const isMeaningful = (text: string) => text.replace(NO_WORDS, '').length >= 2
/**
 * A text of 60 characters is logged with its length of 60 and its first 40 characters.
 */
const previewOf = (text: string) => ({ textLen: text.length, preview: text.slice(0, PREVIEW_LENGTH) })

/** What the page does with all that a session tells it; bound to the session's call and its owner. */
export function createSessionHandlers(call: CallParts) {
  const { state, chat } = call
  const submitUtterance = createUtterances(call)
  const isDeaf = () => state.billingHalt || state.togetherOn

  return (voiceCallId: string, callOwnerToken: string): VoiceSessionHandlers => {
    // Both are compared, because the same call can pass to another owner.
    const ownsCall = () => state.voiceCallId === voiceCallId && state.callOwnerToken === callOwnerToken

    async function answer(turnId: string, generationId: string, userText: string): Promise<void> {
      // Held for the whole answer, so a later interruption reaches the session that asked, even if
      // `state.session` has changed meanwhile.
      const { session } = state
      if (!session) return
      const detail = { turnId, generationId }
      if (state.billingHalt) {
        state.partialText = ''
        return logCallStep('awaitingReply.billing_halt_skip', detail, 'warn')
      }
      // Here the turn is left as it is: nothing is submitted and nothing interrupted.
      if (voiceCallTranscriptSuppression(voiceCallId)) {
        return logCallStep('awaitingReply.hold_or_together_skip', detail)
      }
      const interrupt = async (reason: string) => {
        // A newer generation may have taken over while the submission ran, and it must not be cut
        // off.
        if (session.isActiveGeneration(generationId)) await session.interrupt(reason, generationId)
      }
      // The words came in before the user muted. The session is waiting for a reply that will not
      // be asked for, so its generation is interrupted.
      if (!state.micOn) {
        logCallStep('awaitingReply.mic_muted_skip', detail, 'warn')
        return interrupt('mic_muted')
      }
      call.idle.mark()
      try {
        await submitUtterance(userText, turnId, voiceCallId, session)
      } catch (error) {
        logCallStep('submitUtterance.fail', { ...detail, err: errorText(error) }, 'error')
        // The failure of a turn that has been superseded is logged but not shown.
        if (session.isActiveGeneration(generationId)) state.errorText = callErrorText(error)
        await interrupt('utterance_submit_failed')
      }
    }

    return {
      onPcmUplinkAck: () => call.recovery.noteUplinkAck(),
      onState(sessionState) {
        state.sessionState = sessionState
        if (sessionState === 'speaking') call.talk.clearPendingTicket('speaking')
        logCallStep('state', { state: sessionState })
      },
      onPartial(text) {
        state.partialText = isDeaf() ? '' : text
        if (state.partialText) logCallStep('partial', previewOf(text))
      },
      onFinal({ text, turnId, generationId }) {
        state.partialText = ''
        // Text that arrives while the page is deaf neither replaces the user's last words nor
        // counts as activity.
        if (isDeaf()) return
        // What went wrong with an earlier turn is over with the next.
        if (text) Object.assign(state, { userText: text, errorText: '' })
        if (isMeaningful(text)) call.idle.mark()
        logCallStep('final', { turnId, generationId, ...previewOf(text) })
      },
      onAwaitingReply({ userText, turnId, generationId: given }) {
        // Moves on from `listening` alone, so a state such as `speaking` is not overwritten.
        if (state.sessionState === 'listening') state.sessionState = 'awaiting_reply'
        if (userText) state.userText = userText
        // Without a given id one is made from the turn: turn `t7` becomes `reactive:t7`.
        // Submission and interruption then name the same generation.
        const generationId = given || `reactive:${turnId}`
        const hasSession = state.session !== null
        logCallStep('awaitingReply', { turnId, generationId, ...previewOf(userText), hasSession })
        void answer(turnId, generationId, userText)
      },
      onNpcText({ text, turnId }) {
        if (text) state.npcText = text
        logCallStep('npcText', { turnId, ...previewOf(text) })
      },
      onPlaybackStart(playback) {
        call.recovery.unheard.speechStarted()
        logCallStep('playbackStart', { ...playback })
      },
      onPlaybackEnd(end) {
        const { outcome, generationId, source } = end
        const isOwn = ownsCall()
        // Needs the present call, the phone as the source and a known outcome. An end from another
        // source is not reported to the server.
        const isHeard = isOwn && source === 'native' && outcome
        logCallStep('playbackEnd', { ...end, ownsCall: isOwn })
        if (isHeard) call.recovery.unheard.speechEnded(outcome)
        // The published call is checked too, so the line of another call is not cleared.
        if (isOwn && getActiveVoiceCall()?.voiceCallId === voiceCallId) clearPlayingUtterance()
        if (!isHeard || !generationId) return
        // The opening hold waits for the character's own first words. The end of a `proactive:`
        // line releases it, whatever its outcome; the end of a reply does not.
        if (generationId.startsWith('proactive:') && isVoiceCallOpeningHoldArmed(voiceCallId)) {
          releaseVoiceCallOpeningHold(voiceCallId, `playback_${outcome}`)
        }
        const eventId = voiceCallEventId('npc_playback_terminal', voiceCallId, generationId)
        // Not awaited: a failed report is logged, and the call goes on.
        chat
          .submitVoiceCallNpcPlaybackTerminal(voiceCallId, generationId, outcome, eventId)
          .catch((error: unknown) => {
            const detail = { generationId, outcome, err: errorText(error) }
            logCallStep('playbackEnd.terminal_submit_fail', detail, 'warn')
          })
      },
      onInterrupt({ reason, state: fromState }) {
        clearPlayingUtterance()
        logCallStep('interrupt', { reason, fromState })
        call.output.suggestHeadphones(reason)
      },
      onError({ message, code, fatal }) {
        logCallStep('sessionError', { message, code, fatal }, 'error')
        // An error that is not fatal leaves the call and its error line untouched.
        if (!fatal) return
        const source = code ? `session_error:${code}` : 'session_error'
        // `ending` may be told to disregard drops from this source; then the call is not hung up
        // and no error is shown here.
        if (call.ending.isSuppressedSource(source)) return call.ending.ignoreDrop(source, { fatal: true })
        state.errorText = sessionErrorText(code)
        void call.ending.hangUpByUserText(source)
      },
    }
  }
}

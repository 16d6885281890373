/*
 * Turns the events of a phone that holds the call into what the page shows. Each event name has
 * its own entry in a table, and most entries just copy a value into `state`; halting, hanging up
 * and subtitles are passed to the other parts of the call. Values are read as trimmed text, and
 * flags count only when they are exactly `true`, so a malformed event does little.
 */
import { clearPlayingUtterance } from '@/apps/chat/data/calls/generations'
import { trimmedText, type Dictionary } from '@/platform/read-values'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { hangUpNativeVoiceCall } from '../../call/bridge/native-owned-call'
import { logCallStep } from '../../call/call-steps'
import { sessionErrorText } from '../call-error-text'
import type { CallParts } from '../call-parts'
import { SENSITIVE_TEXT } from './utterances'

/** What the page shows of a call that the phone holds. */
export function createPhoneEvents(call: CallParts) {
  const { state } = call
  // While this holds, the user's words are not shown, though the events still arrive.
  const isDeaf = () => state.billingHalt || state.togetherOn
  const read = (data: Dictionary, key: string) => trimmedText(data[key])

  const events: Record<string, (data: Dictionary) => void> = {
    state(data) {
      state.sessionState = read(data, 'state')
      if (state.sessionState === 'speaking') call.talk.clearPendingTicket('speaking')
      logCallStep('state', { state: state.sessionState, nativeOwned: true })
    },
    partial: (data) => void (state.partialText = isDeaf() ? '' : read(data, 'text')),
    final(data) {
      const text = read(data, 'text')
      // Words that were recognised also clear an older error. The partial line goes in every case,
      // since the final text replaces it.
      if (!isDeaf() && text) Object.assign(state, { userText: text, errorText: '' })
      state.partialText = ''
      logCallStep('final', { turnId: read(data, 'turnId'), textLen: text.length })
    },
    // An event without text keeps the last line on show.
    npc_text: (data) => void (state.npcText = read(data, 'text') || state.npcText),
    npc_utterance_meta: (data) => call.subtitles.hearLine(data),
    playback_end: clearPlayingUtterance,
    interrupt(data) {
      clearPlayingUtterance()
      call.output.suggestHeadphones(read(data, 'reason'))
    },
    session_error(data) {
      const code = read(data, 'code')
      const fatal = data.fatal === true
      if (fatal) state.errorText = sessionErrorText(code)
      logCallStep('sessionError', { code, fatal }, 'error')
    },
    error: () => void (state.errorText = '提交听写失败'),
    notice(data) {
      if (data.code === 'user_sensitive_blocked') state.errorText = SENSITIVE_TEXT
    },
    toast: (data) => showCwGlobalToast(read(data, 'toast')),
    // Anything but an exact `true`, a missing value too, shows the microphone as on.
    mic_muted: (data) => void (state.micOn = data.muted !== true),
    billing_halt: (data) => call.halt.begin(read(data, 'reason') || 'listening_suspended'),
    special_ticket_pending(data) {
      // The ticket was refused or withdrawn, so the mark set by an earlier event is taken back.
      if (data.pending === true) state.specialTicketPending = true
      else call.talk.clearPendingTicket('endorse_fail')
    },
    opening_hold: (data) => void (state.openingHoldActive = data.active === true),
    stream_failed(data) {
      const code = read(data, 'code')
      logCallStep('nativeStreamFailed', { code }, 'error')
      state.errorText = sessionErrorText(code)
      // Once the user has been heard there was a conversation, so the call counts as completed;
      // with no words yet it is cancelled. The phone is asked to hang up, and the page's own side
      // is closed by `ended`.
      const reason = state.userText ? 'completed' : 'cancelled'
      hangUpNativeVoiceCall(reason, `voice_stream_failed:${code}`).catch(() => undefined)
    },
    ended(data) {
      // `ending` learns first whether the phone has submitted the end, because `hangUp` follows at
      // once.
      call.ending.phoneEnded(data.submitted === true)
      const reason = data.reason === 'completed' ? 'completed' : 'cancelled'
      void call.ending.hangUp(reason, read(data, 'source') || 'native_ended')
    },
    // Listed so that it is not logged as an unknown event.
    end_ack: () => undefined,
  }

  return (event: string, data: Dictionary): void => {
    // A plain index would also find inherited names such as `toString`; just the table's own
    // entries may run.
    if (Object.hasOwn(events, event)) events[event]?.(data)
    else logCallStep('nativeVoiceCall', { event })
  }
}

/*
 * Sorts each server message by type, updates the session where the message concerns it, and then
 * calls the page's matching handler. User transcripts first pass `isSuppressed`, which may drop
 * them before they touch the session or the page. Types without a case go to `AsrWait`, which
 * picks out the acknowledgement it waits for. Session calls that return promises are not awaited
 * and their rejections are swallowed, so the handlers don't wait for the phone.
 */
import { voiceCallTranscriptSuppression } from '@/apps/chat/data/calls/together-mode'
import { trimmedText } from '@/platform/read-values'
import { reportNativeStep } from '../bridge/native-steps'
import type { AsrWait } from './asr-wait'
import type { VoiceControlMessage, VoiceSessionHandlers } from './session-types'
import type { VoiceCallSession } from './voice-call-session'

const ASR_FAILURES = new Set([
  'asr_suspend_failed',
  'asr_resume_failed',
  'asr_listen_stop_failed',
  'asr_listen_start_failed',
  'bailian_asr_not_started',
  'bailian_asr_not_open',
])

const ignore = () => undefined

/** Turns what the server says into what it means for the session and its page. */
export function dispatchServerMessage(
  session: VoiceCallSession,
  handlers: VoiceSessionHandlers,
  asr: AsrWait,
  message: VoiceControlMessage,
): void {
  const read = (key: string) => trimmedText(message[key])
  const [turnId, text, stated] = [read('turnId'), read('text'), read('generationId')]

  switch (message.type) {
    case 'session_ready':
      // A message without an id keeps the one already known.
      session.sessionId = read('sessionId') || session.sessionId
      return handlers.onSessionReady?.(message)
    case 'pcm_uplink_ack': {
      const bytes = Number(message.bytes)
      // A missing, zero or unreadable count still reports the acknowledgement, without `bytes`:
      // '640' gives 640, undefined gives an empty object.
      return handlers.onPcmUplinkAck?.(bytes > 0 && Number.isFinite(bytes) ? { bytes } : {})
    }
    case 'state':
      // Listening stated without a generation means that none is being spoken; with an id, the
      // active one is left as it is.
      if (read('state') === 'listening' && !stated) session.clearActiveGeneration().catch(ignore)
      return handlers.onState?.(read('state'))
    case 'partial_transcript':
      if (!isSuppressed(session, message)) handlers.onPartial?.(text)
      return
    case 'final_transcript':
    case 'awaiting_reply': {
      const generationId = turnGeneration(message)
      // Must come before the next line, or a dropped turn would become the active generation.
      if (isSuppressed(session, message)) return
      if (generationId) session.setActiveGeneration(generationId).catch(ignore)
      if (message.type === 'final_transcript') return handlers.onFinal?.({ turnId, text, generationId })
      return handlers.onAwaitingReply?.({ turnId, userText: read('userText') || text, generationId })
    }
    case 'npc_text':
      return handlers.onNpcText?.({ turnId, text, generationId: stated })
    case 'tts_start':
      return handlers.onPlaybackStart?.({ turnId, generationId: stated })
    case 'playback_end': {
      const reason = read('reason')
      return handlers.onPlaybackEnd?.({ turnId, generationId: stated, reason, source: 'realtime' })
    }
    case 'playback_stop':
      // Acts just on an id with one of the two prefixes and something after it, and only if it is
      // the active one. A late stop for an earlier reply therefore can't cut off the present one.
      if (!/^(reactive|proactive):./.test(stated) || !session.isActiveGeneration(stated)) return
      session.stopSpeech()
      session.clearActiveGeneration(stated).catch(ignore)
      return handlers.onInterrupt?.({
        reason: read('reason') || 'playback_stop',
        state: read('state'),
        generationId: stated,
      })
    case 'interrupt':
      // Unlike 'playback_stop', this is passed on to the page without touching the session.
      return handlers.onInterrupt?.({ reason: read('reason'), state: read('state'), generationId: stated })
    case 'error': {
      const [code, words] = [read('code'), read('message')]
      // Rejects the waiting listening command at once instead of letting it time out; the page
      // hears of the error as well.
      if (ASR_FAILURES.has(code)) asr.fail(code, words || code)
      return handlers.onError?.({ code, message: words || 'session error', fatal: message.fatal === true })
    }
    default:
      return asr.acknowledge(message.type)
  }
}

function turnGeneration(message: VoiceControlMessage): string {
  const turnId = trimmedText(message.turnId)
  // The server's own id wins. Without it, turn 't7' becomes 'reactive:t7', and with neither the
  // result is ''.
  return trimmedText(message.generationId) || (turnId && `reactive:${turnId}`)
}

const SUPPRESSED_STEPS: Record<string, string> = {
  partial_transcript: 'suppress_partial',
  final_transcript: 'suppress_final',
  awaiting_reply: 'suppress_awaiting_reply',
}

/** While the character must not be interrupted, what the user says is dropped, and the server told so. */
function isSuppressed(session: VoiceCallSession, message: VoiceControlMessage): boolean {
  const voiceCallId = session.voiceCallId ?? ''
  const reason = voiceCallTranscriptSuppression(voiceCallId)
  if (!reason) return false
  const step = `${reason}.${SUPPRESSED_STEPS[message.type]}`
  if (message.type === 'partial_transcript') {
    // A partial is dropped with just its length reported; there is no generation to interrupt on
    // this path.
    reportNativeStep(step, { voiceCallId, textLen: trimmedText(message.text).length })
    return true
  }
  const generationId = turnGeneration(message)
  reportNativeStep(step, { voiceCallId, turnId: trimmedText(message.turnId), generationId })
  // Tells the server to give up the reply to the dropped words; without an id there is nothing to
  // name, and the message is just dropped.
  if (generationId) session.interrupt(reason, generationId).catch(ignore)
  return true
}

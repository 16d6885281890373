/*
 * Handles an event about a failed ticket: it logs the failure if a voice call is active,
 * interrupts the call when the ticket was for the call itself, and shows the battery banner for
 * battery codes, call or no call.
 */
import { getActiveVoiceCall, interruptActiveVoiceCall } from '@/apps/chat/data/active-voice-call'
import { voiceCallLog } from '@/apps/chat/data/calls/voice-call-log'
import { showBatteryInsufficientBanner } from '@/core/notices/global-action-banner'

const VOICE_CALL_STIMULI = ['rerazozivuriv.voice_call', 'rerazozivuriv.voice_call_special_opening']
const BATTERY_CODES = ['battery_insufficient', 'battery_service_unavailable']

/** The server couldn't generate what it was asked for. */
export function handleTicketErrorEvent(event: Record<string, unknown>): void {
  // Fields that are missing or not strings read as '', so trim() and slice() can't throw on a
  // malformed event.
  const read = (key: string) => (typeof event[key] === 'string' ? event[key] : '')
  const code = read('code')
  const stimulus = read('npcStimulusType').trim()
  const call = getActiveVoiceCall()
  if (call) {
    voiceCallLog(
      'ticket.error',
      {
        voiceCallId: call.voiceCallId,
        code,
        message: read('message').slice(0, 200),
        ticketId: read('ticketId') || null,
        npcStimulusType: stimulus || null,
      },
      'error',
    )
    // Other tickets can fail during a call without ending it.
    if (VOICE_CALL_STIMULI.includes(stimulus)) interruptActiveVoiceCall(code || 'ticket_failed')
  }
  if (BATTERY_CODES.includes(code)) {
    call?.onListeningSuspended?.({ voiceCallId: call.voiceCallId, reason: code })
    showBatteryInsufficientBanner({ code })
  }
}

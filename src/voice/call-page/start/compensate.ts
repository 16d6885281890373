import { voiceCallEventId } from '@/apps/chat/data/calls/voice-call-ids'
import { logCallStep } from '../../call/call-steps'
import { settleWithin } from '@/platform/within'
import type { CallParts } from '../call-parts'

const WAIT_MS = 1500

/** Ends a call that the server began after the page had given up. Ended twice, it is the same end. */
export async function compensate(
  { state, chat, peer }: CallParts,
  callId: string | undefined,
  source: string,
  connectAccepted?: false,
): Promise<void> {
  const voiceCallId = callId?.trim()
  if (!voiceCallId) return
  logCallStep('connect.compensate', { callId: voiceCallId, source, connectAccepted }, 'warn')
  const ended = chat.endVoiceCall(
    state.conversationLocalId,
    voiceCallId,
    'cancelled',
    peer.context(),
    voiceCallEventId('end', voiceCallId),
    connectAccepted,
  )
  await settleWithin(ended, WAIT_MS)
}

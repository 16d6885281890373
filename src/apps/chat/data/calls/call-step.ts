import type { SignalAck, SignalSubmitOptions } from '@/core/gateway/signal-types'
import type { ChatContext } from '../actions/context'
import { CHAT_APP_ID } from '../chat-state'
import { voiceCallLog } from './voice-call-log'

export interface CallStep {
  /** Stands in each report of the step. */
  subject: Record<string, unknown>
  payload: object
  clientEventId?: string
  options: SignalSubmitOptions
  /** Of the signal, where it isn't called like the step. */
  kind?: string
  begin?: object
  ok?: (ack: SignalAck) => object
}

/** Submits one step of a call and reports its beginning and its outcome. */
export async function submitCallStep(chat: ChatContext, step: string, given: CallStep): Promise<SignalAck> {
  const { subject, payload, clientEventId, options, kind = step, begin, ok } = given
  voiceCallLog(`main.${step}.begin`, { ...subject, ...begin })
  try {
    const ack = await chat.signal.submit(
      CHAT_APP_ID,
      `${CHAT_APP_ID}.voice_call_${kind}`,
      payload,
      clientEventId,
      options,
    )
    voiceCallLog(`main.${step}.ok`, { ...subject, ...ok?.(ack) })
    return ack
  } catch (error) {
    const err = error instanceof Error ? error.message : String(error)
    voiceCallLog(`main.${step}.fail`, { ...subject, err }, 'error')
    throw error
  }
}

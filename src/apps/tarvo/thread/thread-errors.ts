/*
 * Turns failures of thread calls into texts for the user, and tells the sending code whether a
 * message may still have arrived or the conversation accepts no more.
 */
import { friendlyErrorText } from '@/core/error-texts'
import { messageOf, textForCode } from '../display/order-display'

const TEXTS = [
  ['暂时联系不上', 'tarvo_thread_peer_missing'],
  ['先写一句', 'chat_body_empty'],
  ['这句话太长了', 'chat_body_too_long'],
  ['只能改自己的话', 'chat_message_not_owner'],
  ['这段对话已经没有了', 'chat_thread_missing'],
] as const
const MAY_HAVE_ARRIVED = ['signal_submit_timeout', 'signal_submit_max_wait', 'ws_disconnected']
const CLOSED = 'chat_composer_closed'

const codeOf = (error: unknown): string => {
  const code = error instanceof Error && 'code' in error ? error.code : ''
  return typeof code === 'string' ? code : ''
}

export const tarvoThreadErrorText = (error: unknown): string =>
  textForCode(TEXTS, messageOf(error)) ?? friendlyErrorText(error)

/**
 * A failure that carries a code isn't transient, whatever its message says. The message must equal
 * a listed one, while `isComposerClosed` also finds its mark inside a longer text.
 */
export const isTransient = (error: unknown): boolean =>
  !codeOf(error) && MAY_HAVE_ARRIVED.includes(messageOf(error))

export const isComposerClosed = (error: unknown): boolean =>
  codeOf(error).includes(CLOSED) || messageOf(error).includes(CLOSED)

/*
 * Recognises a cut connection by known codes or phrases in the error's code and message, and says
 * whether the frame had gone out by then.
 */
import type { SignalError, SignalInterrupt } from '@/core/gateway/signal-types'

const INTERRUPTIONS = [
  'ws_disconnected',
  'ws_connection_closed',
  'ws_not_connected',
  'ws_send_failed',
  'signal_submit_timeout',
  'signal_submit_max_wait',
  'session_invalid',
  'WebSocket connection closed',
  'WebSocket disconnected',
  'WebSocket connection failed',
  'WebSocket connection timeout',
]
const NEVER_LEFT = /ws_not_connected|connection failed|connection timeout/i

/** The line was cut: whether the server has the message is not known. */
export function isSocketInterruptionError(error: unknown): boolean {
  const text = describe(error)
  return INTERRUPTIONS.some((fragment) => text.includes(fragment))
}

export function classifySocketInterrupt(error: unknown): {
  frameSent: boolean
  interrupt: SignalInterrupt | null
} {
  const text = describe(error)
  // Comes first: an invalid session yields no interrupt, whatever `frameSent` the error carries.
  if (text.includes('session_invalid')) return { frameSent: false, interrupt: null }
  // A boolean on the error wins; without one the text decides, so a bare `ws_disconnected` counts
  // as sent and `ws_not_connected` as not sent.
  const { frameSent } = Object(error) as Partial<SignalError>
  return {
    frameSent: typeof frameSent === 'boolean' ? frameSent : !NEVER_LEFT.test(text),
    interrupt: 'socket_close',
  }
}

function describe(error: unknown): string {
  // `Object` turns null or a thrown string into something that can be destructured.
  const { code = '', message = '' } = Object(error) as Partial<SignalError>
  return `${code} ${message}`
}

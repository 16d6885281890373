import { isMediaMessage } from './message-tests'
import type { ChatMessage } from '../../data/rules/chat-message'

/** After a first message that shows at once. */
export const AFTER_FIRST_MS = 420

export interface Pace {
  /** Before the character seems to type. */
  pauseMs: number
  typingMs: number
}

/** As long as a person takes for it. What had to wait for its display text comes faster. */
export function paceOf(
  message: ChatMessage,
  index: number,
  wasPrepared: boolean,
  random: () => number = Math.random,
): Pace {
  const length = message.body.trim().length
  if (!wasPrepared) {
    return {
      pauseMs: 450 + random() * 650,
      typingMs: Math.min(3300, 700 + Math.min(2400, 42 * length) + random() * 500),
    }
  }
  return {
    pauseMs: index === 0 ? 200 + random() * 150 : 250 + random() * 250,
    typingMs: isMediaMessage(message)
      ? 160 + random() * 120
      : Math.min(1800, 420 + Math.min(1200, 28 * length) + random() * 280),
  }
}

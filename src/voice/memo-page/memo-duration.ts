/*
 * Estimates the seconds of a memo from its metadata, or else from the length of its text.
 */
import type { ChatMessage } from '@/apps/chat/data/rules/chat-message'

const LETTERS_PER_SECOND = 3.8
const UNKNOWN_S = 2
const MOST_S = 60

const withinLimits = (seconds: number) => Math.min(MOST_S, Math.max(1, seconds))

/** How long a memo lasts, as far as its message tells. */
export function fallbackMemoDuration({ body, metadata }: Pick<ChatMessage, 'body' | 'metadata'>): number {
  // Milliseconds from `mediaDuration` win over seconds from `displayDuration`: 7400 gives 7 even
  // if the other says 12. Missing values become NaN and are passed over.
  const told = [Number(metadata?.mediaDuration) / 1000, Number(metadata?.displayDuration)]
  const seconds = told.find((each) => Number.isFinite(each) && each > 0)
  if (seconds) return withinLimits(Math.round(seconds))
  const { length } = body.trim()
  return length ? withinLimits(Math.ceil(length / LETTERS_PER_SECOND)) : UNKNOWN_S
}

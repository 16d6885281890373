/*
 * Gives a voice message's length as whole seconds from 1 to 60, taken from its metadata when
 * usable and otherwise estimated from the transcript.
 */
import type { ChatMessageMetadata } from '../data/rules/chat-message'

const CHARACTERS_PER_SECOND = 3.8
const MOST_SECONDS = 60

const clamped = (seconds: number): number => Math.min(MOST_SECONDS, Math.max(1, seconds))

export function estimateVoiceSecondsFromText(text: string): number {
  const length = text.trim().length
  // Ten characters give 10 / 3.8 = 2.63, rounded up to 3; blank text gets 2.
  return length ? clamped(Math.ceil(length / CHARACTERS_PER_SECOND)) : 2
}

/** What a voice message's bubble says. */
export function voiceSecondsOf(metadata: ChatMessageMetadata | null, transcript: string): number {
  const seconds = Number(metadata?.displayDuration)
  return Number.isFinite(seconds) && seconds > 0
    ? clamped(Math.round(seconds))
    : estimateVoiceSecondsFromText(transcript)
}

/*
 * Turns messages that may be incomplete into counts and a small sample for diagnostics. Bodies,
 * ids and metadata are reduced to whether they are there, while kinds, sides and statuses are
 * passed on as values. A blank kind becomes 'missing', which the counts then treat as a kind of
 * its own.
 */
import { isDictionary, trimmedText, type Dictionary } from '@/platform/read-values'
import type { ChatMessage } from '../data/rules/chat-message'

/** A message as it came: it may lack anything. */
type RawMessage = Partial<ChatMessage>

/** Messages of another kind are counted apart, known to the chat or not. */
export const DIAGNOSTIC_KNOWN_MESSAGE_KINDS: ReadonlySet<string> = new Set([
  'text',
  'voice',
  'image',
  'sticker',
  'quote',
  'system',
])

const SAMPLE_SIZE = 5

/**
 * Callers can take fields from the result or list its keys whatever the value was; absent metadata
 * just has no fields.
 */
export function plainObjectOf(value: unknown): Dictionary {
  return isDictionary(value) ? value : {}
}

/** The body of a picture still being made describes it, and so counts as well. */
export function hasImageSource({ metadata, body }: RawMessage): boolean {
  // The address may come under either spelling, and blank text counts as none: an empty imageUrl
  // with the body ' ' has no source.
  const { imageUrl, image_url: imageUrlOfServer } = plainObjectOf(metadata)
  return [imageUrl, imageUrlOfServer, body].some(trimmedText)
}

/**
 * Unlike with a picture, the body does not count as a source here.
 */
export function hasVoiceSource({ metadata }: RawMessage): boolean {
  const { voiceUrl, voice_url: voiceUrlOfServer, audioUrl } = plainObjectOf(metadata)
  return [voiceUrl, voiceUrlOfServer, audioUrl].some(trimmedText)
}

const kindOf = (message: RawMessage): string => trimmedText(message.messageKind) || 'missing'

/** What a chat holds, told without its contents. */
export function summarizeRawMessages(messages: readonly RawMessage[]) {
  const count = (test: (message: RawMessage, kind: string) => boolean): number =>
    messages.filter((message) => test(message, kindOf(message))).length
  const rawMessageKinds: Record<string, number> = {}
  for (const kind of messages.map(kindOf)) rawMessageKinds[kind] = (rawMessageKinds[kind] ?? 0) + 1
  // A 'red_packet' is listed in rawMessageKinds and also adds to the unknown kinds; a message
  // without a kind is kept out of the unknown ones, having its own count.
  return {
    rawMessageKinds,
    unknownMessageKindCount: count(
      (_, kind) => kind !== 'missing' && !DIAGNOSTIC_KNOWN_MESSAGE_KINDS.has(kind),
    ),
    missingMessageIdCount: count((message) => !trimmedText(message.id)),
    missingMessageKindCount: count((_, kind) => kind === 'missing'),
    emptyBodyTextCount: count((message, kind) => kind === 'text' && !trimmedText(message.body)),
    imageWithoutUrlCount: count((message, kind) => kind === 'image' && !hasImageSource(message)),
    voiceWithoutUrlCount: count((message, kind) => kind === 'voice' && !hasVoiceSource(message)),
    rawMessageSample: messages.slice(0, SAMPLE_SIZE).map(sampleOf),
  }
}

function sampleOf(message: RawMessage) {
  // For the creation time only the type is told: a date given as text yields 'string', an absent
  // one 'undefined'.
  return {
    hasId: trimmedText(message.id) !== '',
    side: trimmedText(message.side) || 'missing',
    messageKind: kindOf(message),
    hasBody: trimmedText(message.body) !== '',
    hasMetadata: Object.keys(plainObjectOf(message.metadata)).length > 0,
    isRevoked: message.isRevoked === true,
    status: trimmedText((message as Dictionary).status) || undefined,
    createdAtType: typeof message.createdAt,
  }
}

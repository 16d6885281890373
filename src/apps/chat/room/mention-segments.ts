import { isDictionary, trimmedText } from '@/platform/read-values'
import type { ChatMessageMetadata } from '../data/rules/chat-message'

const ALL_TOKEN = '@所有人'

export interface MentionSegment {
  kind: 'text' | 'mention'
  text: string
}

type Metadata = ChatMessageMetadata | null | undefined

/** How the message names those whom it mentions. */
export function mentionTokensOf(metadata: Metadata): string[] {
  if (metadata?.mentionScope === 'all') return [ALL_TOKEN]
  const mentions: unknown[] = Array.isArray(metadata?.mentions) ? metadata.mentions : []
  const names = mentions.filter(isDictionary).map(({ displayName }) => trimmedText(displayName))
  return [...new Set(names.filter(Boolean).map((name) => `@${name}`))]
}

/** The body with its mentions apart from the rest. */
export function mentionSegments(body: string, metadata: Metadata): MentionSegment[] {
  const tokens = mentionTokensOf(metadata)
  if (!tokens.length) return body ? [{ kind: 'text', text: body }] : []
  // Of two names that begin alike the longer one is meant.
  const patterns = tokens
    .sort((a, b) => b.length - a.length)
    .map((token) => token.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'))
  return body
    .split(new RegExp(`(${patterns.join('|')})`))
    .map((text, index): MentionSegment => ({ kind: index % 2 ? 'mention' : 'text', text }))
    .filter(({ text }) => text)
}

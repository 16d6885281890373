import type { ChatMessage } from './chat-message'
import { compareChatMessages } from './message-order'

/** The part of the chat state that says which messages stay hidden. */
interface Suppression {
  suppressedMessageIds: Readonly<Record<string, true>>
}

/** A new sorted list of both; what an incoming copy leaves out keeps its stored value. */
export function mergeChatMessages(
  existing: readonly ChatMessage[],
  incoming: readonly ChatMessage[],
  excludedIds?: ReadonlySet<string>,
): ChatMessage[] {
  const allowed = (message: ChatMessage) => !message.id || !excludedIds?.has(message.id)
  if (!incoming.some(allowed)) return existing.filter(allowed).sort(compareChatMessages)
  const byId = new Map<string, ChatMessage>()
  for (const message of [...existing.filter((each) => each.id), ...incoming]) {
    if (!message.id || !allowed(message)) continue
    const known = byId.get(message.id)
    byId.set(message.id, known ? { ...known, ...definedFields(message) } : message)
  }
  return [...byId.values()].sort(compareChatMessages)
}

function definedFields(message: ChatMessage): Partial<ChatMessage> {
  return Object.fromEntries(Object.entries(message).filter(([, value]) => value !== undefined))
}

/** The merge for everything that goes into the store: suppressed messages don't come back. */
export function mergeConversationMessages(
  { suppressedMessageIds }: Suppression,
  existing: readonly ChatMessage[],
  incoming: readonly ChatMessage[],
): ChatMessage[] {
  return mergeChatMessages(existing, incoming, new Set(Object.keys(suppressedMessageIds)))
}

/**
 * Merges a page that is authoritative for the span of time it covers: a stored message inside the span
 * that the page lacks goes, unless `keepInside` speaks for it.
 */
export function mergeFetchedWindow(
  state: Suppression,
  existing: readonly ChatMessage[],
  page: readonly ChatMessage[],
  keepInside: (message: ChatMessage) => boolean,
): ChatMessage[] {
  const sorted = [...page].sort(compareChatMessages)
  const first = sorted[0]
  const last = sorted.at(-1)
  const inPage = new Set(sorted.map((message) => message.id))
  const kept = existing.filter((message) => {
    if (!message.id || inPage.has(message.id)) return false
    const outside =
      first && last && (compareChatMessages(message, first) < 0 || compareChatMessages(message, last) > 0)
    return outside || keepInside(message)
  })
  return mergeConversationMessages(state, kept, sorted)
}

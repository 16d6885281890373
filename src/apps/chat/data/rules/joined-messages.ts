import type { ChatMessage } from './chat-message'
import { compareChatMessages } from './message-order'

interface NewestPage {
  items: readonly ChatMessage[]
  pageInfo: { hasMoreOlder: boolean }
}

/**
 * The stored messages that a newest page may be merged with. Older ones that it doesn't reach are left out:
 * the messages between would be missing from the screen without any way to load them. `looseEnd` is the
 * newest message of a block that may lie apart from what arrived after it.
 */
export function joinedMessages(
  stored: readonly ChatMessage[],
  { items, pageInfo }: NewestPage,
  looseEnd?: ChatMessage,
): readonly ChatMessage[] {
  const [first] = [...items].sort(compareChatMessages)
  if (!first || !pageInfo.hasMoreOlder) return stored
  const inPage = new Set(items.map(({ id }) => id))
  const isJoint = (message: ChatMessage) =>
    inPage.has(message.id) && (!looseEnd || compareChatMessages(message, looseEnd) <= 0)
  if (stored.some(isJoint)) return stored
  return stored.filter((message) => compareChatMessages(message, first) >= 0)
}

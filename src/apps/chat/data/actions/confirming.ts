/*
 * Fetches single messages from the server. One path merges the message into the stored
 * conversation and then updates the list's preview; the other only returns it.
 */
import { withoutTombstoned } from '../archive/archive-marks'
import { applyMessagePreview } from '../conversation-previews'
import type { ChatMessage } from '../rules/chat-message'
import { mergeConversationMessages } from '../rules/merge-messages'
import { watchStaleness } from '../staleness'
import { oldestPosition, storedMessages, writeMessages } from '../stored-messages'
import type { ChatContext } from './context'
import { requireConversationOwnerVirtualAccountId } from './owner'

/** The server may answer a send a moment before the message can be read. */
const SECOND_LOOK_MS = 180

/** Reads back what the server stored for a send and puts it in the optimistic bubble's place. */
export async function confirmSentMessage(
  chat: ChatContext,
  conversationLocalId: string,
  clientEventId: string,
  messageId?: string | null,
): Promise<ChatMessage | null> {
  const { api, signal, store } = chat
  const owner = requireConversationOwnerVirtualAccountId(chat)
  const ids = messageId ? { messageId } : { clientMessageId: clientEventId }
  // Begins before the first read, so that a change during either read or the pause is noticed.
  const isStale = watchStaleness(chat, conversationLocalId)
  const read = () => api.fetchMessageOne(signal.userId, owner, { ...ids, conversationLocalId })
  // Only an empty answer earns the second look; a read that fails rejects at once.
  const message = (await read()) ?? (await later(SECOND_LOOK_MS).then(read))
  // A stale result still reaches the caller, but the store stays as it is.
  if (!message || isStale()) return message

  const state = store.getState()
  const page = state.messagePages[conversationLocalId]
  const stored = storedMessages(store, conversationLocalId)
  // If the message was deleted meanwhile, an empty list is merged and it doesn't return.
  const merged = mergeConversationMessages(state, stored, withoutTombstoned([message]))
  writeMessages(store, conversationLocalId, merged, {
    oldestCursor: oldestPosition(merged) ?? page?.oldestCursor ?? null,
    initialLoaded: page?.initialLoaded ?? true,
  })
  // The preview follows only when the merge kept this id, so a dropped message can't become the
  // row's text.
  const isShown = merged.some(({ id }) => id === message.id)
  if (isShown) applyMessagePreview(store, message, conversationLocalId)
  return message
}

/** Reads one message and leaves the store alone. */
export async function peekConversationMessage(
  chat: ChatContext,
  conversationLocalId: string,
  messageId: string,
  virtualAccountId?: string | null,
): Promise<ChatMessage | null> {
  // `||` makes a blank account count as none, so it falls back to the owner.
  const account = virtualAccountId?.trim() || requireConversationOwnerVirtualAccountId(chat)
  return chat.api.fetchMessageOne(chat.signal.userId, account, { messageId, conversationLocalId })
}

function later(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms))
}

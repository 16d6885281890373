/*
 * Turns message commands into changes of the stored messages and the conversation list. New and
 * updated messages are normalized, then go through one shared path that merges them, refreshes
 * previews and reports pictures in the making. Unread counts are applied after that merge, while
 * removals are handed to a callback.
 */
import { isDictionary, trimmedText } from '@/platform/read-values'
import { applyMessagePreviews } from '../conversation-previews'
import { applyInboxUnread } from '../conversation-unread'
import { normalizeChatMessage, type ChatMessage } from '../rules/chat-message'
import { isNpcImageGenerating, mayApplyMessageUpdate } from '../rules/npc-image-rules'
import { findStoredMessage, mergeIntoStore } from '../stored-messages'
import { conversationOf, type ChatCommandContext, type RunChatCommand } from './command-context'

/**
 * The payload is both the message and the carrier of the unread count.
 */
export const appendBubble: RunChatCommand = (context, payload) => {
  const conversation = conversationOf(context, payload)
  const message = normalizeChatMessage(payload, conversation)
  if (!conversation || !message.id) return
  receive(context, conversation, [message])
  applyInboxUnread(context.store, conversation, payload)
}

export const appendMessages: RunChatCommand = (context, payload) => {
  // Entries that aren't dictionaries are dropped without failing the rest of the batch.
  const raw = Array.isArray(payload.messages) ? payload.messages.filter(isDictionary) : []
  const groups = new Map<string, ChatMessage[]>()
  for (const each of raw) {
    const conversation = conversationOf(context, each)
    const message = normalizeChatMessage(each, conversation)
    if (!conversation || !message.id) continue
    // Grouping gives each conversation a single merge, with its messages in the order they
    // arrived.
    groups.set(conversation, [...(groups.get(conversation) ?? []), message])
  }
  for (const [conversation, messages] of groups) receive(context, conversation, messages)
  // Takes the first key, which is undefined when no message was usable.
  const [only] = groups.keys()
  // The count belongs to one conversation and doesn't say to which.
  if (only && groups.size === 1) applyInboxUnread(context.store, only, payload)
}

export const updateMessage: RunChatCommand = (context, payload) => {
  // The message may sit under `message` or be the payload itself.
  const raw = isDictionary(payload.message) ? payload.message : payload
  const conversation = conversationOf(context, raw)
  const message = normalizeChatMessage(raw, conversation)
  if (!conversation || !message.id) return
  // Must be looked up before the merge, because the rule weighs the stored version against the
  // incoming one.
  const stored = findStoredMessage(context.store, message.id)
  if (mayApplyMessageUpdate(stored, message)) receive(context, conversation, [message])
}

export const removeMessages: RunChatCommand = (context, payload) => {
  const conversation = conversationOf(context, payload)
  const ids = Array.isArray(payload.messageIds) ? payload.messageIds.map(trimmedText).filter(Boolean) : []
  // The store isn't touched here; without the callback the command has no effect.
  if (conversation && ids.length) context.dropRemovedMessages?.(conversation, ids)
}

/** Stores the messages, shows them in the list and follows pictures that are still being made. */
function receive(
  { store, noteNpcImageGenerating }: ChatCommandContext,
  conversation: string,
  messages: readonly ChatMessage[],
): void {
  const ids = new Set(messages.map(({ id }) => id))
  // Goes on with the merged versions, narrowed to the ids that came in. A message that the merge
  // leaves out therefore gets no preview and no picture follow-up.
  const received = mergeIntoStore(store, conversation, messages).filter(({ id }) => ids.has(id))
  applyMessagePreviews(store, conversation, received)
  for (const message of received) {
    if (message.side === 'npc' && message.messageKind === 'image' && isNpcImageGenerating(message)) {
      // The message's own conversation takes precedence over the one it was filed under.
      noteNpcImageGenerating?.(message.id, message.conversationLocalId || conversation)
    }
  }
}

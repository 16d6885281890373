/*
 * Puts the system message named by a call's acknowledgement into the conversation's stored
 * messages and refreshes its row in the list. The message is taken from the acknowledgement when
 * that holds a usable one, and is otherwise fetched by its id. It is then merged with what is
 * stored, and the row takes its text unless the message is suppressed.
 */
import type { SignalAck } from '@/core/gateway/signal-types'
import { isDictionary } from '@/platform/read-values'
import type { ChatContext } from '../actions/context'
import { requireConversationOwnerVirtualAccountId } from '../actions/owner'
import type { ChatStore } from '../chat-state'
import { deriveMessagePreview } from '../conversation-previews'
import { conversationRow } from '../conversation-rows'
import { normalizeChatMessage, type ChatMessage } from '../rules/chat-message'
import { mergeConversationMessages } from '../rules/merge-messages'
import { isLaterPosition } from '../rules/message-order'
import { isVoiceCallTipMessage } from '../rules/voice-call-tips'
import { watchStaleness } from '../staleness'
import { oldestPosition, storedMessages, writeMessages } from '../stored-messages'
import { voiceCallLog } from './voice-call-log'

export type CallTipAck = Pick<SignalAck, 'systemMessage' | 'systemMessageId'>

/** The server may name the line a moment before it can be read. */
const SECOND_READ_MS = 180

/** Stores the system message that a call leaves in its chat. What goes wrong is only logged. */
export async function applyCallTip(chat: ChatContext, conversation: string, ack: CallTipAck): Promise<void> {
  const conversationLocalId = conversation.trim()
  if (!conversationLocalId) return
  const { store } = chat
  try {
    // Has to start ahead of the fetch, so that the check after it can drop a tip whose chat has
    // gone stale in the meantime.
    const isStale = watchStaleness(chat, conversationLocalId)
    const tip = givenTip(ack, conversationLocalId) ?? (await fetchTip(chat, ack, conversationLocalId))
    if (!tip || isStale()) return
    const stored = storedMessages(store, conversationLocalId)
    const merged = mergeConversationMessages(store.getState(), stored, [tip])
    const page = store.getState().messagePages[conversationLocalId]
    // The cursor follows the oldest merged message; if that gives no position, the page's earlier
    // cursor stays. A chat that has no page yet is written as initially loaded.
    writeMessages(store, conversationLocalId, merged, {
      oldestCursor: oldestPosition(merged) ?? page?.oldestCursor,
      initialLoaded: page?.initialLoaded ?? true,
    })
    // A suppressed message is stored all the same, but its text must not reach the list.
    if (!store.getState().suppressedMessageIds[tip.id]) {
      showCallTipInList(store, conversationLocalId, tip)
    }
  } catch (error) {
    const detail = {
      conversationLocalId,
      systemMessageId: ack.systemMessageId ?? null,
      hasSystemMessage: isDictionary(ack.systemMessage),
      err: error instanceof Error ? error.message : String(error),
    }
    voiceCallLog('main.tip_apply.fail', detail, 'warn')
  }
}

/**
 * Null for a missing body, an empty id or a message of another sort, which sends the caller on to
 * the fetch.
 */
function givenTip({ systemMessage }: CallTipAck, conversationLocalId: string): ChatMessage | null {
  if (!isDictionary(systemMessage)) return null
  const message = normalizeChatMessage(systemMessage, conversationLocalId)
  return message.id && isVoiceCallTipMessage(message) ? message : null
}

async function fetchTip(
  chat: ChatContext,
  { systemMessageId }: CallTipAck,
  conversationLocalId: string,
): Promise<ChatMessage | null> {
  const messageId = systemMessageId?.trim()
  if (!messageId) return null
  const { api, signal } = chat
  // Throws without an owner; `applyCallTip` catches that like a failed read.
  const owner = requireConversationOwnerVirtualAccountId(chat)
  const read = () => api.fetchMessageOne(signal.userId, owner, { messageId, conversationLocalId })
  let message = await read()
  // Just an empty answer earns the second read. A read that rejects goes straight to the caller.
  if (!message) {
    await new Promise((resolve) => setTimeout(resolve, SECOND_READ_MS))
    message = await read()
  }
  return message && isVoiceCallTipMessage(message) ? message : null
}

/** Gives the row the text of the call's most advanced line. It stays where it is in the list. */
export function showCallTipInList(store: ChatStore, conversationLocalId: string, tip: ChatMessage): void {
  const row = conversationRow(store, conversationLocalId)
  if (!row || !isVoiceCallTipMessage(tip)) return
  const preview = deriveMessagePreview(store, tip, conversationLocalId, row, { allowOlder: true })
  if (!preview) return
  const { lastPreview } = preview
  // The row's time doesn't go back: a row at 10:05 that gets a tip of 10:03 shows the tip's text
  // and keeps 10:05.
  const isRowLater = isLaterPosition(row.lastMessageAt, null, preview.lastMessageAt, null)
  const lastMessageAt = isRowLater ? row.lastMessageAt : preview.lastMessageAt
  // The row is found by identity, so the list must still hold the object read above. The other
  // rows keep their objects.
  store.update({
    conversations: store
      .getState()
      .conversations.map((each) => (each === row ? { ...row, lastPreview, lastMessageAt } : each)),
  })
}

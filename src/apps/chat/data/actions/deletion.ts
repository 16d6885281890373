import { trimmedText, type Dictionary } from '@/platform/read-values'
import { archiveOwnerOf, type ArchiveOwner } from '../archive-owner'
import { clearConversationArchive, removeArchivedMessages } from '../archive/archive-removal'
import { pauseArchiveWrites, resumeArchiveWrites } from '../archive/archive-writer'
import { conversationRow } from '../conversation-rows'
import type { ChatState } from '../chat-state'
import type { ChatMessage } from '../rules/chat-message'
import { sameListSentence } from '../rules/list-sentence'
import { mergeChatMessages } from '../rules/merge-messages'
import { findStoredMessage, mergeIntoStore, oldPlacesWithout, storedMessages } from '../stored-messages'
import type { ChatContext } from './context'
import { refreshConversations, removeConversationLocalState } from './conversation-list'
import { captureSentenceRewindAnchor, rewindStoredTail } from './list-sentences'
import { clearConversationMessagesLocalState, loadMessages } from './message-loading'
import { requireConversationOwnerVirtualAccountId } from './owner'

/** Errors that say for certain that nothing was deleted. */
const REFUSALS = new Set([
  'voice_call_in_progress',
  'wechat_conversation_not_found',
  'invalid_user_id',
  'invalid_for_virtual_account_id',
  'invalid_message_ids',
  'batch_too_large',
])

/** What was known of a message just before it was hidden. */
interface DeletedMessage {
  message: ChatMessage | undefined
  anchor: ReturnType<typeof captureSentenceRewindAnchor>
  wasListTail: boolean
  /** The user may act as another persona by the time the server has answered. */
  archive: ArchiveOwner | null
}

/**
 * Deletes one message for this account. It vanishes at once and comes back only when the server still has
 * it, which is asked when the answer to the deletion was lost.
 */
export async function softDeleteMessage(chat: ChatContext, messageId: string): Promise<void> {
  const id = messageId.trim()
  if (!id) return
  const { api, signal, store, contextRevision } = chat
  const owner = requireConversationOwnerVirtualAccountId(chat)
  const archive = archiveOwnerOf(signal, store)
  const message = findStoredMessage(store, id)
  const { oldPlaces } = store.getState()
  const anchor = captureSentenceRewindAnchor(chat, id)
  const deleted = {
    message,
    anchor,
    archive,
    wasListTail: anchor !== null && isListTail(chat, anchor.convId, [id]),
  }
  if (message) hideMessage(chat, id)
  let answer: Dictionary = {}
  try {
    answer = await api.softDeleteMessages(signal.userId, owner, [id])
  } catch (error) {
    if (!message) throw error
    if (isRefusal(error) || !(await isGone(chat, owner, message))) {
      if (chat.contextRevision === contextRevision) restoreMessage(chat, message, oldPlaces)
      throw error
    }
  }
  const reported = Array.isArray(answer.softDeletedIds) ? answer.softDeletedIds.map(trimmedText) : []
  await commitDeletion(chat, [id, ...reported], deleted)
}

/** Deletes the conversation with its settings. */
export async function softDeleteConversation(chat: ChatContext, conversationLocalId: string): Promise<void> {
  const { api, signal, store, contextRevision } = chat
  const owner = requireConversationOwnerVirtualAccountId(chat)
  const archive = archiveOwnerOf(signal, store)
  await api.softDeleteConversation(signal.userId, conversationLocalId, owner, {
    clearConversationPrefs: true,
  })
  if (chat.contextRevision !== contextRevision) return forgetArchive(archive, conversationLocalId)
  removeConversationLocalState(chat, conversationLocalId)
  await refreshList(chat)
}

/** Deletes the messages and keeps the conversation. */
export async function clearConversationHistory(
  chat: ChatContext,
  conversationLocalId: string,
): Promise<void> {
  const { api, signal, store, contextRevision } = chat
  const owner = requireConversationOwnerVirtualAccountId(chat)
  const archive = archiveOwnerOf(signal, store)
  await api.softDeleteConversation(signal.userId, conversationLocalId, owner)
  if (chat.contextRevision !== contextRevision) return forgetArchive(archive, conversationLocalId)
  clearConversationMessagesLocalState(chat, conversationLocalId)
  // The chat room says when it can't be read.
  await Promise.allSettled([loadMessages(chat, conversationLocalId)])
  await refreshList(chat)
}

/** All that is left to do once the user acts as another persona. */
function forgetArchive(archive: ArchiveOwner | null, conversationLocalId: string): void {
  if (!archive) return
  clearConversationArchive(archive.userId, archive.vaId, conversationLocalId).catch((error: unknown) =>
    console.warn('[chat-archive] history not cleared:', error),
  )
}

/** Hidden in the state alone: the archive keeps the message until its deletion is certain. */
function hideMessage(chat: ChatContext, id: string): void {
  pauseArchiveWrites()
  try {
    suppress(chat, [id])
  } finally {
    resumeArchiveWrites()
  }
}

/** Returns the conversations that lost a message. */
function suppress({ store }: ChatContext, ids: readonly string[]): string[] {
  const state = store.getState()
  const { messages, suppressedMessageIds } = state
  const gone = new Set(ids)
  const changed = Object.entries(messages).flatMap(([conversation, list]) => {
    const left = list.filter(({ id }) => !gone.has(id))
    return left.length < list.length ? [[conversation, left] as const] : []
  })
  store.update({
    messages: { ...messages, ...Object.fromEntries(changed) },
    oldPlaces: oldPlacesWithout(state, gone),
    suppressedMessageIds: {
      ...suppressedMessageIds,
      ...Object.fromEntries(ids.map((id) => [id, true as const])),
    },
  })
  return changed.map(([conversation]) => conversation)
}

/** Shows the message again, also at the old places that had it before. */
function restoreMessage(
  { store }: ChatContext,
  message: ChatMessage,
  placesBefore: ChatState['oldPlaces'],
): void {
  const state = store.getState()
  const { [message.id]: _restored, ...suppressedMessageIds } = state.suppressedMessageIds
  const restored = Object.entries(state.oldPlaces).flatMap(([placeId, place]) =>
    placesBefore[placeId]?.messages.some(({ id }) => id === message.id)
      ? [[placeId, { ...place, messages: mergeChatMessages(place.messages, [message]) }] as const]
      : [],
  )
  store.update({
    suppressedMessageIds,
    oldPlaces: { ...state.oldPlaces, ...Object.fromEntries(restored) },
  })
  if (message.conversationLocalId) mergeIntoStore(store, message.conversationLocalId, [message])
}

async function commitDeletion(
  chat: ChatContext,
  deletedIds: readonly string[],
  { message, anchor, archive, wasListTail }: DeletedMessage,
): Promise<void> {
  const ids = [...new Set(deletedIds.filter(Boolean))]
  const isTailNow = anchor !== null && isListTail(chat, anchor.convId, ids)
  const conversations = new Set([
    ...suppress(chat, ids),
    // The one it was hidden from may not be open any more.
    message?.conversationLocalId,
    chat.store.getState().activeConversationId,
  ])
  for (const conversation of conversations) {
    if (!conversation) continue
    removeArchivedMessages(conversation, ids, archive).catch((error: unknown) =>
      console.warn('[chat-archive] deleted message not removed:', error),
    )
  }
  if (anchor && (wasListTail || isTailNow)) {
    const { convId, at, order } = anchor
    chat.pendingSentenceRewinds.set(convId, { at, order })
    rewindStoredTail(chat, convId, anchor)
  }
  await refreshList(chat)
}

/** Whether one of these messages is the one that the conversation's row of the list shows. */
function isListTail({ store }: ChatContext, conversationLocalId: string, ids: readonly string[]): boolean {
  const row = conversationRow(store, conversationLocalId)
  return storedMessages(store, conversationLocalId).some(
    ({ id, createdAt, messageOrder }) =>
      row !== undefined &&
      createdAt !== undefined &&
      ids.includes(id) &&
      sameListSentence(createdAt, messageOrder, row.lastMessageAt, row.sortMessageOrder),
  )
}

function isRefusal(error: unknown): boolean {
  const message = error instanceof Error ? error.message : ''
  return REFUSALS.has(message) || message.startsWith('at most ')
}

/** False also when the server can't be asked. */
async function isGone(
  { api, signal }: ChatContext,
  owner: string,
  { id, conversationLocalId }: ChatMessage,
): Promise<boolean> {
  try {
    return (await api.fetchMessageOne(signal.userId, owner, { messageId: id, conversationLocalId })) === null
  } catch {
    return false
  }
}

/** The deletion stands, whether or not the list can be read now. */
async function refreshList(chat: ChatContext): Promise<void> {
  await Promise.allSettled([refreshConversations(chat)])
}

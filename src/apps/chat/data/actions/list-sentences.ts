import { oneOf } from '@/platform/read-values'
import {
  applyLatestPreview,
  clearConversationPreview,
  overlayLocalPreviews,
  previewAnchorOf,
} from '../conversation-previews'
import { conversationRow, patchConversationRow } from '../conversation-rows'
import { isWalletMessageKind, type ChatMessage } from '../rules/chat-message'
import { sortConversationRows } from '../rules/conversation-order'
import type { ConversationSummary } from '../rules/conversation-summary'
import { fixedListPreview } from '../rules/message-preview-text'
import { isLanguageGatePending, readyDisplayText } from '../rules/language-gate'
import {
  isLaterSentence,
  sameListSentence,
  sentencePosition,
  type SentencePosition,
} from '../rules/list-sentence'
import { compareChatMessages } from '../rules/message-order'
import { storedMessages } from '../stored-messages'
import type { ChatContext } from './context'

/** Where a conversation's row stood just before one of its messages was removed. */
export interface SentenceRewindAnchor extends SentencePosition {
  convId: string
}

/** The row's text by the client's own copy of the message; no text when the server's will do. */
export type TranslatedPreview = { pending: true } | { pending: false; preview: string | null }

/** Takes the row's sentence from the conversation's messages after a newest page has come. */
export function sentenceMessages(
  chat: ChatContext,
  conversationLocalId: string,
  messages: readonly ChatMessage[],
): void {
  if (messages.length) {
    const allowOlder = sentenceRewindPending(chat, conversationLocalId)
    applyLatestPreview(chat.store, conversationLocalId, messages, { allowOlder })
  } else if (!chat.pendingSentenceRewinds.has(conversationLocalId)) {
    clearConversationPreview(chat.store, conversationLocalId)
  }
}

export function captureSentenceRewindAnchor(
  { store }: ChatContext,
  messageId: string,
): SentenceRewindAnchor | null {
  const holder = Object.entries(store.getState().messages).find(([, messages]) =>
    messages.some(({ id }) => id === messageId),
  )
  const row = holder && conversationRow(store, holder[0])
  return row ? { convId: row.conversationLocalId, ...sentencePosition(row) } : null
}

/** Whether the row still has to go back behind a removed message; a newer message settles it. */
export function sentenceRewindPending(chat: ChatContext, conversationLocalId: string): boolean {
  const anchor = chat.pendingSentenceRewinds.get(conversationLocalId)
  const row = conversationRow(chat.store, conversationLocalId)
  return anchor !== undefined && row !== undefined && !isLaterSentence(sentencePosition(row), anchor)
}

/** Moves the row back to the newest message that is left. */
export function rewindStoredTail(
  chat: ChatContext,
  conversationLocalId: string,
  anchor: SentencePosition,
): void {
  const { store } = chat
  const row = conversationRow(store, conversationLocalId)
  if (!row || isLaterSentence(sentencePosition(row), anchor)) return
  const messages = [...storedMessages(store, conversationLocalId)].sort(compareChatMessages)
  const newest = messages.at(-1)
  if (!newest) return
  applyLatestPreview(store, conversationLocalId, messages, { allowOlder: true })
  holdPendingTranslationTail(chat, conversationLocalId, newest)
}

/** Puts the row without any text where a message waits for its display text. */
export function holdPendingTranslationTail(
  { store }: ChatContext,
  conversationLocalId: string,
  message: ChatMessage,
): void {
  const row = conversationRow(store, conversationLocalId)
  if (!row || !message.createdAt || !isLanguageGatePending(message)) return
  const position = { at: message.createdAt, order: message.messageOrder || null }
  if (!isLaterSentence(sentencePosition(row), position)) return
  patchConversationRow(store, conversationLocalId, {
    lastPreview: '',
    lastMessageAt: position.at,
    sortMessageOrder: position.order,
  })
}

export function translatedListPreview(
  { store }: ChatContext,
  conversationLocalId: string,
  serverRow: ConversationSummary,
): TranslatedPreview {
  const { at, order } = sentencePosition(serverRow)
  for (const message of storedMessages(store, conversationLocalId)) {
    if (!message.createdAt || !sameListSentence(message.createdAt, message.messageOrder, at, order)) continue
    if (isLanguageGatePending(message)) return { pending: true }
    if (isWalletMessageKind(message.messageKind) || fixedListPreview(message)) break
    const preview = readyDisplayText(message)
    if (preview) return { pending: false, preview }
  }
  return { pending: false, preview: null }
}

/** Settles every pending rewind against the server's list and returns the rows to store. */
export function applyPendingSentenceRewinds(
  chat: ChatContext,
  localRows: readonly ConversationSummary[],
  serverRows: readonly ConversationSummary[],
  mergedRows: readonly ConversationSummary[],
): ConversationSummary[] {
  const rewinds = [...chat.pendingSentenceRewinds]
  chat.pendingSentenceRewinds.clear()
  return rewinds.reduce<ConversationSummary[]>(
    (rows, [conversationLocalId, anchor]) => {
      const rowIn = (list: readonly ConversationSummary[]) =>
        list.find((row) => row.conversationLocalId === conversationLocalId)
      const [local, server, merged] = [rowIn(localRows), rowIn(serverRows), rowIn(rows)]
      if (!local) return rows
      // A message that has come since the removal wins over it.
      if (isLaterSentence(sentencePosition(local), anchor)) {
        return server || merged ? rows : [...rows, local]
      }
      if (!server || !merged || !isLaterSentence(anchor, sentencePosition(server))) return rows
      const sentence = serverSentence(chat, server, merged)
      return sentence ? rows.map((row) => (row === merged ? { ...row, ...sentence } : row)) : rows
    },
    [...mergedRows],
  )
}

/** What the server says of a row that it has moved back, unless the messages here know better. */
function serverSentence(
  chat: ChatContext,
  server: ConversationSummary,
  merged: ConversationSummary,
): Partial<ConversationSummary> | null {
  const { conversationLocalId } = server
  const messages = storedMessages(chat.store, conversationLocalId)
  const known = previewAnchorOf(chat.store, conversationLocalId, messages)
  if (known && isLaterSentence(known, sentencePosition(server))) return null
  const translated = translatedListPreview(chat, conversationLocalId, server)
  if (translated.pending) return null
  const serverPreview = typeof server.lastPreview === 'string' ? server.lastPreview : ''
  return {
    lastPreview: translated.preview ?? serverPreview,
    lastSide: oneOf(['user', 'npc', 'system'], server.lastSide) ?? merged.lastSide,
    isSystemLine: false,
    lastMessageAt: server.lastMessageAt || '',
    sortMessageOrder: server.sortMessageOrder || null,
    lastSenderDisplayName: server.lastSenderDisplayName || null,
    lastSenderDeleted: server.lastSenderDeleted === true,
    lastSenderAvatarUrl: server.lastSenderAvatarUrl || null,
  }
}

/** The server's rows as the list would show them now: with the sentences that are known here. */
export function holdConversationListSentences(
  chat: ChatContext,
  serverRows: readonly ConversationSummary[],
): ConversationSummary[] {
  const { conversations } = chat.store.getState()
  const merged = overlayLocalPreviews(conversations, serverRows)
  return sortConversationRows(applyPendingSentenceRewinds(chat, conversations, serverRows, merged))
}

import type { ChatStore } from './chat-state'
import { conversationRow, patchConversationRow } from './conversation-rows'
import { mergeUnread } from './conversation-unread'
import { isControlMessageKind, type ChatMessage } from './rules/chat-message'
import type { ConversationSummary } from './rules/conversation-summary'
import { messagePreviewText } from './rules/message-preview-text'
import { isLanguageGatePending } from './rules/language-gate'
import { isLaterPosition } from './rules/message-order'
import { isVoiceCallTipMessage, pickLaterCallTip, voiceCallIdOfMessage } from './rules/voice-call-tips'
import { storedMessages } from './stored-messages'

/** The part of a row that tells of its last message. */
export type MessagePreview = Pick<ConversationSummary, 'lastPreview' | 'lastMessageAt'> &
  Partial<
    Pick<
      ConversationSummary,
      | 'sortMessageOrder'
      | 'lastSide'
      | 'isSystemLine'
      | 'lastSenderDisplayName'
      | 'lastSenderAvatarUrl'
      | 'lastSenderDeleted'
    >
  >

export interface PreviewOptions {
  /** Also a message that is older than the one the row shows. */
  allowOlder?: boolean
}

export function deriveMessagePreview(
  store: ChatStore,
  message: ChatMessage,
  conversationLocalId: string,
  row: ConversationSummary | undefined,
  { allowOlder = false }: PreviewOptions = {},
): MessagePreview | null {
  if (!message.createdAt || isControlMessageKind(message.messageKind) || isLanguageGatePending(message)) {
    return null
  }
  const shown = isVoiceCallTipMessage(message) ? latestTip(store, message, conversationLocalId) : message
  const lastMessageAt = shown.createdAt || message.createdAt
  // A cleared row still has the order of its last message, but none is newer any more.
  if (!allowOlder && row?.lastMessageAt) {
    const isOlder = isLaterPosition(
      row.lastMessageAt,
      row.sortMessageOrder,
      lastMessageAt,
      shown.messageOrder,
    )
    if (isOlder) return null
  }
  const { messageOrder, side, senderDisplayName, senderAvatarUrl, senderDeleted } = shown
  return {
    lastPreview: messagePreviewText(shown),
    lastMessageAt,
    ...(messageOrder && { sortMessageOrder: messageOrder }),
    ...(side !== 'system' && { lastSide: side }),
    isSystemLine: side === 'system',
    lastSenderDisplayName: senderDisplayName,
    lastSenderAvatarUrl: senderAvatarUrl,
    lastSenderDeleted: senderDeleted,
  }
}

/** A call is previewed by how far it has come, whichever of its tips arrives last. */
function latestTip(store: ChatStore, tip: ChatMessage, conversationLocalId: string): ChatMessage {
  const callId = voiceCallIdOfMessage(tip)
  return storedMessages(store, conversationLocalId)
    .filter(isVoiceCallTipMessage)
    .filter((other) => callId === null || voiceCallIdOfMessage(other) === callId)
    .reduce(pickLaterCallTip, tip)
}

/** Shows the message in its conversation's row, unless the row shows a later one. */
export function applyMessagePreview(
  store: ChatStore,
  message: ChatMessage,
  conversationLocalId: string,
): void {
  applyMessagePreviews(store, conversationLocalId, [message])
}

/** The same for each of these messages in turn: a system line keeps the side of the one before it. */
export function applyMessagePreviews(
  store: ChatStore,
  conversationLocalId: string,
  messages: readonly ChatMessage[],
): void {
  const row = conversationRow(store, conversationLocalId)
  if (!row) return
  let shown = row
  for (const message of messages) {
    const preview = deriveMessagePreview(store, message, conversationLocalId, shown)
    if (preview) shown = { ...shown, ...preview }
  }
  if (shown !== row) patchConversationRow(store, conversationLocalId, shown)
}

/** Takes the row's text from the newest of these messages that can be previewed. */
export function applyLatestPreview(
  store: ChatStore,
  conversationLocalId: string,
  messages: readonly ChatMessage[],
  options?: PreviewOptions,
): void {
  const row = conversationRow(store, conversationLocalId)
  if (!row) return
  for (const message of [...messages].reverse()) {
    const preview = deriveMessagePreview(store, message, conversationLocalId, row, options)
    if (preview) return patchConversationRow(store, conversationLocalId, preview)
  }
}

export function clearConversationPreview(store: ChatStore, conversationLocalId: string): void {
  patchConversationRow(store, conversationLocalId, { lastPreview: '', lastMessageAt: '' })
}

/** The latest position that a preview of these messages would have. */
export function previewAnchorOf(
  store: ChatStore,
  conversationLocalId: string,
  messages: readonly ChatMessage[],
): { at: string; order: string | null } | null {
  const row = conversationRow(store, conversationLocalId)
  let latest: { at: string; order: string | null } | null = null
  for (const message of messages) {
    const preview = deriveMessagePreview(store, message, conversationLocalId, row, { allowOlder: true })
    if (!preview) continue
    const { lastMessageAt: at, sortMessageOrder: order = null } = preview
    if (!latest || isLaterPosition(at, order, latest.at, latest.order)) latest = { at, order }
  }
  return latest
}

/** Keeps what the rows say about their last messages when an older state of the list arrives. */
export function overlayLocalPreviews(
  current: readonly ConversationSummary[],
  fetched: readonly ConversationSummary[],
): ConversationSummary[] {
  const byId = new Map(current.map((row) => [row.conversationLocalId, row]))
  return fetched.map((row) => {
    const shown = byId.get(row.conversationLocalId)
    if (typeof shown?.lastPreview !== 'string') return row
    return {
      ...row,
      lastPreview: shown.lastPreview,
      lastSide: shown.lastSide,
      isSystemLine: shown.isSystemLine,
      lastMessageAt: shown.lastMessageAt,
      sortMessageOrder: shown.sortMessageOrder,
      lastSenderDisplayName: shown.lastSenderDisplayName,
      lastSenderDeleted: shown.lastSenderDeleted,
      lastSenderAvatarUrl: shown.lastSenderAvatarUrl,
      ...mergeUnread(shown, row),
    }
  })
}

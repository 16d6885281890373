import { clearConversationPreview } from '../conversation-previews'
import { patchConversationRow } from '../conversation-rows'
import { conversationReadKey, isOlderRevision } from '../conversation-unread'
import { sortConversationRows } from '../rules/conversation-order'
import type { ConversationSummary } from '../rules/conversation-summary'
import { digitText } from '../rules/digit-text'
import { isLaterSentence, sentencePosition } from '../rules/list-sentence'
import type { ChatContext } from './context'
import { holdConversationListSentences } from './list-sentences'
import { clearConversationMessagesLocalState } from './message-loading'
import { prewarmMessages } from './prewarm'
import { overlayServerUnread } from './unread-overlay'

/** How long a row may wait for the messages that give it its new text. */
const SENTENCE_GIVE_UP_MS = 8000

export interface LoadConversationsOptions {
  sentenceGiveUpMs?: number
  /** Called once the fetched rows are in the store. */
  onListApplied?: () => void
  /** Resolve only when the rows' texts are up to date too. */
  waitForSentences?: boolean
}

/** Loads the owner's list. Does nothing without an owner, or for an account that isn't the owner. */
export function loadConversations(
  chat: ChatContext,
  virtualAccountId?: string | null,
  options: LoadConversationsOptions = {},
): Promise<void> {
  return requestList(chat, virtualAccountId, true, options)
}

/** The same without showing it. */
export function refreshConversations(chat: ChatContext, virtualAccountId?: string | null): Promise<void> {
  return requestList(chat, virtualAccountId, false, {})
}

async function requestList(
  chat: ChatContext,
  virtualAccountId: string | null | undefined,
  showLoading: boolean,
  { sentenceGiveUpMs, onListApplied, waitForSentences }: LoadConversationsOptions,
): Promise<void> {
  const { store, contextRevision } = chat
  const ownerNow = () => store.getState().conversationsVirtualAccountId?.trim()
  const owner = ownerNow()
  const wanted = virtualAccountId?.trim()
  if (!owner || (wanted && wanted !== owner)) return
  chat.conversationRequestRevision += 1
  const request = chat.conversationRequestRevision
  const isCurrent = () =>
    chat.contextRevision === contextRevision &&
    chat.conversationRequestRevision === request &&
    ownerNow() === owner
  if (showLoading) store.update({ loading: true })
  try {
    const rows = await fetchConversationSnapshot(chat, owner)
    if (!isCurrent()) return
    const sentences = publishConversationList(chat, rows, sentenceGiveUpMs)
    onListApplied?.()
    if (waitForSentences) await sentences
  } catch (error) {
    if (isCurrent()) store.update({ loading: false })
    throw error
  }
}

/** The list of any account, without a trace in the store. */
export async function fetchConversationSnapshot(
  chat: ChatContext,
  virtualAccountId: string,
): Promise<ConversationSummary[]> {
  const account = virtualAccountId.trim()
  if (!account) return []
  const rows = await chat.api.fetchConversations(chat.signal.userId, account)
  await Promise.all(
    rows.map(
      ({ conversationLocalId }) =>
        chat.pendingConversationReads.get(conversationReadKey(account, conversationLocalId))?.promise,
    ),
  )
  return sortConversationRows(overlayServerUnread(chat, account, rows))
}

/**
 * Stores the server's list. Rows keep the texts that they have here; where the server has moved ahead, the
 * newest messages are fetched for a new text. Resolves when all of them have come or were given up.
 */
export function publishConversationList(
  chat: ChatContext,
  rows: readonly ConversationSummary[],
  giveUpMs = SENTENCE_GIVE_UP_MS,
): Promise<void> {
  const { store } = chat
  const { activeConversationId, conversations, conversationsVirtualAccountId } = store.getState()
  const shown = new Map(conversations.map((row) => [row.conversationLocalId, row]))
  const pulls: Promise<void>[] = []
  for (const row of rows) {
    const id = row.conversationLocalId
    const local = shown.get(id)
    if (typeof local?.lastPreview !== 'string' || id === activeConversationId) continue
    if (isLaterSentence(sentencePosition(row), sentencePosition(local))) {
      pulls.push(prewarmMessages(chat, id, true, { giveUpMs }))
    } else if (wasCleared(local, row)) {
      clearConversationPreview(store, id)
    }
  }
  const withReads = overlayServerUnread(chat, conversationsVirtualAccountId?.trim() ?? '', rows)
  store.update({ conversations: holdConversationListSentences(chat, withReads), loading: false })
  return Promise.allSettled(pulls).then(() => undefined)
}

/** The server has no message any more, and knows everything that the row here does. */
function wasCleared(local: ConversationSummary, server: ConversationSummary): boolean {
  const [known, revision] = [digitText(local.inboxRevision), digitText(server.inboxRevision)]
  return !server.lastMessageAt && known !== null && revision !== null && !isOlderRevision(revision, known)
}

/** Shows the rows of the last visit, before the server has answered. */
export function hydrateConversationListSnapshot(
  { store, pendingSentenceRewinds }: ChatContext,
  virtualAccountId: string,
  rows: readonly ConversationSummary[],
): void {
  const account = virtualAccountId.trim()
  if (!account || account !== store.getState().conversationsVirtualAccountId?.trim()) return
  store.update({ conversations: sortConversationRows(rows), loading: false })
  // The last message may have been deleted since.
  for (const row of rows) pendingSentenceRewinds.set(row.conversationLocalId, sentencePosition(row))
}

/** Fetches the messages of a conversation that has moved ahead on the server. */
export function catchUpConversationSentence(chat: ChatContext, conversationLocalId: string): void {
  const id = conversationLocalId.trim()
  if (!id || id === chat.store.getState().activeConversationId) return
  // The next load of the list sees that the row is behind.
  prewarmMessages(chat, id, true).catch(() => undefined)
}

export function sortConversations(
  _chat: ChatContext,
  rows: readonly ConversationSummary[],
): ConversationSummary[] {
  return sortConversationRows(rows)
}

/** Changes one row and returns the list as it was. */
export function updateConversationLocal(
  { store }: ChatContext,
  conversationLocalId: string,
  change: (row: ConversationSummary) => ConversationSummary,
): readonly ConversationSummary[] {
  const { conversations } = store.getState()
  const row = conversations.find((each) => each.conversationLocalId === conversationLocalId)
  if (row) patchConversationRow(store, conversationLocalId, change(row))
  return conversations
}

/** Forgets a conversation that was deleted. */
export function removeConversationLocalState(chat: ChatContext, conversationLocalId: string): void {
  clearConversationMessagesLocalState(chat, conversationLocalId)
  const { conversations } = chat.store.getState()
  chat.store.update({
    conversations: conversations.filter((row) => row.conversationLocalId !== conversationLocalId),
  })
}

/** The room has played the effect. */
export function consumeHangFx({ store }: ChatContext): void {
  if (store.getState().hangFx) store.update({ hangFx: null })
}

import { isDictionary } from '@/platform/read-values'
import type { ChatStore } from './chat-state'
import { conversationRow, patchConversationRow } from './conversation-rows'
import type { ConversationSummary } from './rules/conversation-summary'
import { digitText } from './rules/digit-text'
import { compareMessageOrder } from './rules/message-order'

/** Reads and their unread counts are kept by account, so that a switch of persona doesn't mix them. */
export function conversationReadKey(virtualAccountId: string, conversationLocalId: string): string {
  return `${virtualAccountId}:${conversationLocalId}`
}

type Unread = Pick<ConversationSummary, 'unreadCount' | 'inboxRevision'>

/** Whether one revision is older than the other; a missing one is no reason to refuse. */
export function isOlderRevision(revision: unknown, than: unknown): boolean {
  const [a, b] = [digitText(revision), digitText(than)]
  return a !== null && b !== null && compareMessageOrder(a, b) < 0
}

/** Whole and never below zero. */
export function unreadFrom(count: unknown): number {
  return Number.isFinite(count) ? Math.max(0, Math.floor(Number(count))) : 0
}

/** A count is only replaced by one of an equal or higher revision. */
export function mergeUnread(
  current: Unread,
  incoming: Unread,
): { unreadCount: number; inboxRevision?: string } {
  const revision = digitText(incoming.inboxRevision)
  const keeps = revision === null || isOlderRevision(revision, current.inboxRevision)
  const { unreadCount, inboxRevision } = keeps ? current : incoming
  return { unreadCount: unreadFrom(unreadCount), ...(inboxRevision !== undefined && { inboxRevision }) }
}

/** Takes the owner's count from the `inboxUnreadByOwner` of a server command. */
export function applyInboxUnread(store: ChatStore, conversationLocalId: string, payload: unknown): void {
  const owner = store.getState().conversationsVirtualAccountId?.trim()
  const byOwner = isDictionary(payload) ? payload.inboxUnreadByOwner : null
  const entry = owner && isDictionary(byOwner) && Object.hasOwn(byOwner, owner) ? byOwner[owner] : null
  const row = conversationRow(store, conversationLocalId)
  if (!row || !isDictionary(entry) || !Number.isFinite(entry.unreadCount)) return
  const inboxRevision = digitText(entry.inboxRevision)
  if (inboxRevision === null || isOlderRevision(inboxRevision, row.inboxRevision)) return
  const unreadCount = unreadFrom(entry.unreadCount)
  if (unreadCount === row.unreadCount && inboxRevision === row.inboxRevision) return
  patchConversationRow(store, conversationLocalId, { unreadCount, inboxRevision })
}

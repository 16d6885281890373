/*
 * Returns the fetched rows with their unread count, and sometimes their revision, replaced by what
 * is known locally about reads. A pending read is looked at first, then a confirmed one; a row
 * that neither covers passes through unchanged.
 */
import { conversationReadKey, isOlderRevision } from '../conversation-unread'
import type { ConversationSummary } from '../rules/conversation-summary'
import { digitText } from '../rules/digit-text'
import type { ChatContext } from './context'

/** Keeps a fetched list from bringing back unread counts that a read has cleared already. */
export function overlayServerUnread(
  { store, pendingConversationReads, confirmedConversationReads }: ChatContext,
  virtualAccountId: string,
  rows: readonly ConversationSummary[],
): ConversationSummary[] {
  const { conversations, conversationsVirtualAccountId } = store.getState()
  const isOwner = conversationsVirtualAccountId?.trim() === virtualAccountId
  // Shown rows count only if the store's list belongs to this account. Otherwise the map is empty,
  // and a row with a pending read keeps its fetched count.
  const shown = new Map(isOwner ? conversations.map((row) => [row.conversationLocalId, row] as const) : [])
  return rows.map((row) => {
    const key = conversationReadKey(virtualAccountId, row.conversationLocalId)
    if (pendingConversationReads.has(key)) {
      const current = shown.get(row.conversationLocalId)
      return current
        ? { ...row, unreadCount: current.unreadCount, inboxRevision: current.inboxRevision }
        : row
    }
    const confirmed = confirmedConversationReads.get(key)
    // A confirmed read applies only while the fetched row has a usable revision that the confirmed
    // one is not older than.
    const isCovered =
      confirmed && digitText(row.inboxRevision) && !isOlderRevision(confirmed.revision, row.inboxRevision)
    return isCovered ? { ...row, unreadCount: confirmed.unread } : row
  })
}

/*
 * Brings one conversation's row up to a newer server revision, then decides what else has to be
 * fetched. A snapshot passes the owner check, the row lookup and the revision check before
 * anything is written. After the patch, the old row still serves for comparison.
 */
import { oneOf, trimmedText } from '@/platform/read-values'
import { conversationRow, patchConversationRow } from '../conversation-rows'
import { unreadFrom } from '../conversation-unread'
import { digitText } from '../rules/digit-text'
import { isLaterSentence, sentencePosition } from '../rules/list-sentence'
import type { RunChatCommand } from './command-context'

/**
 * Kept as BigInt because a revision may exceed what a number holds exactly; one without usable
 * digits counts as 0.
 */
const revisionOf = (value: unknown) => BigInt(digitText(trimmedText(value)) ?? 0)

/** Where one conversation stands on the server. Its text isn't told: that comes with the messages. */
export const conversationSnapshot: RunChatCommand = (context, payload) => {
  const { store, loadConversations, catchUpConversationSentence } = context
  const owner = trimmedText(payload.ownerVirtualAccountId)
  if (!owner || owner !== store.getState().conversationsVirtualAccountId?.trim()) return
  const conversationLocalId = trimmedText(payload.conversationLocalId)
  const row = conversationRow(store, conversationLocalId)
  if (!row) return loadConversations?.()

  const revision = revisionOf(payload.inboxRevision)
  const known = revisionOf(row.inboxRevision)
  // An equal revision counts as old, so a repeated snapshot changes nothing.
  if (revision <= known) return
  const accessState = oneOf(['active', 'history_only', 'hidden'], payload.accessState)
  const pinnedAt = trimmedText(payload.pinnedAt) || null
  const last = {
    at: trimmedText(payload.sortMessageAt),
    order: trimmedText(payload.sortMessageOrder) || null,
  }
  patchConversationRow(store, conversationLocalId, {
    conversationId: trimmedText(payload.conversationId) || row.conversationId,
    inboxRevision: String(revision),
    unreadCount: unreadFrom(payload.absoluteUnreadCount),
    accessState,
    pinnedAt,
  })

  // `row` was read before the patch, so this compares the new pin with the former one.
  const tellsTooLittle = accessState === 'hidden' || !last.at || pinnedAt !== (row.pinnedAt || null)
  // With 7 known, 8 follows directly, while 9 means that 8 was missed and the list must be
  // reloaded.
  const hasGap = revision > known + 1n
  if (tellsTooLittle || hasGap) loadConversations?.()
  if (!tellsTooLittle && isLaterSentence(last, sentencePosition(row))) {
    catchUpConversationSentence?.(conversationLocalId)
  }
}

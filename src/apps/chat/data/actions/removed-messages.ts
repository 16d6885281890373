/*
 * Clears removed messages out of the archive and the store, then works out whether the list row
 * was showing one of them. The archive deletion is not waited for, and a failure there is only
 * logged. A row whose sentence belongs to a message that stays is left alone; otherwise its
 * position is noted for a rewind and the list is fetched again.
 */
import { removeArchivedMessages } from '../archive/archive-removal'
import { conversationRow } from '../conversation-rows'
import { sameListSentence, sentencePosition } from '../rules/list-sentence'
import { oldPlacesWithout, storedMessages, writeMessages } from '../stored-messages'
import type { ChatContext } from './context'
import { refreshConversations } from './conversation-list'
import { rewindStoredTail } from './list-sentences'

/** Takes away messages that are gone on the server: from the chat, the archive and the list. */
export function dropRemovedMessages(
  chat: ChatContext,
  conversationLocalId: string,
  messageIds: readonly string[],
): void {
  const { store } = chat
  removeArchivedMessages(conversationLocalId, messageIds).catch((error: unknown) =>
    console.warn('[chat-archive] removed message not deleted:', error),
  )
  const stored = storedMessages(store, conversationLocalId)
  const left = stored.filter(({ id }) => !messageIds.includes(id))
  if (left.length < stored.length) writeMessages(store, conversationLocalId, left)
  const oldPlaces = oldPlacesWithout(store.getState(), new Set(messageIds))
  if (oldPlaces !== store.getState().oldPlaces) store.update({ oldPlaces })

  const row = conversationRow(store, conversationLocalId)
  if (!row) return
  const anchor = sentencePosition(row)
  // Searched in the messages from before the removal; among those left, a removed one could not be
  // told from one that was never loaded.
  const shown = stored.find(
    ({ createdAt, messageOrder }) =>
      createdAt !== undefined && sameListSentence(createdAt, messageOrder, anchor.at, anchor.order),
  )
  if (shown && !messageIds.includes(shown.id)) return
  // Noted before the refresh starts, so that it is in place when the list comes back.
  chat.pendingSentenceRewinds.set(conversationLocalId, anchor)
  // Without the shown message at hand, only the server knows whether the row's text is gone.
  if (shown) rewindStoredTail(chat, conversationLocalId, anchor)
  refreshConversations(chat).catch(() => undefined)
}

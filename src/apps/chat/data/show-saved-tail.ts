/*
 * Fills an empty conversation from the local archive. It gives up with null when there is no
 * owner, no saved page or nothing left to show. The archive is read asynchronously, so whether the
 * result is still wanted is asked both before and after. Only then are the loose end, the
 * page-loaded ids and the store written, with no wait between them.
 */
import type { ChatContext } from './actions/context'
import { archiveOwnerOf } from './archive-owner'
import { hasArchivedPage, readArchivedSnapshot } from './archive/archive-reads'
import { markPageLoadedIds } from './page-loaded-ids'
import type { ChatMessage } from './rules/chat-message'
import { mergeConversationMessages } from './rules/merge-messages'
import { storedMessages, writeMessages } from './stored-messages'

/** Puts a conversation's last messages as they were last seen into the store, unless it holds some already. */
export async function showSavedTail(
  chat: ChatContext,
  conversationLocalId: string,
  isStale: () => boolean,
): Promise<readonly ChatMessage[] | null> {
  const { signal, store } = chat
  const owner = archiveOwnerOf(signal, store)
  const isUnwanted = () => isStale() || storedMessages(store, conversationLocalId).length > 0
  if (!owner || isUnwanted()) return null
  const scope = [owner.userId, owner.vaId, conversationLocalId] as const
  try {
    if (!(await hasArchivedPage(...scope))) return null
    const snapshot = await readArchivedSnapshot(...scope)
    // Live messages may have arrived during the reads, and writeMessages would replace them with
    // the older list.
    if (!snapshot || isUnwanted()) return null
    // Merging into an empty list applies the store's current rules to the saved messages, such as
    // leaving out suppressed ids.
    const messages = mergeConversationMessages(store.getState(), [], snapshot.messages)
    const newest = messages.at(-1)
    if (!newest) return null
    chat.looseEnds.set(conversationLocalId, newest)
    markPageLoadedIds(conversationLocalId, messages)
    writeMessages(store, conversationLocalId, messages, {
      ...snapshot.pageInfo,
      loadingOlder: false,
      initialLoaded: true,
      loadingInitial: true,
    })
    return messages
  } catch (error) {
    // An unreadable archive costs only this early view; the caller gets null as if nothing were
    // saved.
    console.warn('[chat-archive] saved messages not shown:', error)
    return null
  }
}

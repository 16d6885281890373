import type { ChatContext } from './actions/context'
import { archiveOwnerOf } from './archive-owner'
import { archiveGeneration } from './archive/archive-scope'

/** Rises whenever the history of the current owner's conversation is cleared; 0 without an owner. */
export function currentArchiveGeneration(
  { signal, store }: ChatContext,
  conversationLocalId: string,
): number {
  const owner = archiveOwnerOf(signal, store)
  return owner ? archiveGeneration(owner.userId, owner.vaId, conversationLocalId) : 0
}

/**
 * Asked before a late answer is applied: whether the same account still owns the store and the
 * conversation's history has not been cleared since this call.
 */
export function watchStaleness(chat: ChatContext, conversationLocalId: string): () => boolean {
  const { contextRevision } = chat
  const generation = currentArchiveGeneration(chat, conversationLocalId)
  return () =>
    chat.contextRevision !== contextRevision ||
    currentArchiveGeneration(chat, conversationLocalId) !== generation
}

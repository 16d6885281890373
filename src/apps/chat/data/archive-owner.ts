import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { ChatStore } from './chat-state'

export interface ArchiveOwner {
  userId: string
  /** The owner virtual account. */
  vaId: string
}

/** Whose archive is read and written now: nobody's while no one is signed in or acts as a persona. */
export function archiveOwnerOf(
  signal: Pick<SignalSubmitter, 'userId'>,
  store: ChatStore,
): ArchiveOwner | null {
  const userId = signal.userId.trim()
  const vaId = store.getState().conversationsVirtualAccountId?.trim()
  return userId && vaId ? { userId, vaId } : null
}

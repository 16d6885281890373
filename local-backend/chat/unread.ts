import type { Backend } from '../context'
import { activePersonaOf } from '../domains/characters'
import { chatIn, inboxOf, visibleMessages } from './records'

/** What waits for the persona as whom the user acts: the others' chats can't be opened from there. */
export function unreadMessagesOf(backend: Backend, userId: string): number {
  const account = activePersonaOf(backend, userId)?.virtualAccountId
  if (!account) return 0
  return Object.values(chatIn(backend).conversations)
    .filter(({ memberAccounts, deletedAt }) => memberAccounts.includes(account) && !deletedAt)
    .map(({ conversationLocalId }) => inboxOf(backend, account, conversationLocalId))
    .reduce((sum, { hidden, unread }) => sum + (hidden ? 0 : unread), 0)
}

/** Counts again after a read or a removal; whatever changed, the inbox has a new revision. */
export function recountUnread(backend: Backend, account: string, conversationLocalId: string): void {
  const inbox = inboxOf(backend, account, conversationLocalId)
  inbox.unread = visibleMessages(backend, account, conversationLocalId).filter(
    ({ messageOrder, senderVirtualAccountId, messageKind }) =>
      Number(messageOrder) > Number(inbox.readThrough) &&
      senderVirtualAccountId !== account &&
      messageKind !== 'system',
  ).length
  inbox.revision += 1
  backend.state.changed()
}

import type { Backend } from '../context'
import { charactersOf } from '../domains/characters'
import { chatIn, inboxOf, visibleMessages } from './records'

export function unreadMessagesOf(backend: Backend, userId: string): number {
  const accounts = charactersOf(backend, userId)
    .filter((character) => character.characterType === 'persona')
    .map((persona) => persona.virtualAccountId)
  let unread = 0
  for (const { conversationLocalId, memberAccounts } of Object.values(chatIn(backend).conversations)) {
    for (const account of accounts) {
      if (memberAccounts.includes(account)) unread += inboxOf(backend, account, conversationLocalId).unread
    }
  }
  return unread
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

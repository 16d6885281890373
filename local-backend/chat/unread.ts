import type { Backend } from '../context'
import { charactersOf } from '../domains/characters'
import { chatIn, inboxOf } from './records'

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

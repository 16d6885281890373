/*
 * Goes through the conversations in which one of the user's characters takes part and sets the
 * timers again for unfinished photos, display texts and relationship invites. Nothing was saved
 * about the timers themselves; the state of the messages tells what is still open.
 */
import type { Backend } from '../context'
import { charactersOf, findByVirtualAccount } from '../domains/characters'
import { resumeDisplayTexts } from './language-gate'
import { resumePhotos } from './photos'
import { chatIn, messagesIn } from './records'
import { resumeInvites } from './relationships'

/** What characters were about to do when the server stopped, they do once the user is back. */
export function resumeChats(backend: Backend, userId: string): void {
  const accounts = new Set(charactersOf(backend, userId).map(({ virtualAccountId }) => virtualAccountId))
  for (const conversation of Object.values(chatIn(backend).conversations)) {
    if (!conversation.memberAccounts.some((account) => accounts.has(account))) continue
    // This limit holds for photos and display texts; invites are searched in the whole
    // conversation.
    const recent = messagesIn(backend, conversation.conversationLocalId).slice(-50)
    resumePhotos(backend, conversation, recent)
    resumeDisplayTexts(backend, conversation, recent)
    const character = conversation.memberAccounts
      .map((account) => findByVirtualAccount(backend, account))
      .find((member) => member?.characterType === 'npc')
    if (conversation.kind === 'direct' && character) resumeInvites(backend, conversation, character)
  }
}

/*
 * Lets characters write handwritten letters into chats and react to the option the reader picks. A
 * told line that asks for a letter and the `letter` act both lead to `write`, which delivers the
 * message after a pause and then hands text and message id to `keep`. An answered letter leads to
 * a spoken line after a shorter pause. `openInChat` goes the other way and carries an opening in
 * the mailbox over to the chat.
 */
import type { Backend } from '../context'
import { deliver, pushUpdate } from '../chat/delivery'
import { sayLine } from '../chat/language-gate'
import { onLetterAnswered, open } from '../chat/message-actions'
import { chatIn, messagesIn } from '../chat/records'
import { onTold } from '../chat/small-commands'
import { onActing, type Actor } from '../life/acting'
import { asksForLetter } from '../people/letters'
import { findByVirtualAccount, type CharacterRecord } from '../domains/characters'
import { mayWrite } from '../domains/friends'
import type { StoredLetter } from './records'
import { askedLetterOf, type Writing } from './writing'

const WRITING_MS = 9000
const ANSWER_MS = 1800

type Keep = (
  writing: Writing,
  chat: StoredLetter['chat'],
  persona: CharacterRecord,
  writer: CharacterRecord,
) => void

/** What was opened in the mailbox lies open in the chat, too. */
export function openInChat(backend: Backend, { chat }: StoredLetter): void {
  // Letters that didn't come in a chat have no `chat`, and the conversation may no longer exist;
  // both end here quietly.
  const conversation = chat && chatIn(backend).conversations[chat.conversationLocalId]
  if (!conversation) return
  const message = messagesIn(backend, chat.conversationLocalId).find(({ id }) => id === chat.messageId)
  // A letter already open in the chat is left alone, so opening it twice sends no second update.
  if (!message || message.isRevoked || message.metadata?.openedAt) return
  open(message, 'handwritten_letter')
  pushUpdate(backend, conversation, message)
}

/** Whoever is asked for a letter in a chat writes one there, with a question; `keep` puts it into the mailbox too. */
export function writeLettersInChats(backend: Backend, keep: Keep): void {
  const write = ({ character, persona, conversation }: Actor): void =>
    backend.later(WRITING_MS, () => {
      // Asked after the wait, because the answer can change during those nine seconds.
      if (!mayWrite(backend, conversation)) return
      // Only the key and label of each option go into the message; the prepared answers stay out
      // of what is delivered.
      const { writing, skin, submitCopy, options } = askedLetterOf(character, persona)
      const message = deliver(backend, conversation, {
        senderVirtualAccountId: character.virtualAccountId,
        messageKind: 'handwritten_letter',
        body: '拆开看看',
        canRequestZhTranslation: writing.translation !== null,
        metadata: {
          paperBody: `${writing.salutation}\n\n${writing.body}`,
          senderName: character.displayName,
          letterSkinKey: skin,
          letterReply: {
            heading: '回信',
            submitCopy,
            options: options.map(({ key, label }) => ({ key, label })),
          },
        },
      })
      // The message id exists only after delivery, so `keep` has to come last. With it,
      // `openInChat` finds the message again.
      const { conversationLocalId, id: messageId } = message
      keep(writing, { conversationLocalId, messageId }, persona, character)
    })
  onTold(backend, (told) => asksForLetter(told.text) && write(told))
  onActing(backend, 'letter', write)

  onLetterAnswered(backend, (letter, conversation, chosen) => {
    const writer = findByVirtualAccount(backend, letter.senderVirtualAccountId ?? '')
    // The first member who isn't the writer, which in a chat of two is the other one.
    const reader = conversation.memberAccounts.find((account) => account !== letter.senderVirtualAccountId)
    const persona = findByVirtualAccount(backend, reader ?? '')
    if (!writer || !persona) return
    // The answers weren't stored with the message, so the letter is asked for again. This works
    // only while `askedLetterOf` offers the same option keys for the same two people.
    const line = askedLetterOf(writer, persona).options.find(({ key }) => key === chosen)?.answer
    if (!line) return
    backend.later(ANSWER_MS, () => {
      if (mayWrite(backend, conversation)) sayLine(backend, conversation, writer, line)
    })
  })
}

/*
 * Finds the chat message that a translation request names and returns its text, with a callback
 * that stores the finished translation and sends out the update. A request for another app or kind
 * gets null, and so does one for a message outside the chats and messages that the account can
 * see.
 */
import type { Backend } from '../context'
import type { TranslatableContent, TranslationRequest } from '../domains/content-translations'
import { CHAT_APP, pushUpdate } from './delivery'
import { accountOf } from './message-routes'
import { chatIn, visibleMessages, type StoredMessage } from './records'

/** A letter's own words are on its paper. */
const textOf = ({ metadata, body }: StoredMessage): string =>
  typeof metadata?.paperBody === 'string' ? metadata.paperBody : body

/** A message that the asking account can see. */
export function translatableMessage(
  backend: Backend,
  { context, appId, kind, id }: TranslationRequest,
): TranslatableContent | null {
  if (appId !== CHAT_APP || kind !== 'message') return null
  const account = accountOf(backend, context)
  for (const conversation of Object.values(chatIn(backend).conversations)) {
    if (!conversation.memberAccounts.includes(account)) continue
    const message = visibleMessages(backend, account, conversation.conversationLocalId).find(
      (each) => each.id === id,
    )
    if (!message) continue
    const text = textOf(message)
    return {
      text,
      translated(zhTranslation) {
        // The words may have changed while the translation was under way; it is then dropped, as
        // it belongs to the former text.
        if (textOf(message) !== text) return
        Object.assign(message, { zhTranslation, zhTranslationStatus: 'succeeded' })
        pushUpdate(backend, conversation, message)
      },
    }
  }
  return null
}

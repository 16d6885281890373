import type { Backend } from '../context'
import type { CharacterRecord } from '../domains/characters'
import { translateToChinese, writesForeignLanguage } from '../writer'
import { deliver, pushUpdate } from './delivery'
import { isHeldBack, type Conversation, type StoredMessage } from './records'

const PREPARE_MS = 700

/** Somebody says a line; one in another language is shown once its display text is ready. */
export function sayLine(
  backend: Backend,
  conversation: Conversation,
  speaker: CharacterRecord,
  body: string,
): StoredMessage {
  const message = deliver(backend, conversation, {
    senderVirtualAccountId: speaker.virtualAccountId,
    messageKind: 'text',
    body,
    ...(writesForeignLanguage(speaker) && {
      requiresLanguageGate: true,
      displayTextStatus: 'pending',
      canRequestZhTranslation: translateToChinese(body) !== null,
    }),
  })
  resumeDisplayTexts(backend, conversation, [message])
  return message
}

/** Also for texts that were waiting when the server stopped. */
export function resumeDisplayTexts(
  backend: Backend,
  conversation: Conversation,
  messages: StoredMessage[],
): void {
  for (const message of messages.filter(isHeldBack)) {
    backend.later(PREPARE_MS, () => {
      if (!isHeldBack(message)) return
      message.displayTextStatus = 'succeeded'
      message.displayText = message.body
      pushUpdate(backend, conversation, message)
    })
  }
}

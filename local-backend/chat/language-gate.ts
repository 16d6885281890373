/*
 * Says a character's line and, when the speaker writes a foreign language, completes its display
 * text a little later. sayLine delivers the message at once and passes it to resumeDisplayTexts,
 * which schedules the held-back ones, changes them in place and sends them through pushUpdate.
 */
import { userOf } from '../accounts/users'
import type { Backend } from '../context'
import type { CharacterRecord } from '../domains/characters'
import { translateToChinese } from '../people/translator'
import { writesForeignLanguage } from '../writer'
import { deliver, pushUpdate } from './delivery'
import { isHeldBack, membersOf, type Conversation, type StoredMessage } from './records'

const PREPARE_MS = 700

/** Somebody says a line; one in another language is shown once its display text is ready. */
export function sayLine(
  backend: Backend,
  conversation: Conversation,
  speaker: CharacterRecord,
  body: string,
): StoredMessage {
  // Spreading false adds nothing, so a line from any other speaker is stored without gate fields.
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
  const waiting = messages.filter(isHeldBack)
  if (!waiting.length) return
  // Settled once, before the delay. One persona whose user has autoTranslate on is enough, since
  // the message is shared by the whole conversation.
  const isTranslated = membersOf(backend, conversation).some(
    ({ characterType, ownerUserId }) =>
      characterType === 'persona' && userOf(backend, ownerUserId).autoTranslate,
  )
  for (const message of waiting) {
    backend.later(PREPARE_MS, () => {
      // The message may have been completed during the delay, for instance by a second call that
      // was given the same one.
      if (!isHeldBack(message)) return
      message.displayTextStatus = 'succeeded'
      message.displayText = message.body
      const zhTranslation = isTranslated ? translateToChinese(message.body) : null
      if (zhTranslation) Object.assign(message, { zhTranslation, zhTranslationStatus: 'succeeded' })
      pushUpdate(backend, conversation, message)
    })
  }
}

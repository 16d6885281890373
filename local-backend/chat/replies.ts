import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import type { CharacterRecord } from '../domains/characters'
import { replyPreferencesOf } from '../domains/accounts'
import { writeReply } from '../writer'
import { pushTyping } from './delivery'
import { sayLine } from './language-gate'
import { asksForPhoto, sendPhoto } from './photos'
import { membersOf, messagesIn, type Conversation } from './records'

/** Pause before somebody starts to answer, by the user's chat preference. */
const DELAYS = { off: 0, fast: 400, natural: 1500, slow: 6000 } as const
const THINKING_MS = [900, 2200] as const
const PER_CHARACTER_MS = 90

/** The latest answer of each character in a chat. */
const latest = new WeakMap<Conversation, Map<string, string>>()

/**
 * Somebody reads the chat, thinks, and answers in one to three bubbles. Whoever is written to meanwhile leaves
 * the rest unsaid and answers the newest text.
 */
export function answer(backend: Backend, conversation: Conversation, userId: string): void {
  const speaker = nextSpeaker(backend, conversation)
  if (!speaker) return
  const ticketId = randomUUID()
  const typing = (on: boolean) => pushTyping(backend, conversation, ticketId, [speaker.id], on)
  const answers = latest.get(conversation) ?? new Map<string, string>()
  latest.set(conversation, answers.set(speaker.id, ticketId))
  const superseded = () => answers.get(speaker.id) !== ticketId

  const speak = (): void => {
    const talk = messagesIn(backend, conversation.conversationLocalId).filter((message) =>
      message.body.trim(),
    )
    const bubbles = writeReply(speaker, {
      said: talk
        .filter((message) => isPersona(backend, conversation, message.senderVirtualAccountId))
        .map(bodyOf),
      answered: talk
        .filter((message) => message.senderVirtualAccountId === speaker.virtualAccountId)
        .map(bodyOf),
    })
    say(bubbles, asksForPhoto(talk.at(-1)?.body ?? '') && speaker.wechatImageEnabled)
  }
  const say = ([bubble, ...rest]: string[], wantsPhoto: boolean): void => {
    if (superseded()) return typing(false)
    if (bubble === undefined) {
      typing(false)
      if (wantsPhoto) sendPhoto(backend, conversation, speaker)
      return
    }
    typing(true)
    backend.later(Math.min(3500, 500 + bubble.length * PER_CHARACTER_MS), () => {
      if (!superseded()) sayLine(backend, conversation, speaker, bubble)
      say(rest, wantsPhoto)
    })
  }
  backend.later(DELAYS[replyPreferencesOf(backend, userId).wechatReplyDelayMode], () => {
    if (superseded()) return
    typing(true)
    const [least, most] = THINKING_MS
    backend.later(least + Math.random() * (most - least), speak)
  })
}

const bodyOf = (message: { body: string }) => message.body

function isPersona(backend: Backend, conversation: Conversation, account: string | null): boolean {
  return membersOf(backend, conversation).some(
    (member) => member.virtualAccountId === account && member.characterType === 'persona',
  )
}

/** In a group the one who has been silent longest. */
function nextSpeaker(backend: Backend, conversation: Conversation): CharacterRecord | undefined {
  const spoken = messagesIn(backend, conversation.conversationLocalId).map(
    (message) => message.senderVirtualAccountId,
  )
  return membersOf(backend, conversation)
    .filter((member) => member.characterType === 'npc' && !member.deletedAt)
    .sort((a, b) => spoken.lastIndexOf(a.virtualAccountId) - spoken.lastIndexOf(b.virtualAccountId))[0]
}

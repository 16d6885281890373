/*
 * Picks who answers the newest message and plays each answer out in time: a pause, some thinking,
 * then bubble after bubble, with a photo or sticker at the end if one fits. Each step is a timer
 * that sets the next. The shared map holds the current ticket of each speaker in a conversation; a
 * newer answer replaces the ticket, and the older run notices this at its next step and stops. The
 * reply is paid for once, after it is written and before its first bubble.
 */
import { randomUUID } from 'node:crypto'
import { payForReply } from '../battery/assets'
import type { Backend } from '../context'
import type { CharacterRecord } from '../domains/characters'
import { replyPreferencesOf } from '../domains/accounts'
import { replyCostOf } from '../domains/cloud-inference'
import { mayWrite } from '../domains/friends'
import { openingOf, writeReply } from '../writer'
import { deliver, pushTyping } from './delivery'
import { sayLine } from './language-gate'
import { asksForPhoto, sendPhoto } from './photos'
import { membersOf, messagesIn, type Conversation, type StoredMessage } from './records'
import { answerToSticker } from './stickers'
import { speaksAloud } from './voices'

/** Seconds until somebody starts to answer, by the user's chat preference. */
const PAUSES = { off: [0, 0], fast: [2, 4], natural: [5, 13], slow: [14, 43] } as const
const THINKING_MS = [900, 2200] as const
const PER_CHARACTER_MS = 90

/** The latest answer of each character in a chat. */
const latest = new WeakMap<Conversation, Map<string, string>>()

/**
 * Returns at once, as the speaking happens in timers. Several speakers run side by side, each with
 * a ticket of their own.
 */
export function answer(backend: Backend, conversation: Conversation, userId: string): void {
  for (const speaker of nextSpeakers(backend, conversation)) answerAs(speaker, backend, conversation, userId)
}

/**
 * Somebody reads the chat, thinks, and answers in one to three bubbles. Whoever is written to meanwhile leaves
 * the rest unsaid and answers the newest text.
 */
function answerAs(
  speaker: CharacterRecord,
  backend: Backend,
  conversation: Conversation,
  userId: string,
): void {
  const ticketId = randomUUID()
  const typing = (on: boolean) => pushTyping(backend, conversation, ticketId, [speaker.id], on)
  const answers = latest.get(conversation) ?? new Map<string, string>()
  latest.set(conversation, answers.set(speaker.id, ticketId))
  /** Something newer is being answered, or the two have parted. */
  const isOver = () => answers.get(speaker.id) !== ticketId || !mayWrite(backend, conversation)

  // The stored message itself, taken before the pause. A recall edits it in place, so `speak` sees
  // `isRevoked` if the user has taken it back meanwhile.
  const heard = messagesIn(backend, conversation.conversationLocalId).at(-1)
  const speak = (): void => {
    // Read after the pause, so it holds whatever was written up to now.
    const talk = messagesIn(backend, conversation.conversationLocalId).filter(
      (message) => message.body.trim() && !message.isRevoked,
    )
    // Just the user's side and this speaker's own lines reach the writer; what other characters
    // say in a group is left out.
    const said = talk.filter((message) => isPersona(backend, conversation, message.senderVirtualAccountId))
    const answered = talk
      .filter((message) => message.senderVirtualAccountId === speaker.virtualAccountId)
      .map(bodyOf)
    const bubbles = heard?.isRevoked
      ? openingOf(speaker, { answered }, 'recalled')
      : writeReply(speaker, {
          said: said.map(bodyOf),
          saidAt: said.map(({ createdAt }) => Date.parse(createdAt)),
          answered,
        })
    if (!bubbles.length) return typing(false)
    // A run that is already over isn't charged. It still goes on to `say`, which turns the typing
    // sign off and ends.
    if (!isOver() && !payForReply(backend, userId, replyCostOf(backend, userId))) {
      typing(false)
      backend.hub.push(userId, {
        type: 'evt.ticket.error',
        code: 'battery_insufficient',
        ticketId,
        npcStimulusType: 'rerazozivuriv.message',
      })
      return
    }
    // After a recall there is nothing left to send a photo or sticker for.
    say(bubbles, heard?.isRevoked ? undefined : heard)
  }
  // Takes the first bubble and calls itself with the rest. An empty list means that all is said.
  const say = ([bubble, ...rest]: string[], answered: StoredMessage | undefined): void => {
    if (isOver()) return typing(false)
    if (bubble === undefined) {
      typing(false)
      if (answered) sendAlong(backend, conversation, speaker, answered)
      return
    }
    typing(true)
    // Twenty characters take 500 + 20 × 90 = 2300 ms; from 34 characters on, the limit of 3500
    // applies.
    backend.later(Math.min(3500, 500 + bubble.length * PER_CHARACTER_MS), () => {
      // Asked again because a newer text may have come during the typing. `say` follows in either
      // case, so that the typing sign is cleared.
      if (!isOver()) utter(backend, conversation, speaker, bubble, answered)
      say(rest, answered)
    })
  }
  const [soonest, longest] = PAUSES[replyPreferencesOf(backend, userId).wechatReplyDelayMode]
  backend.later(1000 * (soonest + Math.random() * (longest - soonest)), () => {
    // Typing hasn't been shown yet, so there is nothing to turn off.
    if (isOver()) return
    typing(true)
    const [least, most] = THINKING_MS
    backend.later(least + Math.random() * (most - least), speak)
  })
}

function utter(
  backend: Backend,
  conversation: Conversation,
  speaker: CharacterRecord,
  body: string,
  answered: StoredMessage | undefined,
): void {
  if (!speaksAloud(speaker, answered)) return void sayLine(backend, conversation, speaker, body)
  const senderVirtualAccountId = speaker.virtualAccountId
  deliver(backend, conversation, { senderVirtualAccountId, messageKind: 'voice', body })
}

/** A photo for whoever asks for one, and a sticker for a sticker. */
function sendAlong(
  backend: Backend,
  conversation: Conversation,
  speaker: CharacterRecord,
  { body, messageKind, senderVirtualAccountId: sender }: StoredMessage,
): void {
  const senderVirtualAccountId = speaker.virtualAccountId
  // The answered message can be the speaker's own when the user asks for another answer without
  // writing; a character doesn't reply to their own sticker.
  const isSticker = messageKind === 'sticker' && sender !== senderVirtualAccountId
  // The body of an image is its caption, which is no request.
  const wantsPhoto = messageKind !== 'image' && asksForPhoto(body)
  if (wantsPhoto && speaker.wechatImageEnabled) sendPhoto(backend, conversation, speaker, body)
  else if (isSticker && speaker.wechatStickerEnabled) {
    deliver(backend, conversation, { senderVirtualAccountId, messageKind, ...answerToSticker(body) })
  }
}

/** A pat says hello; whom a text addresses is no part of what it says. */
const bodyOf = ({ messageKind, body }: StoredMessage) =>
  messageKind.startsWith('pat_') ? '你好' : body.replace(/(?<!\S)@\S+\s+/g, '')

function isPersona(backend: Backend, conversation: Conversation, account: string | null): boolean {
  return membersOf(backend, conversation).some(
    (member) => member.virtualAccountId === account && member.characterType === 'persona',
  )
}

/** In a group all who are addressed, else the one who has been silent longest. */
function nextSpeakers(backend: Backend, conversation: Conversation): CharacterRecord[] {
  const talk = messagesIn(backend, conversation.conversationLocalId)
  const spoken = talk.map((message) => message.senderVirtualAccountId)
  const { mentionScope, mentionedCharacterIds, patTargetCharacterId } = talk.at(-1)?.metadata ?? {}
  // Joins the list and the single id. Missing values stay in as undefined, which matches no id.
  const named = [mentionedCharacterIds, patTargetCharacterId].flat()
  // Whoever has never spoken has index -1 and so comes first.
  const present = membersOf(backend, conversation)
    .filter((member) => member.characterType === 'npc' && !member.deletedAt)
    .sort((a, b) => spoken.lastIndexOf(a.virtualAccountId) - spoken.lastIndexOf(b.virtualAccountId))
  const addressed = present.filter(({ id }) => mentionScope === 'all' || named.includes(id))
  // Nobody present gives an empty list, and then nobody answers.
  return addressed.length ? addressed : present.slice(0, 1)
}

/*
 * Fills the user's chat with the first friend with history, or adds a single new message to it.
 * Both entry points open the conversation through chatWithFirstFriend. For history, the orders and
 * inbox marks already there are shifted first, and the older messages then take the orders from 1
 * upward. A single message goes through deliver and so updates inboxes and pages.
 */
import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { isRecord, text } from '../http'
import { firstFriendOf } from '../people/first-friend'
import { deliver, openDirectConversation } from './delivery'
import { pastLine, pastMessageOfAnyKind } from './past-messages'
import { chatIn, messagesIn, type Conversation, type StoredMessage } from './records'

const MINUTES_BETWEEN = 7
/** A message of any kind every day or so, which soon fills months. */
const MINUTES_BETWEEN_KINDS = 17 * 60

/** Puts older messages in front of what 林夏 and the user have said to each other. */
export function fillChat(backend: Backend, userId: string, count: number, ofAnyKind = false) {
  const { conversation, accounts } = chatWithFirstFriend(backend, userId)
  const messages = messagesIn(backend, conversation.conversationLocalId)
  // Becomes a whole number from 0 to 100,000: 12.9 gives 12, while -5 and NaN give 0.
  const added = Math.max(0, Math.min(100_000, Math.trunc(count) || 0))
  // Has to come before the new array is stored, because the added messages take exactly the orders
  // that this frees.
  makeRoom(backend, conversation, messages, added)
  const end = Date.parse(messages[0]?.createdAt ?? conversation.createdAt)
  const minutes = ofAnyKind ? MINUTES_BETWEEN_KINDS : MINUTES_BETWEEN
  const older = Array.from({ length: added }, (_, index): StoredMessage => {
    // Counts back from the first message present. With three added at 7 minutes apart, they lie
    // 21, 14 and 7 minutes before it, so time and order rise together.
    const createdAt = new Date(end - (added - index) * minutes * 60_000)
    return {
      id: randomUUID(),
      conversationLocalId: conversation.conversationLocalId,
      senderVirtualAccountId: accounts[index % 2] ?? null,
      ...(ofAnyKind ? pastMessageOfAnyKind(index) : pastLine(index)),
      createdAt: createdAt.toISOString().replace('Z', '000Z'),
      messageOrder: String(index + 1),
      clientMessageId: null,
    }
  })
  chatIn(backend).messages[conversation.conversationLocalId] = [...older, ...messages]
  backend.state.changed()
  return { conversationLocalId: conversation.conversationLocalId, count: older.length + messages.length }
}

export function sayInChat(backend: Backend, userId: string, given: Record<string, unknown>) {
  const { conversation, accounts } = chatWithFirstFriend(backend, userId)
  // accounts[0] is the friend, so the message counts as unread for the user unless its kind is
  // 'system'.
  const message = deliver(backend, conversation, {
    senderVirtualAccountId: accounts[0] ?? null,
    messageKind: text(given.messageKind) || 'text',
    body: text(given.body),
    metadata: isRecord(given.metadata) ? given.metadata : null,
  })
  return { conversationLocalId: conversation.conversationLocalId, messageId: message.id }
}

function chatWithFirstFriend(backend: Backend, userId: string) {
  const { friend, persona } = firstFriendOf(backend, userId)
  const accounts = [friend.virtualAccountId, persona.virtualAccountId] as const
  return { conversation: openDirectConversation(backend, ...accounts), accounts }
}

/** Orders rise from 1; everything that is there already moves up. */
function makeRoom(
  backend: Backend,
  conversation: Conversation,
  messages: StoredMessage[],
  places: number,
): void {
  const later = (order: string) => String(Number(order) + places)
  for (const message of messages) message.messageOrder = later(message.messageOrder)
  conversation.lastOrder += places
  // An inbox key ends in the conversation id after a bar, so this reaches each account's inbox for
  // the conversation. The read mark moves with the messages: with 100 added, '5' becomes '105',
  // which covers the added ones too.
  for (const [key, inbox] of Object.entries(chatIn(backend).inboxes)) {
    if (!key.endsWith(`|${conversation.conversationLocalId}`)) continue
    inbox.readThrough = later(inbox.readThrough)
    // A mark of '0' means that nothing was cleared; shifting it would put the added messages
    // behind the mark.
    if (inbox.clearedThrough !== '0') inbox.clearedThrough = later(inbox.clearedThrough)
    inbox.revision += 1
  }
}

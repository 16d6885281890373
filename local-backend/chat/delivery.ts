/*
 * Turns changes in stored conversations into commands for the users who take part. A new message
 * passes through storeMessage, which numbers it and updates the members' inboxes; deliver then
 * sends it together with the fresh counts and announces it. pushUpdate and pushSnapshot expect the
 * change to be made already and send the state as it then stands. Commands go to the owners of
 * persona members, with names that begin with CHAT_APP.
 */
import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { announceMessage } from '../engagement/chat-notices'
import { ApiFailure } from '../http'
import {
  chatIn,
  directId,
  inboxOf,
  listedMessage,
  membersOf,
  messagesIn,
  preciseNow,
  type Conversation,
  type StoredMessage,
} from './records'
import { toWire } from './wire'

export const CHAT_APP = 'rerazozivuriv'

/** The conversation, if this account takes part in it. */
export function conversationFor(
  backend: Backend,
  account: string,
  conversationLocalId: string,
): Conversation {
  const conversation = chatIn(backend).conversations[conversationLocalId]
  // An unknown conversation and one the account is not a member of give the same 404. Membership
  // is tested before deletion, so only a member gets the separate code for a deleted conversation.
  if (!conversation || !conversation.memberAccounts.includes(account)) {
    throw new ApiFailure(404, 'wechat_conversation_not_found')
  }
  if (conversation.deletedAt) throw new ApiFailure(404, 'group_not_found_or_deleted')
  return conversation
}

export function openDirectConversation(backend: Backend, a: string, b: string): Conversation {
  const conversationLocalId = directId(a, b)
  // The assignment happens only when nothing is stored under this id, so a second call returns the
  // same object and keeps its lastOrder and createdAt.
  return (chatIn(backend).conversations[conversationLocalId] ??= {
    conversationLocalId,
    conversationId: randomUUID(),
    kind: 'direct',
    memberAccounts: [a, b],
    groupName: '',
    groupAvatarUrl: null,
    createdByUserId: null,
    lastOrder: 0,
    createdAt: preciseNow(),
  })
}

export type NewMessage = Partial<StoredMessage> &
  Pick<StoredMessage, 'senderVirtualAccountId' | 'messageKind' | 'body'>

/**
 * Stores and counts the message but sends nothing to the pages; deliver adds that part.
 */
export function storeMessage(backend: Backend, conversation: Conversation, given: NewMessage): StoredMessage {
  conversation.lastOrder += 1
  // With lastOrder at 4 before the call, the message gets order '5'. The given fields are spread
  // last, so whatever they hold replaces the defaults above.
  const message: StoredMessage = {
    id: randomUUID(),
    conversationLocalId: conversation.conversationLocalId,
    createdAt: preciseNow(),
    messageOrder: String(conversation.lastOrder),
    clientMessageId: null,
    metadata: null,
    ...given,
  }
  messagesIn(backend, conversation.conversationLocalId).push(message)
  // A new message brings a hidden conversation back for every member, the sender included. Each
  // inbox gets a new revision, but unread rises only for members other than the sender, and not
  // for a 'system' message.
  for (const account of conversation.memberAccounts) {
    const inbox = inboxOf(backend, account, conversation.conversationLocalId)
    inbox.hidden = false
    inbox.revision += 1
    if (message.senderVirtualAccountId !== account && message.messageKind !== 'system') inbox.unread += 1
  }
  backend.state.changed()
  return message
}

/** Personas whose user has to hear of it. */
function readersOf(backend: Backend, conversation: Conversation) {
  return membersOf(backend, conversation).filter((member) => member.characterType === 'persona')
}

function command(
  backend: Backend,
  conversation: Conversation,
  name: string,
  payload: Record<string, unknown>,
): void {
  for (const { ownerUserId } of readersOf(backend, conversation)) {
    backend.hub.command(ownerUserId, { appId: CHAT_APP, commandType: `${CHAT_APP}.${name}`, payload })
  }
}

/** Stores a message that came about on the server and shows it to the users in the conversation. */
export function deliver(backend: Backend, conversation: Conversation, given: NewMessage): StoredMessage {
  const message = storeMessage(backend, conversation, given)
  const { conversationLocalId } = conversation
  // Read after storeMessage, so the counts already include this message. They are keyed by account
  // because one payload goes to all readers, whose counts can differ.
  const inboxUnreadByOwner = Object.fromEntries(
    readersOf(backend, conversation).map(({ virtualAccountId }) => {
      const { revision, unread } = inboxOf(backend, virtualAccountId, conversationLocalId)
      return [virtualAccountId, { inboxRevision: String(revision), unreadCount: unread }]
    }),
  )
  command(backend, conversation, 'append_bubble', { ...toWire(backend, message), inboxUnreadByOwner })
  for (const reader of readersOf(backend, conversation)) {
    announceMessage(backend, reader, conversation, message)
  }
  return message
}

/**
 * The caller has already changed the message object in place. This marks the state as changed and
 * sends the whole message, not just the altered fields.
 */
export function pushUpdate(backend: Backend, conversation: Conversation, message: StoredMessage): void {
  backend.state.changed()
  command(backend, conversation, 'update_message', { message: toWire(backend, message) })
}

export function pushTyping(
  backend: Backend,
  conversation: Conversation,
  ticketId: string,
  npcCharacterIds: string[],
  typing: boolean,
): void {
  const { conversationLocalId } = conversation
  // Both commands carry ticketId; only the start adds who is typing and when it began, so
  // npcCharacterIds has no effect when typing is false.
  command(backend, conversation, typing ? 'npc_thinking_start' : 'npc_thinking_stop', {
    conversationLocalId,
    ticketId,
    ...(typing ? { npcCharacterIds, occurredAt: new Date().toISOString() } : {}),
  })
}

export function removeForAll(backend: Backend, conversation: Conversation, messageIds: string[]): void {
  const gone = new Set(messageIds)
  const { conversationLocalId } = conversation
  // Puts a new array in place of the old one, so an array fetched earlier through messagesIn still
  // holds the removed messages. lastOrder stays as it is, which keeps the orders of removed
  // messages from being given out again.
  chatIn(backend).messages[conversationLocalId] = messagesIn(backend, conversationLocalId).filter(
    (message) => !gone.has(message.id),
  )
  backend.state.changed()
  command(backend, conversation, 'remove_messages', { conversationLocalId, messageIds })
}

/** Tells the owner's other pages where the conversation stands now. */
export function pushSnapshot(backend: Backend, account: string, conversation: Conversation): void {
  const { conversationLocalId, conversationId } = conversation
  const reader = readersOf(backend, conversation).find((member) => member.virtualAccountId === account)
  // Only a persona member has a user to inform; for another account the call ends quietly.
  if (!reader) return
  const inbox = inboxOf(backend, account, conversationLocalId)
  const last = listedMessage(backend, account, conversationLocalId)
  // The values are absolute and not increments, so a snapshot can be applied whatever was sent
  // before it.
  backend.hub.command(reader.ownerUserId, {
    appId: CHAT_APP,
    commandType: `${CHAT_APP}.conversation_snapshot_v2`,
    payload: {
      ownerVirtualAccountId: account,
      conversationLocalId,
      conversationId,
      inboxRevision: String(inbox.revision),
      absoluteUnreadCount: inbox.unread,
      accessState: inbox.hidden ? 'hidden' : 'active',
      pinnedAt: inbox.prefs.pinnedAt ?? null,
      sortMessageAt: last?.createdAt ?? null,
      sortMessageOrder: last?.messageOrder ?? null,
    },
  })
}

/*
 * Sends what the user does in a conversation as signals and returns the acknowledgement of each.
 * Every call ends in `submit`, which adds the app's prefix and the delivery options; message
 * actions pass through `actOnMessage` first, which adds the acting account. The acknowledgement
 * brings no message into the store here, so actions on a message then read that message again and
 * refresh the conversation list. Relationship changes and the opened event are sent without such a
 * reading.
 */
import type { SignalAck } from '@/core/gateway/signal-types'
import { CHAT_APP_ID } from '../chat-state'
import type { ChatSendContext } from '../rules/send-context'
import { isGroupContext, withoutMentions } from '../rules/signal-payloads'
import { watchStaleness } from '../staleness'
import { mergeIntoStore, storedMessages } from '../stored-messages'
import type { ChatContext } from './context'
import { peekConversationMessage } from './confirming'
import { refreshConversations } from './conversation-list'
import { loadMessages, refreshMessages } from './message-loading'
import { requireConversationOwnerVirtualAccountId } from './owner'

interface RelationshipSubject {
  conversationLocalId: string
  npcCharacterId: string
}

/** Fails too when the conversation can't be read again, although the text has been changed. */
export async function editMessage(
  chat: ChatContext,
  conversationLocalId: string,
  messageId: string,
  text: string,
): Promise<SignalAck> {
  const ack = await actOnMessage(chat, 'edit', conversationLocalId, messageId, { text })
  // When the message is stored, `loadMessages` also makes this conversation the active one, and it
  // throws when the page can't be read. That error goes on to the caller, and the list below is
  // then not refreshed.
  await rereadMessage(chat, conversationLocalId, messageId, loadMessages)
  // `allSettled` around a single promise waits for the refresh but drops its failure, so a stale
  // list can't turn a finished edit into an error.
  await Promise.allSettled([refreshConversations(chat)])
  return ack
}

export async function openHandwrittenLetter(
  chat: ChatContext,
  conversationLocalId: string,
  messageId: string,
): Promise<SignalAck> {
  const ack = await actOnMessage(chat, 'open_letter', conversationLocalId, messageId)
  // Only a rejected submit fails this call; `readAgain` keeps failures of the reading to itself.
  await readAgain(chat, conversationLocalId, messageId)
  return ack
}

export async function openVoiceMemo(
  chat: ChatContext,
  conversationLocalId: string,
  messageId: string,
): Promise<SignalAck> {
  const ack = await actOnMessage(chat, 'open_voice_memo', conversationLocalId, messageId)
  await readAgain(chat, conversationLocalId, messageId)
  return ack
}

/** Reads the letter again after a refusal too: the choice may have been made on another device. */
export async function chooseHandwrittenLetterFork(
  chat: ChatContext,
  conversationLocalId: string,
  messageId: string,
  optionKey: string,
): Promise<SignalAck> {
  // `return await` keeps the `finally` block back until the server has answered. As `readAgain`
  // doesn't reject, a refusal from the submit still reaches the caller unchanged.
  try {
    return await actOnMessage(chat, 'choose_letter_fork', conversationLocalId, messageId, { optionKey })
  } finally {
    await readAgain(chat, conversationLocalId, messageId)
  }
}

export function submitRelationshipChangeInvite(
  chat: ChatContext,
  {
    conversationLocalId,
    npcCharacterId,
    relationship,
    bondEnabled,
  }: RelationshipSubject & { relationship: string; bondEnabled: boolean },
): Promise<SignalAck> {
  const payload = { conversationLocalId, npcCharacterId, relationship, bondEnabled }
  // Passes `once`, which the other submits here leave false; `undefined` holds the place of the
  // client event id.
  return submit(chat, 'relationship_change_invite', payload, undefined, true)
}

export function submitRelationshipBondSwitch(
  chat: ChatContext,
  { conversationLocalId, npcCharacterId, bondEnabled }: RelationshipSubject & { bondEnabled: boolean },
): Promise<SignalAck> {
  return submit(chat, 'relationship_bond_switch', { conversationLocalId, npcCharacterId, bondEnabled })
}

export function recordConversationOpened(
  chat: ChatContext,
  conversationLocalId: string,
  context?: ChatSendContext | null,
  clientEventId?: string,
): Promise<SignalAck> {
  // The context is spread last, so a field of the same name in it would replace one set above.
  const payload = {
    conversationLocalId,
    event: isGroupContext(context) ? 'group_conversation_opened' : 'dm_conversation_opened',
    openedAtClientMs: Date.now(),
    ...withoutMentions(context),
  }
  return submit(chat, 'conversation_event', payload, clientEventId)
}

async function actOnMessage(
  chat: ChatContext,
  action: 'edit' | 'open_letter' | 'open_voice_memo' | 'choose_letter_fork',
  conversationLocalId: string,
  messageId: string,
  fields: { text?: string; optionKey?: string } = {},
): Promise<SignalAck> {
  const initiatorVirtualAccountId = requireConversationOwnerVirtualAccountId(chat)
  return submit(chat, 'message_action', {
    action,
    conversationLocalId,
    messageId,
    ...fields,
    initiatorVirtualAccountId,
  })
}

/** The action has been taken, whether or not its result can be read now. */
async function readAgain(chat: ChatContext, conversationLocalId: string, messageId: string): Promise<void> {
  await Promise.allSettled([
    rereadMessage(chat, conversationLocalId, messageId, refreshMessages),
    refreshConversations(chat),
  ])
}

/** With the newest page; by itself when the message lies further back, where a chat shows an old place. */
async function rereadMessage(
  chat: ChatContext,
  conversationLocalId: string,
  messageId: string,
  readNewestPage: (chat: ChatContext, conversationLocalId: string) => Promise<unknown>,
): Promise<void> {
  // A stored message is expected to come up to date with the page; only one that isn't stored is
  // fetched by itself.
  if (storedMessages(chat.store, conversationLocalId).some(({ id }) => id === messageId)) {
    await readNewestPage(chat, conversationLocalId)
    return
  }
  // The watch has to start before the request, or a change during the wait would go unnoticed.
  const isStale = watchStaleness(chat, conversationLocalId)
  const message = await peekConversationMessage(chat, conversationLocalId, messageId)
  if (message && !isStale()) mergeIntoStore(chat.store, conversationLocalId, [message])
}

function submit(
  { signal }: ChatContext,
  kind: string,
  payload: object,
  clientEventId?: string,
  once = false,
): Promise<SignalAck> {
  const options = { mode: 'interactive', once } as const
  return signal.submit(CHAT_APP_ID, `${CHAT_APP_ID}.${kind}`, payload, clientEventId, options)
}

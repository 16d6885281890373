import type { UserVoiceAttachment } from '../api/message-media'
import type { ChatMessage } from '../rules/chat-message'
import { mergeIntoStore } from '../stored-messages'
import type { ChatContext } from './context'
import { requireConversationOwnerVirtualAccountId } from './owner'

/** Has the character's voice speak a text message. */
export function generateVoiceTts(chat: ChatContext, messageId: string): Promise<ChatMessage> {
  return storeAnswer(chat, (account) => chat.api.generateVoiceTts(messageId, account))
}

/** The same again with the voice settings of now; the first, unconfirmed call may ask for consent. */
export function regenerateVoiceTts(
  chat: ChatContext,
  messageId: string,
  confirmed = false,
): Promise<ChatMessage> {
  return storeAnswer(chat, (account) => chat.api.regenerateVoiceTts(messageId, account, confirmed))
}

/** Gives a sent voice message its recording. */
export function bindUserVoiceAttachment(
  chat: ChatContext,
  messageId: string,
  attachment: UserVoiceAttachment,
): Promise<ChatMessage> {
  return storeAnswer(chat, (account) => chat.api.bindUserVoiceAttachment(messageId, account, attachment))
}

async function storeAnswer(
  chat: ChatContext,
  request: (virtualAccountId: string) => Promise<ChatMessage>,
): Promise<ChatMessage> {
  const { contextRevision } = chat
  const message = await request(requireConversationOwnerVirtualAccountId(chat))
  if (chat.contextRevision === contextRevision) {
    mergeIntoStore(chat.store, message.conversationLocalId, [message])
  }
  return message
}

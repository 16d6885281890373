/*
 * Decides whether a chat message becomes a notice for one reader, and words it. A message that is
 * no news only refreshes the summary; notify does that itself for the others, so either way it is
 * announced once.
 */
import { inboxOf, type Conversation, type StoredMessage } from '../chat/records'
import { previewOf } from '../chat/wire'
import type { Backend } from '../context'
import { activePersonaOf, findByVirtualAccount, type CharacterRecord } from '../domains/characters'
import { text } from '../http'
import { notify } from './notify'
import { activeAppOf } from './presence'
import { announceSummary } from './summary'

const CHAT_APP = 'rerazozivuriv'

/** A message is news for whoever doesn't have the chats open, and can open this one. */
export function announceMessage(
  backend: Backend,
  reader: CharacterRecord,
  conversation: Conversation,
  message: StoredMessage,
): void {
  const { ownerUserId: userId, virtualAccountId: account } = reader
  const sender = findByVirtualAccount(backend, message.senderVirtualAccountId ?? '')
  // The sender must be a known character other than the reader, the reader must be the persona
  // that the user has active, and the chat app must not be in front.
  const isNews =
    sender &&
    sender.virtualAccountId !== account &&
    activePersonaOf(backend, userId)?.virtualAccountId === account &&
    activeAppOf(backend, userId) !== CHAT_APP
  if (!isNews) return announceSummary(backend, userId)

  const { conversationLocalId } = conversation
  const words = previewOf(message)
  const remark = text(inboxOf(backend, account, conversationLocalId).prefs.wechatPeerRemark)
  // A group notice is titled with the group and names the sender in its body. Elsewhere the title
  // is the reader's own remark for the other side, or the display name when there is none.
  const shown =
    conversation.kind === 'group'
      ? {
          title: conversation.groupName,
          body: `${sender.displayName}：${words}`,
          imageUrl: conversation.groupAvatarUrl,
        }
      : { title: remark || sender.displayName, body: words, imageUrl: sender.avatarUrl }
  notify(backend, userId, {
    source: 'wechat',
    category: 'wechat_message',
    ...shown,
    target: 'wechat_chat',
    params: { conversationId: conversationLocalId },
    thread: `chat:${account}:${conversationLocalId}`,
    chat: { account, conversationLocalId },
  })
}

export interface MessageTarget {
  conversationLocalId: string
  messageId: string
  loadMessagesAround: (conversationLocalId: string, messageId: string) => Promise<unknown>
  navigateWechatInnerPage: (pageName: string, props: Record<string, string>) => void
  /** Asked once the messages are there: false for a reader who has gone elsewhere meanwhile. */
  shouldCommit?: () => boolean
}

/** Opens a chat at one of its messages. */
export async function openMessageAtAnchor(target: MessageTarget): Promise<void> {
  const conversationLocalId = target.conversationLocalId.trim()
  const anchorMessageId = target.messageId.trim()
  if (!conversationLocalId || !anchorMessageId) throw new Error('invalid_wechat_message_target')
  await target.loadMessagesAround(conversationLocalId, anchorMessageId)
  if (target.shouldCommit?.() === false) return
  target.navigateWechatInnerPage('ChatRoom', { conversationLocalId, anchorMessageId })
}

import { onScopeDispose, readonly, ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { CHAT_APP_ID } from '../data/chat-state'
import { openMessageAtAnchor } from './open-message-at-anchor'

/** Leads from a message that was found to its place in the chat, one at a time. */
export function useMessageOpening(conversationLocalId: () => string) {
  const { loadMessagesAround } = useWechat()
  const { openPage } = useShellNavigation()
  const openingMessageId = ref<string | null>(null)
  let isGone = false
  onScopeDispose(() => (isGone = true))

  /** False while another page lies above this one, or after it was left. */
  const isInFront = (): boolean => !isGone && chatPageStack.value.at(-1)?.pageName === 'MessageSearch'

  /** False when the message can't be shown any more. */
  async function openMessage(messageId: string): Promise<boolean> {
    if (openingMessageId.value !== null) return true
    openingMessageId.value = messageId
    try {
      await openMessageAtAnchor({
        conversationLocalId: conversationLocalId(),
        messageId,
        loadMessagesAround,
        navigateWechatInnerPage: (pageName, props) => openPage(CHAT_APP_ID, pageName, props),
        shouldCommit: isInFront,
      })
      return true
    } catch {
      return false
    } finally {
      openingMessageId.value = null
    }
  }

  return { openingMessageId: readonly(openingMessageId), openMessage, isInFront }
}

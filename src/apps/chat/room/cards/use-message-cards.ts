/*
 * Turns taps on message cards into page changes through the shell's navigation. Letters and voice
 * memos share one path, which does nothing unless both the conversation id and the message id are
 * filled. An order card looks first whether the page of the same order lies beneath, and goes back
 * to it rather than stack a second copy.
 */
import { isUuid } from '@/platform/is-uuid'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { CHAT_APP_ID } from '../../data/chat-state'
import type { RoomConversation } from '../contracts'

const TARVO_APP_ID = 'tarvo'

/** Where letters, voice memos and orders in a chat lead. */
export function useMessageCards({ conversationId }: RoomConversation, isEndOfLongPress: () => boolean) {
  const { goBack, navigate, routeStack } = useShellNavigation()

  function openMessagePage(pageName: 'RelationshipLetter' | 'VoiceMemo', messageId: string): void {
    const conversationLocalId = conversationId.value
    if (conversationLocalId && messageId) navigate(CHAT_APP_ID, pageName, { conversationLocalId, messageId })
  }

  return {
    openLetter: ({ messageId }: { messageId: string }) => openMessagePage('RelationshipLetter', messageId),
    openVoiceMemo: ({ id }: { id: string }) => openMessagePage('VoiceMemo', id),
    openTarvoOrderFromCard({ orderId }: { orderId: string }): void {
      if (isEndOfLongPress() || !isUuid(orderId)) return
      // With fewer than two entries this is undefined, and the order opens as a new page.
      const below = routeStack.value.at(-2)
      const isOrder =
        below?.appId === TARVO_APP_ID && below.pageName === 'OrderDetail' && below.props?.orderId === orderId
      // Going back counts only while the chat's own stack holds at most one page; from two on, the
      // order is opened forward even if it lies beneath.
      if (isOrder && chatPageStack.value.length <= 1) goBack({ transition: 'slide-backward' })
      else navigate(TARVO_APP_ID, 'OrderDetail', { orderId }, { transition: 'slide-forward' })
    },
  }
}

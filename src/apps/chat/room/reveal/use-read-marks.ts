import { onScopeDispose, watch, type Ref } from 'vue'
import { getSessionUserId } from '@/core/session/access'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { updateCachedConversationUnread } from '../../data/conversation-list-cache'
import type { RoomConversation, RoomReveal } from '../contracts'

const RETRY_MS = 1000

/**
 * Tells the server how far the user has read: everything on the screen, while nothing lies over it. Returns
 * what asks for it once more, for the list's scrolling.
 */
export function useReadMarks(
  { conversationId, messages }: RoomConversation,
  { visibleMessages, isInFront }: Pick<RoomReveal, 'visibleMessages' | 'isInFront'>,
  isOverlayOpen: Readonly<Ref<boolean>>,
): () => void {
  const wechat = useWechat()
  const mask = useEffectiveMask()
  let retry: ReturnType<typeof setTimeout> | undefined

  async function mark(): Promise<void> {
    const id = conversationId.value
    const newest = visibleMessages.value.at(-1)
    const result = await wechat.markConversationRead(
      id,
      newest && { messageId: newest.id, order: newest.messageOrder, at: newest.createdAt },
    )
    // Another persona's list has a count of its own.
    if (!result || result.virtualAccountId !== mask.virtualAccountId.value) return
    const { virtualAccountId, unreadCount, inboxRevision } = result
    updateCachedConversationUnread(getSessionUserId() ?? '', virtualAccountId, id, unreadCount, inboxRevision)
  }

  function markRead(isRetry = false): void {
    const hasSeenSomething = visibleMessages.value.length > 0 || messages.value.length === 0
    if (retry !== undefined || !isInFront.value || isOverlayOpen.value || !hasSeenSomething) return
    mark().catch(() => {
      // Then whatever happens next in the chat asks again.
      if (isRetry) return
      stopRetrying()
      retry = setTimeout(() => {
        retry = undefined
        markRead(true)
      }, RETRY_MS)
    })
  }

  function stopRetrying(): void {
    clearTimeout(retry)
    retry = undefined
  }
  watch(conversationId, stopRetrying)
  onScopeDispose(stopRetrying)

  const tailGeneration = () => wechat.messagePageFor(conversationId.value)?.serverTailGeneration
  watch(
    [conversationId, isInFront, isOverlayOpen, () => visibleMessages.value.at(-1)?.id, tailGeneration],
    () => markRead(),
    { immediate: true, flush: 'post' },
  )
  return () => markRead()
}

import { watch, type Ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import type { RoomConversation, TailScroll } from '../contracts'

/** Whoever writes in a chat that shows an old message gets back to its end, where the answer will be. */
export function useReturnToNewest(
  { conversationId, temps }: RoomConversation,
  isAtOldMessage: Ref<boolean>,
  tail: TailScroll,
  releaseAnchor: () => void,
): void {
  const wechat = useWechat()
  watch(
    () => temps.value.length,
    async (count, before) => {
      if (count <= before || !isAtOldMessage.value) return
      isAtOldMessage.value = false
      releaseAnchor()
      tail.followingTail.value = true
      const id = conversationId.value
      // The bubble is there in any case; the catch-up after a send brings the rest.
      await wechat.refreshMessages(id).catch(() => undefined)
      tail.requestTailScroll('sent-from-old-message')
    },
  )
}

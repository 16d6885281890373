import { watch } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import type { TailScroll } from '../contracts'
import type { RoomFacts } from './use-room-conversation'

/**
 * A chat that shows an old message gets back to its end when the user writes, because that is where the answer
 * will be. When it is left instead, whoever shows the same chat below it gets the newest messages back.
 */
export function useReturnToNewest(
  { conversationId, temps, isAtOldMessage, isLeft }: RoomFacts,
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
      // The bubble is there in any case; the catch-up after a send brings the rest.
      await wechat.refreshMessages(conversationId.value).catch(() => undefined)
      tail.requestTailScroll('sent-from-old-message')
    },
  )

  watch(isLeft, (isGone) => {
    if (isGone && isAtOldMessage.value) {
      wechat.refreshMessagesBestEffort(conversationId.value, { force: true })
    }
  })
}

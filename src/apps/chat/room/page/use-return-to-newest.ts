import { watch } from 'vue'
import { markPageLoadedIds } from '../../data/page-loaded-ids'
import type { TailScroll } from '../contracts'
import type { RoomFacts } from './use-room-conversation'

/**
 * Leads from wherever the reader is to the newest message. Writing does so by itself, because that is where the
 * answer will be.
 */
export function useReturnToNewest(room: RoomFacts, tail: TailScroll): void {
  const { conversationId, newestMessages, oldPlaceId, isAtOldMessage, temps } = room

  function showNewest(): void {
    if (isAtOldMessage.value) {
      // What came meanwhile has been said; it isn't typed once more.
      markPageLoadedIds(conversationId.value, newestMessages.value)
      oldPlaceId.value = ''
    }
    tail.scrollToTail('to-newest')
    tail.requestTailScroll('to-newest')
  }

  watch(
    () => temps.value.length,
    (count, before) => count > before && isAtOldMessage.value && showNewest(),
  )
}

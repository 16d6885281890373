import { computed, ref, watch, type Ref } from 'vue'
import type { ChatMessage } from '../../data/rules/chat-message'
import { markPageLoadedIds } from '../../data/page-loaded-ids'
import type { TailScroll } from '../contracts'
import { snapshotOf } from '../scroll/scroll-rules'
import type { RoomFacts } from './use-room-conversation'

/**
 * Leads from wherever the reader is to the newest message. Writing does so by itself, because that is where the
 * answer will be.
 */
export function useReturnToNewest(
  room: RoomFacts,
  tail: TailScroll,
  listRef: Readonly<Ref<HTMLElement | null>>,
  visibleMessages: Readonly<Ref<readonly ChatMessage[]>>,
) {
  const { conversationId, newestMessages, oldPlaceId, isAtOldMessage, temps } = room
  /** More than a screen lies between the reader and the end. */
  const isFar = ref(false)
  /** The last message that was there when the reader left the end. */
  const leftAt = ref('')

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
  watch(
    [conversationId, tail.followingTail],
    ([, isAtEnd]) => {
      isFar.value = false
      leftAt.value = isAtEnd ? '' : (visibleMessages.value.at(-1)?.id ?? '')
    },
    { immediate: true, flush: 'sync' },
  )

  const unseenCount = computed(() => {
    const last = leftAt.value && !isAtOldMessage.value ? leftAt.value : null
    const from = last === null ? -1 : visibleMessages.value.findIndex(({ id }) => id === last)
    return from < 0 ? 0 : visibleMessages.value.length - 1 - from
  })

  return {
    /** Came below while the reader was elsewhere. */
    unseenCount,
    isAway: computed(
      () => !tail.followingTail.value && (isFar.value || isAtOldMessage.value || unseenCount.value > 0),
    ),
    showNewest,
    /** After each move of the list. */
    measure(): void {
      if (!listRef.value) return
      const { scrollHeight, scrollTop, clientHeight } = snapshotOf(listRef.value)
      isFar.value = scrollHeight - scrollTop - clientHeight > clientHeight
    },
  }
}

import { computed, ref, watch } from 'vue'
import type { MessagePosition } from '../../data/rules/message-order'
import type { RoomConversation } from '../contracts'

/** How far the opening of a conversation is. An old place has been loaded before it is opened. */
export function useFirstLoad({
  conversationId,
  isAtOldMessage,
  messagePage: page,
}: Pick<RoomConversation, 'conversationId' | 'isAtOldMessage' | 'messagePage'>) {
  const stage = ref<'waiting' | 'loading' | 'entered'>('waiting')
  watch(
    [
      conversationId,
      () => page.value?.loadingInitial === true,
      () => isAtOldMessage.value && page.value?.initialLoaded === true,
    ],
    ([id, isLoading, isOldShown], [before]) => {
      if (id !== before) stage.value = 'waiting'
      if (isLoading && stage.value === 'waiting') stage.value = 'loading'
      if (isOldShown || (!isLoading && stage.value === 'loading')) stage.value = 'entered'
    },
    { immediate: true, flush: 'sync' },
  )
  return {
    isEntering: computed(() => stage.value === 'loading'),
    hasEntered: computed(() => stage.value === 'entered'),
    /** While older messages load, what lies before this position came with them. */
    olderAnchor: (): MessagePosition | null => (page.value?.loadingOlder ? page.value.oldestCursor : null),
  }
}

import { computed, ref, watch, type Ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import type { MessagePosition } from '../../data/rules/message-order'

/** How far the opening of a conversation is. */
export function useFirstLoad(conversationId: Readonly<Ref<string>>) {
  const wechat = useWechat()
  const page = computed(() => wechat.messagePageFor(conversationId.value))
  const stage = ref<'waiting' | 'loading' | 'entered'>('waiting')
  watch(
    [conversationId, () => page.value?.loadingInitial === true],
    ([id, isLoading], [before]) => {
      if (id !== before) stage.value = 'waiting'
      if (isLoading && stage.value === 'waiting') stage.value = 'loading'
      if (!isLoading && stage.value === 'loading') stage.value = 'entered'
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

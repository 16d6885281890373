import { computed, onScopeDispose, ref, watch, type Ref } from 'vue'
import type { ChatMessage } from '../../data/rules/chat-message'
import { isImageResendFresh } from '../../data/rules/npc-image-rules'

const TICK_MS = 1000

/** The time, in seconds' steps, for as long as a photo of the chat is being sent again. */
export function useResendClock(messages: Readonly<Ref<readonly ChatMessage[]>>): Readonly<Ref<number>> {
  const now = ref(Date.now())
  const isRunning = computed(() =>
    messages.value.some(({ metadata }) => isImageResendFresh(metadata, now.value)),
  )
  let timer: ReturnType<typeof setInterval> | undefined
  watch(
    isRunning,
    (isOn) => {
      clearInterval(timer)
      if (isOn) timer = setInterval(() => (now.value = Date.now()), TICK_MS)
    },
    { immediate: true },
  )
  onScopeDispose(() => clearInterval(timer))
  return now
}

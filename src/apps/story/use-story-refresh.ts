import { computed, onBeforeUnmount, watch } from 'vue'
import { useConnectionRecovery } from '@/core/root/connection'
import { useStory } from '@/core/root/use-story'

const POLL_MS = 3000

/** Reads a running story again while a round or its scenes are awaited, and after the line was cut. */
export function useStoryRefresh(): void {
  const { state, actions } = useStory()
  let isRefreshing = false
  let timer: ReturnType<typeof setInterval> | undefined

  const isAwaited = computed(() => {
    const { storySessionId, status, loading, currentGeneration } = state.value
    const isWriting = status === 'narrating' && loading && currentGeneration.status !== 'failed'
    return Boolean(storySessionId) && (isWriting || status === 'waiting_scene')
  })

  async function refresh(): Promise<void> {
    if (isRefreshing) return
    isRefreshing = true
    // The next try comes by itself.
    await actions.refreshCurrentSessionSilently().catch(() => undefined)
    isRefreshing = false
  }

  watch(
    isAwaited,
    (awaited) => {
      clearInterval(timer)
      if (awaited) timer = setInterval(refresh, POLL_MS)
    },
    { immediate: true },
  )
  watch(useConnectionRecovery().revision, refresh)
  onBeforeUnmount(() => clearInterval(timer))
}

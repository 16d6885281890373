import { onScopeDispose, watch } from 'vue'
import { sessionUserId } from '@/core/session/access'
import { runWhenIdle } from '@/platform/when-idle'
import { appPhase } from './app-phase'

const loadRunner = () => import('@/ui/pending-media/pending-media-runner')

/** Photos that were on their way when the app was left go on once it has settled. */
export function usePendingMedia() {
  let stop: (() => void) | null = null
  let isGone = false
  onScopeDispose(() => {
    isGone = true
    stop?.()
  })
  runWhenIdle(async () => {
    const { startPendingMediaTaskRunner } = await loadRunner()
    if (!isGone) stop = startPendingMediaTaskRunner()
  })

  /** Before the runner has started there is nothing to go on with. */
  async function pump(): Promise<void> {
    if (stop) await (await loadRunner()).pumpPendingMediaTasks()
  }
  watch([sessionUserId, appPhase], ([userId, phase]) => {
    if (userId && phase !== 'youth_locked') void pump()
  })

  return {
    pump,
    /** For the user who leaves. */
    async clear(): Promise<void> {
      const { clearPendingMediaTasks } = await import('@/ui/pending-media/pending-media-tasks')
      clearPendingMediaTasks()
    },
  }
}

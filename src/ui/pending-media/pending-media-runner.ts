import { youthLockPausesMediaTasks } from '@/account/data/youth-rules'
import { subscribeGatewayMessage } from '@/core/root/instances'
import { getSessionUserId } from '@/core/session/access'
import { getActingCharacterId } from '@/core/session/acting-identity'
import { activePendingMediaTasks, onPendingMediaTasksChanged } from './pending-media-tasks'

const DEFAULT_PAUSE_MS = 1000

let timer: ReturnType<typeof setTimeout> | null = null
let isStarted = false

/** While the app starts it isn't known yet as whom the user acts: nothing is sent, and nothing fails. */
const mayRun = (): boolean =>
  getSessionUserId() !== '' && Boolean(getActingCharacterId()) && !youthLockPausesMediaTasks()

/** Takes every unfinished picture a step further. What that needs is loaded only when there is one. */
export async function pumpPendingMediaTasks(): Promise<void> {
  if (!mayRun() || !activePendingMediaTasks().length) return
  const { runPendingMediaTask } = await import('./run-media-task')
  if (!mayRun()) return
  // The oldest first, as the user sent them.
  for (const task of activePendingMediaTasks().reverse()) {
    void runPendingMediaTask(task, schedulePendingMediaPump)
  }
}

export function schedulePendingMediaPump(delayMs = DEFAULT_PAUSE_MS): void {
  timer ??= setTimeout(() => {
    timer = null
    void pumpPendingMediaTasks()
  }, delayMs)
}

/** Goes on whenever the phone, its connection or the server has news. Returns the way to end that. */
export function startPendingMediaTaskRunner(): () => void {
  if (isStarted) return () => undefined
  isStarted = true
  const pump = () => void pumpPendingMediaTasks()
  const stopListening = [
    onPendingMediaTasksChanged(pump),
    subscribeGatewayMessage('media.image_summary_job.updated', pump),
  ]
  window.addEventListener('online', pump)
  window.addEventListener('focus', pump)
  document.addEventListener('visibilitychange', pump)
  pump()
  return () => {
    isStarted = false
    if (timer !== null) clearTimeout(timer)
    timer = null
    for (const stop of stopListening) stop()
    window.removeEventListener('online', pump)
    window.removeEventListener('focus', pump)
    document.removeEventListener('visibilitychange', pump)
  }
}

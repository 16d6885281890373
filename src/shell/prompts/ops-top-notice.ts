/*
 * Shows an operator notice from the server config in the shared slot, 1.2 seconds after the app is
 * ready for a user or a blocking prompt has opened or closed. A change of audience or blocker
 * raises the run number, so that an older check gives up after its fetch. Acknowledging stores the
 * notice id for the user, and a notice with another id shows again.
 */
import { computed, onScopeDispose, watch } from 'vue'
import { trimmedText } from '@/platform/read-values'
import { LocalStorageAdapter } from '@/platform/storage'
import { appLifecycleActive } from '../root/app-activity'
import {
  promptUserId,
  shownPrompts,
  usePromptAudience,
  usePromptTimer,
  type OpsNotice,
  type PromptStage,
} from './prompt-stage'
import { createRemoteConfig, readPromptTexts } from './remote-config'

const PAUSE_MS = 1200

export const fetchOpsTopNoticeConfig = createRemoteConfig<OpsNotice & { enabled: boolean }>({
  path: '/v1/ops-top-notice/config',
  read(raw) {
    const texts = readPromptTexts(raw)
    const noticeId = trimmedText(raw.noticeId)
    // A notice without an id is refused, since its dismissal couldn't be remembered.
    return texts && noticeId ? { ...texts, noticeId, enabled: raw.enabled === true } : null
  },
  refreshesAnew: true,
})

const storage = new LocalStorageAdapter()
const dismissedKey = (userId: string): string => `ops_top_notice_dismissed:${userId}`

/** Shows what the operators have to say, until the user has taken note of it. */
export function useOpsTopNoticeScheduler(stage: PromptStage): { acknowledgeBanner: () => void } {
  const { usage, opsNotice, dailyCharging, releaseNote } = shownPrompts
  const audience = usePromptAudience(stage)
  // The usage reminder isn't a blocker here: check removes it to make room.
  const isBlocked = computed(
    () => stage.isYouthDisclosureVisible() || releaseNote.value !== null || dailyCharging.value,
  )
  const timer = usePromptTimer(PAUSE_MS)
  /** Rises with every change, so that a check that began before it gives up. */
  let run = 0
  let wantsRefresh = true

  async function check(mine: number, userId: string): Promise<void> {
    const config = await fetchOpsTopNoticeConfig({ refresh: wantsRefresh })
    // Leaving before wantsRefresh is cleared lets the next check still ask the server anew.
    if (mine !== run || isBlocked.value) return
    wantsRefresh = false
    // Just the last id is kept: after 'a' and then 'b' are dismissed, 'a' would show again.
    const isDismissed = storage.getItem(dismissedKey(userId)) === config?.noticeId
    if (!config?.enabled || isDismissed) {
      opsNotice.value = null
      return
    }
    // Two banners would lie on each other.
    usage.value = null
    opsNotice.value = config
  }

  watch(appLifecycleActive, () => {
    wantsRefresh = true
  })
  watch(
    [audience, isBlocked],
    ([userId]) => {
      run += 1
      if (userId) timer.set(check, run, userId)
      else timer.clear()
    },
    { immediate: true },
  )
  onScopeDispose(() => {
    // Keeps a check that is still fetching from filling the slot, which outlives this scope.
    run += 1
    opsNotice.value = null
  })

  return {
    acknowledgeBanner() {
      const notice = opsNotice.value
      if (!notice) return
      opsNotice.value = null // even when the store is full
      storage.setItem(dismissedKey(promptUserId()), notice.noticeId)
    },
  }
}

/*
 * Fetches a reminder from the server and puts it in the shared usage slot while no other prompt is
 * in the way. A candidate user starts a two-second timer; when it ends, the config and then the
 * eligibility are asked for, and the candidate is compared again after each answer. The banner
 * goes away once the server has taken the acknowledgement, when the config turns it off, or with
 * its scope.
 */
import { computed, onScopeDispose, ref, watch } from 'vue'
import { getAccessToken } from '@/core/session/access'
import { detectPlatformRuntime } from '@/platform/bridge'
import { callApi } from '@/platform/call-api'
import { appLifecycleActive } from '../root/app-activity'
import { shownPrompts, usePromptAudience, usePromptTimer, type PromptStage } from './prompt-stage'
import { createRemoteConfig, readPromptTexts, type PromptTexts } from './remote-config'

const PAUSE_MS = 2000
const BASE = '/v1/app-usage-prompt'

interface AppUsagePromptConfig extends PromptTexts {
  enabled: boolean
  intervalSeconds: number
}

export const fetchAppUsagePromptConfig = createRemoteConfig<AppUsagePromptConfig>({
  path: `${BASE}/config`,
  read(raw) {
    const texts = readPromptTexts(raw)
    const seconds = Number(raw.intervalSeconds)
    const intervalSeconds = seconds > 0 ? seconds : Number(raw.intervalHours) * 3600
    // Number(undefined) is NaN, and a plain <= 0 would let NaN through. An intervalHours of 2
    // without intervalSeconds gives 7200.
    if (!texts || !(intervalSeconds > 0)) return null
    return { ...texts, enabled: raw.enabled === true, intervalSeconds }
  },
})

/** The reminder that is due now, null when none is. */
export async function fetchAppUsagePromptEligibility(): Promise<PromptTexts | null> {
  if (!getAccessToken()) return null
  try {
    const { ok, fields } = await callApi(`${BASE}/eligibility`)
    return ok && fields.shouldShow === true ? readPromptTexts(fields) : null
  } catch {
    return null
  }
}

export async function acknowledgeAppUsagePrompt(): Promise<boolean> {
  if (!getAccessToken()) return false
  try {
    return (await callApi(`${BASE}/ack`, { method: 'POST', body: {} })).ok
  } catch {
    return false
  }
}

/** In the phone app, reminds the user now and then of how long they have been here. */
export function useAppUsagePromptScheduler(stage: PromptStage): { acknowledgeBanner: () => Promise<void> } {
  const { usage, opsNotice, dailyCharging, releaseNote } = shownPrompts
  if (!detectPlatformRuntime().nativeShell) return { acknowledgeBanner: async () => undefined }

  const enabled = ref(false)
  const audience = usePromptAudience(stage)
  /** Whom to ask about now. */
  const candidate = computed(() => {
    // The reminder blocks itself too: while it shows there is no candidate, and once it is gone
    // the change back to the user id sets the timer again.
    const isBlocked =
      usage.value ||
      opsNotice.value ||
      dailyCharging.value ||
      releaseNote.value ||
      stage.isYouthDisclosureVisible()
    return enabled.value && !isBlocked ? audience.value : ''
  })

  async function loadConfig(refresh: boolean): Promise<void> {
    const config = await fetchAppUsagePromptConfig({ refresh })
    // Without a usable answer the switch and the banner stay as they were.
    if (!config) return
    enabled.value = config.enabled
    if (!config.enabled) usage.value = null
  }

  async function offer(userId: string): Promise<void> {
    await loadConfig(false)
    // The wait may have brought another user, another prompt or a config that is switched off.
    if (candidate.value !== userId) return
    const prompt = await fetchAppUsagePromptEligibility()
    if (prompt && candidate.value === userId) usage.value = prompt
  }

  const timer = usePromptTimer(PAUSE_MS)
  watch(candidate, (userId) => (userId ? timer.set(offer, userId) : timer.clear()), { immediate: true })
  // enabled starts as false, so the first load here is what makes a candidate possible.
  watch(appLifecycleActive, (isActive) => isActive && void loadConfig(true), { immediate: true })
  onScopeDispose(() => {
    usage.value = null
  })

  let acknowledging = false
  return {
    async acknowledgeBanner() {
      if (!usage.value || acknowledging) return
      acknowledging = true
      // A failed call leaves the banner up for another tap. It comes back as false and doesn't
      // throw, so the flag below is released either way.
      if (await acknowledgeAppUsagePrompt()) usage.value = null
      acknowledging = false
    },
  }
}

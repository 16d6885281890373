/*
 * Offers the daily login reward when the app is ready and in front, and no prompt that it yields
 * to is open. A change of user or of the skip reason runs the watcher, which resets, hides or
 * schedules; the timer leads to offer, which asks the server and fills the flow before it shows
 * anything. A dismissal is kept per user as a day, in memory and in localStorage, and offer
 * compares that day with today and with the reward's trigger date.
 */
import { computed, onScopeDispose, watch } from 'vue'
import { calendarDay } from '@/core/calendar-day'
import { useClientSettings } from '@/settings/data/client-settings'
import { currentRoute } from '@/shell/navigation/route-stack'
import { clearLimitedTipAcks } from '@/store/daily-charging/limited-tip'
import { useDailyChargingFlow } from '@/store/daily-charging/use-daily-charging-flow'
import { getDailyLoginReward, type DailyLoginReward } from '@/store/data/marketing-rewards-api'
import { appLifecycleActive } from '../root/app-activity'
import { appPhase } from '../root/app-phase'
import { promptUserId, shownPrompts, usePromptTimer, type PromptStage } from './prompt-stage'

const PAUSE_MS = 2500
const DEFAULT_ZONE = 'Asia/Shanghai'
const SETTING_ID = 'daily-login-reward'
const DISMISSED = 'daily_charging_prompt_dismiss:'
const RESET_PARAMETER = 'cw-reset-daily-charging-prompt'

/** The day by which the prompt counts; a zone that the browser doesn't know counts as UTC. */
export function dayInZone(instant: Date, timeZone = ''): string {
  try {
    // 2026-12-22T16:30Z is already the 23rd in Asia/Shanghai, which a blank zone falls back to;
    // the UTC fallback below gives the 22nd.
    return calendarDay(instant, timeZone.trim() || DEFAULT_ZONE)
  } catch {
    return instant.toISOString().slice(0, 10)
  }
}

let lastLine = ''
function log(tag: string, detail = ''): void {
  const line = `[cw-daily-charging-prompt] ${tag}${detail && `:${detail}`}`
  // Only a repeat directly after the same line is dropped.
  if (line === lastLine) return
  lastLine = line
  console.info(line)
}

/** A link for support and testers: the prompt comes as if it had never been seen. */
function resetIfAsked(): void {
  const url = new URL(window.location.href)
  if (url.searchParams.get(RESET_PARAMETER) !== '1') return
  const dismissals = Object.keys(localStorage).filter((key) => key.startsWith(DISMISSED))
  for (const key of dismissals) localStorage.removeItem(key)
  const removed = dismissals.length + clearLimitedTipAcks().length
  url.searchParams.delete(RESET_PARAMETER)
  // Takes the parameter out of the address without a new history entry, so that a reload doesn't
  // reset again.
  history.replaceState(history.state, '', url.pathname + url.search + url.hash)
  if (removed) log('reset', `dismiss-cleared:${removed}`)
}

function isOffered(
  { reward, claimed, outreachEligible, triggerDate }: DailyLoginReward,
  dismissed: string | null,
) {
  // A missing outreachEligible counts as eligible, but a missing triggerDate doesn't pass, as
  // there would be no day to compare.
  return (
    reward?.enabled === true &&
    !claimed &&
    outreachEligible !== false &&
    Boolean(triggerDate) &&
    triggerDate !== dismissed
  )
}

/** Once a day, offers the day's free batteries where the user is. */
export function useDailyChargingPromptScheduler(stage: PromptStage) {
  resetIfAsked()
  const { usage, releaseNote, dailyCharging: visible } = shownPrompts
  const flow = useDailyChargingFlow({ autoLoad: false, onSettled: () => dismiss() })
  const { canShowSetting, load: loadSettings } = useClientSettings()
  const dismissedKey = () => DISMISSED + promptUserId()
  const dismissals = new Map<string, string>()

  /** Why another prompt or page comes first. */
  const blockedBy = computed(() => {
    if (stage.isYouthDisclosureVisible()) return 'youth_disclosure'
    if (releaseNote.value) return 'release_note'
    if (usage.value) return 'usage_prompt'
    const { appId, pageName } = currentRoute.value
    return appId === 'settings' && pageName === 'DailyLoginReward' ? 'deferred_route' : ''
  })
  const skipReason = computed(() => {
    if (!promptUserId()) return 'no_user'
    if (appPhase.value !== 'ready') return `phase_${appPhase.value}`
    if (stage.isActivationLoading()) return 'activation_loading'
    if (!appLifecycleActive.value) return 'lifecycle_inactive'
    // 'already_visible' has to come last. When a release note opens while the prompt is up, the
    // reason turns from 'already_visible' to 'release_note', and that change wakes the watcher
    // that hides the prompt; the other way round the text would stay the same.
    return blockedBy.value || (visible.value ? 'already_visible' : '')
  })

  const timer = usePromptTimer(PAUSE_MS)
  let settings: Promise<unknown> | null = null

  function schedule(): void {
    timer.clear()
    if (skipReason.value) {
      if (appPhase.value === 'ready') log('skip', skipReason.value)
      return
    }
    log('schedule', `${PAUSE_MS}ms`)
    // Loading starts during the pause, and offer awaits it; a load that worked is kept for later
    // offers.
    settings ??= loadSettings().catch(() => {
      settings = null // the next time asks again
    })
    timer.set(offer, promptUserId())
  }

  async function offer(userId: string): Promise<void> {
    const isOver = () => Boolean(skipReason.value) || userId !== promptUserId()
    await settings
    if (isOver()) return
    if (!canShowSetting(SETTING_ID)) return log('skip', 'entry_hidden')
    const dismissed = dismissals.get(dismissedKey()) ?? localStorage.getItem(dismissedKey())
    // Saves the request to the server when today, in the default zone, has been dismissed already.
    if (dismissed === dayInZone(new Date())) return log('skip', `dismissed_${dismissed}`)
    const record = await getDailyLoginReward().catch(() => null)
    if (!record || isOver()) return
    if (!isOffered(record, dismissed)) {
      return log('skip', `ineligible claimed=${record.claimed} enabled=${record.reward?.enabled}`)
    }
    flow.setData(record)
    visible.value = true
    log('show', record.triggerDate)
  }

  /** Not again today. */
  function dismiss(): void {
    const { triggerDate, timeZone } = flow.data ?? {}
    // The server's own day comes first, because isOffered compares later trigger dates with it.
    const day = triggerDate || dayInZone(new Date(), timeZone)
    dismissals.set(dismissedKey(), day)
    // This changes the skip reason, so the watcher may schedule once more; that offer then meets
    // the day noted above.
    visible.value = false
    timer.clear()
    try {
      localStorage.setItem(dismissedKey(), day)
    } catch {
      // The store is full: it holds for as long as the page lives.
    }
  }

  function reset(): void {
    timer.clear()
    visible.value = false
    flow.resetSession()
    flow.setData(null)
  }

  watch(
    [promptUserId, skipReason],
    ([userId], [former]) => {
      if (userId !== former || !userId || appPhase.value !== 'ready' || !appLifecycleActive.value) reset()
      // Hiding stores no dismissal, so the prompt can be offered again when the blocker is gone.
      if (visible.value && blockedBy.value) visible.value = false
      else if (!visible.value) schedule()
    },
    { immediate: true },
  )
  onScopeDispose(reset)

  return {
    flow,
    dismissByBackdrop() {
      if (!flow.isAnimating && !flow.claiming) dismiss()
    },
  }
}

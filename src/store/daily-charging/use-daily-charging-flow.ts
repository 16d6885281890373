/*
 * Holds the day's reward and drives the charge that claims it, together with the texts and flags a
 * view shows. `charge` goes from plugging through the claim to `settle`, which shows the toast and
 * reports the result. Whatever waits in between compares its own number with `run` and stops if a
 * reset, a newer charge or the end of the scope has raised it. If the claim brings no answer, the
 * reward is read again before anything is called failed.
 */
import { computed, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import {
  claimDailyLoginReward,
  getDailyLoginReward,
  type DailyLoginReward,
} from '@/store/data/marketing-rewards-api'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { readLimitedTipAck, storeLimitedTipAck } from './limited-tip'

export const DAILY_CHARGING_DISPLAY_NAME = '打卡充电奖励'
export const DAILY_CHARGING_RULE_TEXT = '领取限时电池，断签将回到第1天'

/**
 * The claim goes out only after this pause, so whoever leaves within it has claimed nothing.
 */
const PLUGGING_MS = 380
const FULL_MS = 200

type DailyChargingPhase = 'idle' | 'plugging' | 'charging' | 'done'
type Settled = 'claimed' | 'failed' | 'pending'

interface DailyChargingFlowOptions {
  initialData?: DailyLoginReward | null
  autoLoad?: boolean
  onClaimed?: () => void
  /** Told once after every charge that ran to its end. */
  onSettled?: (result: Settled) => void
}

export type DailyChargingFlow = ReturnType<typeof useDailyChargingFlow>

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** The day's reward and the charge that fetches it: a cable is plugged in, the phone charges, the batteries are there. */
export function useDailyChargingFlow({
  initialData = null,
  autoLoad = true,
  onClaimed,
  onSettled,
}: DailyChargingFlowOptions = {}) {
  const data = shallowRef<DailyLoginReward | null>(initialData)
  // True from the start only when the first load below is going to run; with initial data or
  // without `autoLoad` nothing would put it down.
  const loading = ref(autoLoad && !initialData)
  const errorMsg = ref('')
  const plugPhase = ref<DailyChargingPhase>(initialData?.claimed ? 'done' : 'idle')
  const limitedTipOpen = ref(false)
  const claiming = ref(false)
  /** Rises with every charge and every reset, so that an older charge stops where it is. */
  let run = 0

  const rewardEnabled = computed(() => data.value?.reward?.enabled === true)
  const alreadyClaimed = computed(() => data.value?.claimed === true)
  // `??` passes over null and undefined only, so a `todayAmount` of 0 stays 0 and doesn't fall
  // back to the reward's amount.
  const todayAmount = computed(() => Number(data.value?.todayAmount ?? data.value?.reward?.amount ?? 0))
  const cycleDayIndex = computed(() => Number(data.value?.cycle?.dayIndex ?? 1))
  const isAnimating = computed(() => plugPhase.value === 'plugging' || plugPhase.value === 'charging')
  const isBusy = computed(() => isAnimating.value || claiming.value)
  const isFull = computed(() => alreadyClaimed.value || plugPhase.value === 'done')
  const screenChargedTitle = computed(() => `限时小电池+${todayAmount.value}`)
  const chargeDisabled = computed(() => isBusy.value || !rewardEnabled.value || alreadyClaimed.value)

  // The order counts: a switched-off reward hides everything else, and a claimed one says so even
  // while the charge is still finishing.
  const actionLine = computed(() => {
    if (!rewardEnabled.value) return '暂不可充'
    if (alreadyClaimed.value) return '充电成功，次日0点刷新'
    if (isBusy.value) return '...'
    return data.value?.status === 'FAILED' ? '重新充电' : '点击充电'
  })
  const screenStatusText = computed(() => {
    if (isFull.value) return screenChargedTitle.value
    if (isBusy.value) return '充电中'
    return rewardEnabled.value ? '待充电' : '打卡充电奖励暂未开启'
  })

  // Sets the phase along with the data, so a reload that finds the reward claimed shows 'done' and
  // any other one goes back to 'idle'.
  function setData(next: DailyLoginReward | null): void {
    data.value = next
    plugPhase.value = next?.claimed ? 'done' : 'idle'
  }

  // A silent reload leaves `loading` and the error text alone. When it fails, the old data stays
  // as it is, with no word to the user.
  async function reload({ silent = false } = {}): Promise<void> {
    if (!silent) {
      loading.value = true
      errorMsg.value = ''
    }
    try {
      setData(await getDailyLoginReward())
    } catch {
      if (!silent) errorMsg.value = '暂时无法加载打卡充电奖励'
    } finally {
      if (!silent) loading.value = false
    }
  }

  /** These batteries don't last; whoever begins a new week reads that first, once. */
  function shouldShowLimitedTip(): boolean {
    const day = data.value?.triggerDate?.trim()
    // The tip is tied to the date: an acknowledgement for '2026-12-22' doesn't count for a later
    // first day. Without a date it isn't shown, as there would be nothing to store.
    return !alreadyClaimed.value && cycleDayIndex.value === 1 && Boolean(day) && readLimitedTipAck() !== day
  }

  async function charge(): Promise<void> {
    if (chargeDisabled.value) return
    if (shouldShowLimitedTip()) {
      limitedTipOpen.value = true
      return
    }
    // Taken after the tip, so a press that only opens it doesn't count as a charge. `claiming` is
    // set before the first wait, which makes a second press stop at `chargeDisabled`.
    const mine = ++run
    const isOver = () => mine !== run
    plugPhase.value = 'plugging'
    claiming.value = true
    await pause(PLUGGING_MS)
    if (isOver()) return
    plugPhase.value = 'charging'
    // A failed call becomes null instead of an error, so that `settle` can find out what happened.
    const answer = await claimDailyLoginReward().catch(() => null)
    if (isOver()) return
    // Written straight to `data` and not through `setData`, which would end the 'charging' phase
    // before the pause for the full battery.
    if (answer) data.value = answer
    if (answer?.claimed) await pause(FULL_MS)
    if (isOver()) return
    await settle(answer)
    if (!isOver()) claiming.value = false
  }

  async function settle(answer: DailyLoginReward | null): Promise<void> {
    const mine = run
    // Without an answer the reward may be there all the same.
    if (!answer) await reload({ silent: true })
    if (mine !== run) return
    // An answer speaks for itself. Without one the data just reloaded decides; if that reload
    // failed too, the old unclaimed data makes it 'failed'.
    if (answer ? answer.claimed : alreadyClaimed.value) {
      plugPhase.value = 'done'
      showCwGlobalToast('奖励已到账')
      onClaimed?.()
      onSettled?.('claimed')
      return
    }
    // An unclaimed answer with a status other than 'FAILED', such as 'PENDING', counts as on its
    // way.
    const failed = !answer || answer.status === 'FAILED'
    plugPhase.value = 'idle'
    showCwGlobalToast(failed ? '领取失败，请稍后重试' : '奖励发放中，请稍后查看')
    if (!failed) await reload({ silent: true })
    // The reload has taken time, so the run is checked once more; a session that was reset
    // meanwhile is told nothing.
    if (mine === run) onSettled?.(failed ? 'failed' : 'pending')
  }

  function resetSession(): void {
    // Stops the waiting charge, but can't call back a claim that was already sent; its answer is
    // just dropped.
    run += 1
    claiming.value = false
    plugPhase.value = 'idle'
    limitedTipOpen.value = false
  }

  function acknowledgeLimitedTip(): void {
    storeLimitedTipAck(data.value?.triggerDate)
    limitedTipOpen.value = false
  }

  if (autoLoad && !initialData) void reload()
  onScopeDispose(() => {
    run += 1
  })

  // `reactive` unwraps the refs, so users read `flow.plugPhase` without `.value`. Taking fields
  // out by destructuring would lose their updates.
  return reactive({
    data,
    loading,
    errorMsg,
    plugPhase,
    limitedTipOpen,
    claiming,
    rewardEnabled,
    alreadyClaimed,
    isAnimating,
    isPlugged: computed(() => alreadyClaimed.value || plugPhase.value !== 'idle'),
    isFull,
    screenLit: computed(() => isFull.value || plugPhase.value === 'charging'),
    cycleTiers: computed(() => data.value?.cycle?.tiers ?? []),
    screenChargedTitle,
    actionLine,
    screenStatusText,
    chargeDisabled,
    reload,
    charge,
    acknowledgeLimitedTip,
    setData,
    resetSession,
  })
}

/*
 * Keeps the list of found activities, the one that is open, the template chosen in it and the
 * claim under way. Activities are read from several channels side by side and merged into what is
 * already there. Opening one loads its entry, and a claim is built from that entry and the chosen
 * template. A claim without a clear answer is kept and blocks loading, opening, closing and
 * choosing until it is sent again and settled.
 */
import { computed, ref, shallowRef } from 'vue'
import { callOutcome } from '@/platform/call-outcome'
import { newClientId } from '@/platform/client-ids'
import { activityChannels, mergeActivities, readNextActivities, type FoundActivity } from './activity-list'
import { claimMarketingCoupon, getMarketingActivity } from './marketing-api'
import type { CouponClaimRequest, CouponTemplateVersion, MarketingActivityEntry } from './marketing-records'

/** Whether the server has said no for good: a lost session or a rush of calls says nothing about the coupon. */
function isRefusal(error: unknown): boolean {
  // `Object()` turns a thrown null, undefined or string into an object, so that taking `status`
  // from it can't throw.
  const { status } = Object(error) as { status?: unknown }
  return callOutcome(error) === 'refused' && status !== 401 && status !== 429
}

/** Finding activities and claiming one coupon at a time. `onClaimed` runs when the server has given it. */
export function useCouponCentre(onClaimed: () => void) {
  let channels = activityChannels()
  const activities = shallowRef<FoundActivity[]>([])
  const hasMore = ref(false)
  const detail = shallowRef<MarketingActivityEntry | null>(null)
  const chosen = shallowRef<CouponTemplateVersion | null>(null)
  /** Sent again as it is until the server has said yes or no. */
  const pendingClaim = shallowRef<CouponClaimRequest | null>(null)
  const isLoading = ref(false)
  const isClaiming = ref(false)
  const errorText = ref('')
  // An unsettled claim counts as busy even when no call is running. `claim` therefore looks at
  // `isClaiming` alone, or the retry would be locked out as well.
  const isBusy = computed(() => isLoading.value || isClaiming.value || pendingClaim.value !== null)

  async function readMore(): Promise<void> {
    isLoading.value = true
    errorText.value = ''
    const found = await Promise.all(channels.map(readNextActivities))
    activities.value = mergeActivities(activities.value, found.flat())
    // Asked of the channels only after their reads have come back, as each one carries its own
    // `hasMore` and `failed`.
    hasMore.value = channels.some((each) => each.hasMore)
    if (channels.some(({ failed }) => failed)) errorText.value = '部分活动暂未加载成功，请重试'
    isLoading.value = false
  }

  async function loadMore(): Promise<void> {
    if (!isBusy.value) await readMore()
  }

  async function reload(): Promise<void> {
    if (isBusy.value) return
    // New channels start over, so the list is emptied with them; otherwise the first pages would
    // be merged into the old ones.
    channels = activityChannels()
    activities.value = []
    hasMore.value = false
    close()
    await readMore()
  }

  async function open({ activity, discoveryChannel }: FoundActivity): Promise<void> {
    if (isBusy.value) return
    isLoading.value = true
    errorText.value = ''
    chosen.value = null
    try {
      const entry = await getMarketingActivity(activity.activityId, discoveryChannel)
      const [only, ...others] = entry.activity.templateVersions
      detail.value = entry
      // With one template there is nothing to pick. With two, or none, `chosen` stays null and
      // `claim` does nothing until `choose` is called.
      if (only && !others.length) chosen.value = only
    } catch {
      errorText.value = '活动详情暂不可用，请稍后重试'
    }
    isLoading.value = false
  }

  function close(): void {
    if (isClaiming.value || pendingClaim.value) return
    detail.value = null
    chosen.value = null
  }

  function choose(template: CouponTemplateVersion): void {
    if (!isClaiming.value && !pendingClaim.value) chosen.value = template
  }

  async function claim(): Promise<void> {
    if (isClaiming.value || !detail.value || !chosen.value) return
    const { activity, matched } = detail.value
    if (!matched || !activity.claimAvailable) return
    isClaiming.value = true
    errorText.value = ''
    // `??=` keeps a request that is still open, so a retry carries the same `idempotencyKey` and
    // the server can tell it from a second claim. A new key is made only once `pendingClaim` is
    // null again.
    pendingClaim.value ??= {
      activityId: activity.activityId,
      activityVersion: activity.version,
      templateId: chosen.value.templateId,
      templateVersion: chosen.value.version,
      quantity: 1,
      idempotencyKey: newClientId(),
    }
    try {
      if ((await claimMarketingCoupon(pendingClaim.value)) === 'SUCCESS') {
        pendingClaim.value = null
        onClaimed()
      } else {
        errorText.value = '领取请求尚未完成，请保留原请求后重试'
      }
    } catch (error) {
      // A refusal ends the request, and the next claim gets a new key. After a 429, a 401 or a
      // lost connection it stays, and the text asks for a retry of the same one.
      if (isRefusal(error)) pendingClaim.value = null
      errorText.value = pendingClaim.value
        ? '领取结果暂未确认，请重试原领取请求'
        : '活动或优惠券暂不可用，请稍后重试'
    }
    isClaiming.value = false
  }

  void reload()
  return {
    activities,
    hasMore,
    detail,
    chosen,
    pendingClaim,
    isLoading,
    isClaiming,
    isBusy,
    errorText,
    loadMore,
    reload,
    open,
    close,
    choose,
    claim,
  }
}

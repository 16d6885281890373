/*
 * Keeps the state of the ad entry for a component: whether it shows, its words, and how far a play
 * has got. refresh settles the gate first, because visibility derives from it and words are loaded
 * only for a visible entry. play follows runRewardedAd through its hooks and ends with a sheet or
 * a toast, then reloads the words. The state is made anew on each call, so two users of it don't
 * share a lock.
 */
import { computed, readonly, ref, shallowRef } from 'vue'
import { nativeAppVersion } from '@/platform/native-app-info'
import { useClientSettings } from '@/settings/data/client-settings'
import { resolveAboutVersion } from '@/settings/data/product-update-notes'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { loadAdEntrySummary } from './ad-api'
import type { AdRewardSheet } from './ad-reward-view'
import { requestAdTracking, runRewardedAd } from './play-rewarded-ad'
import {
  fetchStoreReviewGate,
  isAdRewardEntryVisible,
  isGatedVersion,
  type StoreReviewGate,
} from './store-review-gate'

/** The entry "watch an ad for a reward": whether it is there, what it says, and one play at a time. */
export function useAdRewardEntry() {
  const { loaded, canShowSetting } = useClientSettings()
  const summary = shallowRef({ lead: '', remain: '' })
  const gate = shallowRef<StoreReviewGate | null>(null)
  const lookupFailed = ref(false)
  const isBusy = ref(false)
  // Covers only the time from the tracking question to the ad's appearance, whereas isBusy spans
  // the whole play.
  const isOpening = ref(false)
  /** `loading` while the reward is on its way. */
  const sheet = shallowRef<AdRewardSheet | 'loading' | null>(null)

  const productVersion = () => resolveAboutVersion(null, nativeAppVersion.value)
  const isVisible = computed(() =>
    isAdRewardEntryVisible({
      isOffered: loaded.value && canShowSetting('ad-reward'),
      nativeVersion: nativeAppVersion.value,
      productVersion: productVersion(),
      gate: gate.value,
      lookupFailed: lookupFailed.value,
    }),
  )

  async function refreshWords(): Promise<void> {
    summary.value = isVisible.value ? await loadAdEntrySummary() : { lead: '', remain: '' }
  }

  async function refresh(): Promise<void> {
    const isGated = isGatedVersion(productVersion())
    gate.value = isGated ? await fetchStoreReviewGate(productVersion()) : null
    // Only a gated version asks the server, so only there does a null gate mean failure. Without
    // this flag the entry would stay hidden after a failed request.
    lookupFailed.value = isGated && !gate.value
    await refreshWords()
  }

  async function play(): Promise<void> {
    if (isBusy.value || !isVisible.value) return
    // Set before the first await, so a second tap meanwhile returns at the check above.
    isBusy.value = true
    sheet.value = null
    try {
      await requestAdTracking()
      isOpening.value = true
      const view = await runRewardedAd({
        onVisible: () => (isOpening.value = false),
        onGranting() {
          isOpening.value = false
          sheet.value = 'loading'
        },
      })
      isOpening.value = false
      // Replaces 'loading' in any case. A null sheet clears it, and the toast carries the message
      // instead.
      sheet.value = view.sheet
      if (!view.sheet && view.toast) showCwGlobalToast(view.toast, 1800)
      await refreshWords()
    } finally {
      // Reached also when a step above throws, since a lock left on would block further plays.
      isOpening.value = false
      isBusy.value = false
    }
  }

  return {
    summary,
    isVisible,
    isBusy: readonly(isBusy),
    isOpening: readonly(isOpening),
    sheet,
    refresh,
    play,
    closeSheet: () => (sheet.value = null),
  }
}

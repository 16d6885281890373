import { computed, onBeforeUnmount, shallowRef, watch } from 'vue'
import { isBatteryBalanceChipEnabled } from '@/characters/life/data/home-widget-switches'
import { meUser } from '@/platform/me-record'
import { HOME_PAGE } from '@/shell/navigation/route-entry'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { getBatteryAssets, type BatteryAssets } from '@/store/data/battery-assets'
import {
  batteryLevelIconClass,
  batteryLevelOf,
  formatBatteryCount,
  formatPositiveBatteryCount,
  parseBatteryCount,
} from '@/store/data/battery-count'

/** What the user owns, read anew each time the home screen comes to the front. */
export function useBatteryBalance() {
  const { currentRoute } = useShellNavigation()
  const isActive = computed(
    () =>
      isBatteryBalanceChipEnabled(meUser.value?.uiPrefs) &&
      !currentRoute.value.appId &&
      currentRoute.value.pageName === HOME_PAGE,
  )
  const asset = shallowRef<BatteryAssets['asset']>()
  let request = 0

  async function load(): Promise<void> {
    const own = ++request
    const answer = await getBatteryAssets().catch(() => undefined)
    if (own === request) asset.value = answer?.asset
  }

  watch(
    isActive,
    (active) => {
      if (active) return load()
      request++
      asset.value = undefined
    },
    { immediate: true },
  )
  onBeforeUnmount(() => request++)

  return {
    balance: computed(() => formatBatteryCount(asset.value?.availableCoinBalance)),
    chatBalance: computed(() => formatPositiveBatteryCount(asset.value?.chatCoinBalance)),
    levelIcon: computed(() =>
      batteryLevelIconClass(batteryLevelOf(parseBatteryCount(asset.value?.availableCoinBalance) ?? 0)),
    ),
  }
}

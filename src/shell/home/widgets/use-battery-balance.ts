/*
 * Offers the user's two coin balances as text, and an icon for the level of the available one.
 * `isActive` governs the load, and the three computed values follow the asset that it brings.
 */
import { computed } from 'vue'
import { isBatteryBalanceChipEnabled } from '@/characters/life/data/home-widget-switches'
import { meUser } from '@/platform/me-record'
import { HOME_PAGE } from '@/shell/navigation/route-entry'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { getBatteryAssets } from '@/store/data/battery-assets'
import {
  batteryLevelIconClass,
  batteryLevelOf,
  formatBatteryCount,
  formatPositiveBatteryCount,
  parseBatteryCount,
} from '@/store/data/battery-count'
import { useLoad } from '@/ui/loading/use-load'

/** What the user owns, read anew each time the home screen comes to the front. */
export function useBatteryBalance() {
  const { currentRoute } = useShellNavigation()
  // All three must hold: the chip is switched on in the user's preferences, no app is open, and
  // the page is the home page.
  const isActive = computed(
    () =>
      isBatteryBalanceChipEnabled(meUser.value?.uiPrefs) &&
      !currentRoute.value.appId &&
      currentRoute.value.pageName === HOME_PAGE,
  )
  // While another page is in front this gives undefined without a request. On the way back from an
  // app `isActive` turns from false to true, and that change reads the balance again.
  const stored = useLoad(async () => (isActive.value ? (await getBatteryAssets()).asset : undefined), {
    of: () => isActive.value,
  })
  // Empty until the first answer; the `?? 0` below then gives the level icon a number to work
  // with.
  const asset = stored.data

  return {
    balance: computed(() => formatBatteryCount(asset.value?.availableCoinBalance)),
    chatBalance: computed(() => formatPositiveBatteryCount(asset.value?.chatCoinBalance)),
    levelIcon: computed(() =>
      batteryLevelIconClass(batteryLevelOf(parseBatteryCount(asset.value?.availableCoinBalance) ?? 0)),
    ),
  }
}

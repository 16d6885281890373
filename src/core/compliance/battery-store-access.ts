import { detectPlatformRuntime } from '@/platform/bridge'
import { meUser } from '@/platform/me-record'
import { within } from '@/platform/within'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { fetchComplianceGates, getComplianceGates } from './compliance-gates'
import { batteryStoreComplianceBlock } from './compliance-rules'

export function isBatteryStoreAvailable(): boolean {
  return true
}

export function isNonIosPlatform(): boolean {
  return detectPlatformRuntime().platform !== 'ios'
}

export function isAndroidNativeShell(): boolean {
  const { nativeShell, platform } = detectPlatformRuntime()
  return nativeShell && platform === 'android'
}

/** A tap doesn't wait for longer; the store itself follows the rules once they are there. */
const RULES_MS = 3000

type Outcome = 'opened' | 'redirect_real_name' | 'blocked' | 'unavailable'

/** On iPhones whoever must still prove their age goes there first; the store shows a minor why it is closed. */
export async function openBatteryStoreWithCompliance(): Promise<Outcome> {
  if (!isBatteryStoreAvailable()) return 'unavailable'
  const { navigate, goBack, routeStack } = useShellNavigation()
  const block = isNonIosPlatform() ? null : batteryStoreComplianceBlock(meUser.value, await currentRules())
  if (block === 'unverified') {
    navigate('settings', 'RealNameVerification', { returnTo: 'battery_store' })
    return 'redirect_real_name'
  }
  const at = routeStack.value.findLastIndex(
    ({ appId, pageName }) => appId === 'settings' && pageName === 'BatteryStore',
  )
  const above = routeStack.value.slice(at + 1)
  // No second store above the first: both would deliver what is bought.
  if (at < 0 || above.some(({ appId }) => appId !== 'settings')) navigate('settings', 'BatteryStore')
  else if (above.length) goBack({ toRouteKey: routeStack.value[at]!.routeKey })
  return block ? 'blocked' : 'opened'
}

async function currentRules() {
  return (await within(fetchComplianceGates({ refresh: true }), RULES_MS, null)) ?? getComplianceGates()
}

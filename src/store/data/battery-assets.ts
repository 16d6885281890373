import { batteryStoreFetch } from './battery-store-http'

/** What the user owns. Numbers may come as texts, and any may be missing. */
export interface BatteryAssets {
  asset?: {
    availableCoinBalance?: number | string
    chatCoinBalance?: number | string
    voiceCardBalance?: number | string
    callDurationSeconds?: number | string
  }
  limitedReward?: { total?: number; expiringRemaining?: number; expireAt?: string | null }
}

export function getBatteryAssets(): Promise<BatteryAssets> {
  return batteryStoreFetch('/v1/battery-store/assets')
}

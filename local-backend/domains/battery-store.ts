import type { Backend, CreateDomain } from '../context'

interface BatteryAssets {
  asset: {
    availableCoinBalance: number
    chatCoinBalance: number
    voiceCardBalance: number
    callDurationSeconds: number
  }
  limitedReward: { total: number; expiringRemaining: number; expireAt: string | null }
  /** The batteries among those available that won't last. */
  limited: { amount: number; expireAt: string }[]
}

/** What a user owns in the battery store; changed in place, followed by `changed()`. */
export function batteryAssetsOf(backend: Backend, userId: string): BatteryAssets {
  const assets = (backend.state.slice<Record<string, BatteryAssets>>('batteryAssets', () => ({}))[userId] ??=
    {
      asset: { availableCoinBalance: 326, chatCoinBalance: 0, voiceCardBalance: 1, callDurationSeconds: 600 },
      limitedReward: { total: 0, expiringRemaining: 0, expireAt: null },
      limited: [],
    })
  countLimited(assets)
  return assets
}

/** Batteries that can be used for a day. */
export function giveLimitedBatteries(backend: Backend, userId: string, amount: number): void {
  const assets = batteryAssetsOf(backend, userId)
  assets.asset.availableCoinBalance += amount
  assets.limited.push({ amount, expireAt: new Date(Date.now() + 24 * 60 * 60 * 1000).toISOString() })
  countLimited(assets)
  backend.state.changed()
}

function countLimited(assets: BatteryAssets): void {
  const now = new Date().toISOString()
  const sum = (batteries: BatteryAssets['limited']) => batteries.reduce((all, { amount }) => all + amount, 0)
  const expired = (assets.limited ??= []).filter(({ expireAt }) => expireAt <= now)
  assets.asset.availableCoinBalance -= sum(expired)
  assets.limited = assets.limited.filter(({ expireAt }) => expireAt > now)
  const [next] = assets.limited
  assets.limitedReward = {
    total: sum(assets.limited),
    expiringRemaining: next?.amount ?? 0,
    expireAt: next?.expireAt ?? null,
  }
}

export const batteryStore: CreateDomain = (backend) => ({
  routes(app) {
    app.get('/v1/battery-store/assets', (context) => {
      const { asset, limitedReward } = batteryAssetsOf(backend, context.get('session').userId)
      return context.json({ asset, limitedReward })
    })
  },
})

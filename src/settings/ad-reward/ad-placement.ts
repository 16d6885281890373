/*
 * Turns the server's ad configuration, which arrives as unknown data, into checked values.
 * resolveAdPlacement and adsLeftToday look up the same entry of `placements` by its key, and both
 * give null when it is missing. adAmountText stands apart and words the reward of a session.
 */
import { textOf } from '@/platform/read-values'

type Fields = Record<string, unknown>

/** The one place in the phone that shows ads. */
export const AD_PLACEMENT_KEY = 'reward.chat_coin'

export interface AdPlacement {
  provider: string
  appId: string
  placementId: string
  rewardEnabled: boolean
  rewardAsset: string | null
  rewardAmount: number
  rewardExpireHours: number
  rewardLabel: string
}

const ASSET_WORDS = new Map([
  ['REWARD_COIN', '限时小电池'],
  ['CHAT_COIN', '聊天电池'],
  ['COIN', '普通电池'],
  ['CALL_DURATION', '秒'],
])

/**
 * Numeric text such as '3' counts as 3, and what can't be read becomes 0. Negative numbers pass
 * through, so callers have to test for a positive amount.
 */
export const amountOf = (value: unknown): number => Number(value) || 0

function placementIn(config: unknown): Fields | undefined {
  // Object() turns null and undefined into an empty object, so destructuring a missing
  // configuration doesn't throw.
  const { placements } = Object(config) as Fields
  if (!Array.isArray(placements)) return undefined
  return placements.map((each) => Object(each) as Fields).find(({ key }) => key === AD_PLACEMENT_KEY)
}

/** What the server's settings say of the ad; nothing while ads are off. */
export function resolveAdPlacement(config: unknown): AdPlacement | null {
  const { enabled, provider, appId } = Object(config) as Fields
  const placement = enabled === true ? placementIn(config) : undefined
  const placementId = textOf(placement?.placementId)
  if (!placement || !placementId) return null
  const asset = textOf(placement.rewardAsset)
  const amount = amountOf(placement.rewardAmount)
  const hours = amountOf(placement.rewardExpireHours)
  // Only REWARD_COIN needs positive hours. With an amount of 3 and 0 hours it is switched off,
  // while CHAT_COIN with the same numbers stays on.
  const expires = asset === 'REWARD_COIN'
  const rewardEnabled = placement.rewardEnabled === true && amount > 0 && (!expires || hours > 0)
  // A placement whose reward is off is still returned, with asset, amount and hours cleared, so
  // the ad itself can play.
  return {
    provider: textOf(provider),
    appId: textOf(appId),
    placementId,
    rewardEnabled,
    rewardAsset: rewardEnabled ? asset : null,
    rewardAmount: rewardEnabled ? amount : 0,
    rewardExpireHours: rewardEnabled && expires ? hours : 0,
    rewardLabel: textOf(placement.rewardLabel).trim(),
  }
}

/** How often the user may still watch today; null when the server doesn't say. */
export function adsLeftToday(config: unknown): number | null {
  const left = placementIn(config)?.remainToday
  return typeof left === 'number' && Number.isSafeInteger(left) && left >= 0 ? left : null
}

export interface AdSessionReward {
  rewardEnabled: boolean
  rewardAmount: number
  rewardAsset: string
  rewardLabel: string
}

/** As in "5 个限时小电池" or "300 秒". */
export function adAmountText({ rewardAmount, rewardAsset, rewardLabel }: AdSessionReward): string {
  if (rewardAsset === 'CALL_DURATION') return `${rewardAmount} 秒`
  // The label wins over the built-in word: 5 with ' 礼物 ' gives '5 个礼物'. An unknown asset without a
  // label leaves just the count and '个'.
  return `${rewardAmount} 个${rewardLabel.trim() || (ASSET_WORDS.get(rewardAsset) ?? '')}`
}

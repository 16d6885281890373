/*
 * Words the figures of a shop card, with an empty text where a value is missing and nothing can be
 * said.
 */
import { formatPriceCents } from '../data/price-text'
import type { TarvoShopCard } from '../data/tarvo-records'

export function minOrderText({ minOrderDisplayCents: least }: TarvoShopCard): string {
  if (least === 0) return '没有起送'
  return least === null || least === undefined ? '' : `起送 ${formatPriceCents(least)} Orvil`
}

/** In whole Orvil: who compares shops doesn't want decimals. */
export function roughFeeText({ deliveryFeeCents: fee }: TarvoShopCard): string {
  if (fee === 0) return '免配送费'
  if (!Number.isSafeInteger(fee) || fee! < 0) return ''
  // 250 cents become 3 and 249 become 2. The least is 1, because 30 cents would otherwise round to
  // 0 and look free.
  return `配送 约${Math.max(1, Math.floor((fee! + 50) / 100))}Orvil`
}

export function distanceText({ distanceKm }: TarvoShopCard): string {
  return typeof distanceKm === 'number' && Number.isFinite(distanceKm) ? `${distanceKm}km` : ''
}

/** One decimal, halves up. */
export const ratingText = (rating: number): string => (Math.round((rating + 1e-9) * 10) / 10).toFixed(1)

export function scoreText({ ratingAvg }: TarvoShopCard): string {
  return typeof ratingAvg === 'number' ? `${ratingText(ratingAvg)}分` : '暂无评分'
}

/*
 * Works out the figures of one shop's settle bar from its cart and its fees. Amounts are summed in
 * cents and turned into text only for the label and the hint.
 */
import { deliveryFeeText, formatPriceCents } from '../data/price-text'
import type { TarvoCartShop, TarvoShopCard } from '../data/tarvo-records'

type Fees = Pick<TarvoShopCard, 'deliveryFeeCents' | 'minOrderDisplayCents'>

export interface CartFigures {
  itemCount: number
  feeCents: number
  totalCents: number
  shortfallCents: number
  canSettle: boolean
  label: string
  hint: string
}

export const wholeFee = (fee: number | undefined): number =>
  Number.isSafeInteger(fee) && fee! > 0 ? fee! : 0

export const goodsCentsOf = (items: readonly { priceCents: number; quantity: number }[]): number =>
  items.reduce((sum, { priceCents, quantity }) => sum + priceCents * quantity, 0)

/** What the settle bar says of one shop's cart. */
export function cartFiguresOf(cart: TarvoCartShop | undefined, shop: Fees | null | undefined): CartFigures {
  const items = cart?.items ?? []
  const itemCount = items.reduce((sum, { quantity }) => sum + quantity, 0)
  const goods = goodsCentsOf(items)
  const feeCents = wholeFee(shop?.deliveryFeeCents)
  // Only the goods count towards the minimum, not the fee: goods of 1800 against 2000 leave 200
  // short, so the label asks for 2 more and settling is barred. An empty cart has no shortfall,
  // yet can't be settled either.
  const shortfallCents = itemCount > 0 ? Math.max(0, (shop?.minOrderDisplayCents ?? 0) - goods) : 0
  return {
    itemCount,
    feeCents,
    totalCents: itemCount > 0 ? goods + feeCents : 0,
    shortfallCents,
    canSettle: itemCount > 0 && shortfallCents === 0,
    label: shortfallCents > 0 ? `差${formatPriceCents(shortfallCents)}Orvil起送` : '去结算',
    hint: deliveryFeeText(shop?.deliveryFeeCents),
  }
}

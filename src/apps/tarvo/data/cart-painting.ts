/*
 * Computes what the cart looks like right after a tap, before the server has answered. The
 * functions are pure: they return new lists and leave the shops they were given unchanged.
 */
import type { TarvoCartItem, TarvoCartShop } from './tarvo-records'
import type { TarvoState } from './tarvo-state'

/** A line as the page knows it before the server has answered. */
export interface TarvoCartPaintInput {
  skuId: string
  quantity: number
  title?: string
  priceCents?: number
  shopId?: string
  shopName?: string
  deliveryEtaMinutes?: number | null
  coverUrl?: string | null
  stock?: number | null
}

/**
 * Counts pieces and not lines: two lines of 2 and 3 make 5.
 */
export const piecesIn = (shops: readonly TarvoCartShop[]): number =>
  shops.flatMap(({ items }) => items).reduce((sum, { quantity }) => sum + quantity, 0)

/**
 * A shop whose last line goes is dropped as well, so no empty shop stays in the cart.
 */
export function withoutSku(shops: readonly TarvoCartShop[], skuId: string): TarvoCartShop[] {
  return shops
    .map((shop) => ({ ...shop, items: shop.items.filter((item) => item.skuId !== skuId) }))
    .filter(({ items }) => items.length)
}

/** The cart with the line's new quantity; a line that isn't there yet needs its shop, title and price. */
export function withQuantity(
  { cartShops, shops: homeShops }: Pick<TarvoState, 'cartShops' | 'shops'>,
  input: TarvoCartPaintInput,
): TarvoCartShop[] {
  const { skuId, quantity, shopId, title, priceCents } = input
  const holder = cartShops.find(({ items }) => items.some((item) => item.skuId === skuId))
  if (holder) {
    // Only the first line with this sku takes the new quantity; further ones in the same shop keep
    // theirs.
    const first = holder.items.find((item) => item.skuId === skuId)
    const items = holder.items.map((item) => (item === first ? { ...item, quantity } : item))
    return cartShops.map((shop) => (shop === holder ? { ...shop, items } : shop))
  }
  // Too little is known to draw a new line, so the cart comes back as it was. A price of 0 is an
  // integer and passes.
  if (!shopId || !title || !Number.isInteger(priceCents)) return [...cartShops]

  // The sku stands in for the item id, which the caller's input doesn't carry.
  const line: TarvoCartItem = {
    itemId: skuId,
    skuId,
    title,
    quantity,
    priceCents: priceCents!,
    stock: input.stock ?? null,
    available: true,
    coverUrl: input.coverUrl ?? null,
  }
  if (cartShops.some((shop) => shop.shopId === shopId)) {
    return cartShops.map((shop) =>
      shop.shopId === shopId ? { ...shop, items: [...shop.items, line] } : shop,
    )
  }
  const card = homeShops?.find(({ id }) => id === shopId)
  // An empty name falls back to the shop's card, while for the delivery time only a missing value
  // does, so 0 is kept.
  const shop: TarvoCartShop = {
    shopId,
    shopName: input.shopName || card?.name || '',
    deliveryEtaMinutes: input.deliveryEtaMinutes ?? card?.deliveryEtaMinutes ?? null,
    items: [line],
  }
  return [...cartShops, shop]
}

/*
 * Finds shops, dishes and their buyable variants, and shapes shops and dishes for the client. Ids
 * are built from positions: shop id, dish index and variant index joined by dots, which lets
 * findSku rebuild a variant without a stored list. Reordering dishes or choices therefore changes
 * what ids in carts and past orders point to. Everything here only reads the tarvo slice.
 */
import type { Backend } from '../context'
import { ApiFailure } from '../http'
import { REVIEWS, SHOPS, type Dish, type Shop } from '../people/tarvo-shops'
import { tarvoIn } from './records'

/** Makes an address of the server whole; pictures are loaded by it. */
export type Address = (path: string) => string

/**
 * The price already includes the extras of the chosen options. A null stock means no limit.
 */
export interface Sku {
  id: string
  title: string
  priceCents: number
  stock: number | null
  specs: { groupName: string; label: string; sortOrder: number }[]
}

export interface MenuEntry {
  shop: Shop
  dish: Dish
  spuId: string
  sku: Sku
}

/** The street's, and those that opened for this user's wishes. */
export function shopsOf(backend: Backend, userId: string): Shop[] {
  const { wishes, wishedShops } = tarvoIn(backend)
  // flatMap makes a new array, so reversing it leaves the stored wishes in their order. The latest
  // entries in the list come first, ahead of the street.
  const own = wishes.flatMap((wish) =>
    wish.userId === userId && wish.phase === 'open' && wish.shopId ? (wishedShops[wish.shopId] ?? []) : [],
  )
  return [...own.reverse(), ...SHOPS]
}

/**
 * Hands out the same shop objects as shopsOf, which basketOf relies on when it looks for a shop
 * with includes.
 */
export function openShopsOf(backend: Backend, userId: string): Shop[] {
  const blocked = tarvoIn(backend).blocked[userId] ?? []
  return shopsOf(backend, userId).filter(({ id }) => !blocked.includes(id))
}

/**
 * Not bound to a user, unlike shopOf, so an order can name its shop whoever wished for it, blocked
 * or not.
 */
export function findShop(backend: Backend, id: string): Shop | null {
  return tarvoIn(backend).wishedShops[id] ?? SHOPS.find((shop) => shop.id === id) ?? null
}

export function shopOf(backend: Backend, userId: string, id: string): Shop {
  const shop = shopsOf(backend, userId).find((each) => each.id === id)
  if (!shop) throw new ApiFailure(404, 'tarvo_shop_not_found')
  return shop
}

/** Every combination of a dish's choices. */
export function skusOf({ title, priceCents, stock, choices = [] }: Dish, spuId: string): Sku[] {
  // Starts with the bare dish and multiplies it by each group, the last group changing fastest. A
  // dish of 2000 with sizes +0 and +300 and spices +0 and +100 gives 2000, 2100, 2300 and 2400,
  // with indexes 0 to 3. Without choices the one bare entry remains, and each variant carries the
  // full stock of the dish.
  let found: Omit<Sku, 'id' | 'title'>[] = [{ priceCents, stock: stock ?? null, specs: [] }]
  choices.forEach(([groupName, ...options], sortOrder) => {
    found = found.flatMap((sku) =>
      options.map(([label, extra]) => ({
        ...sku,
        priceCents: sku.priceCents + extra,
        specs: [...sku.specs, { groupName, label, sortOrder }],
      })),
    )
  })
  return found.map((sku, at) => ({
    ...sku,
    id: `${spuId}.${at}`,
    title: sku.specs.length ? `${title}（${sku.specs.map(({ label }) => label).join('·')}）` : title,
  }))
}

export const spuIdOf = ({ id }: Shop, at: number): string => `${id}.${at}`

/**
 * Only the first three parts of the id are read, so a shop id must not contain a dot. An absent
 * index becomes NaN, finds nothing and ends in null.
 */
export function findSku(backend: Backend, skuId: string): MenuEntry | null {
  const [shopId = '', dishAt, skuAt] = skuId.split('.')
  const shop = findShop(backend, shopId)
  const dish = shop?.dishes[Number(dishAt)]
  if (!shop || !dish) return null
  const spuId = spuIdOf(shop, Number(dishAt))
  const sku = skusOf(dish, spuId)[Number(skuAt)]
  return sku ? { shop, dish, spuId, sku } : null
}

export const dishPicture = (spuId: string, address: Address): string =>
  address(`/media/tarvo/dishes/${spuId}.svg`)
export const shopPicture = (shopId: string, address: Address): string =>
  address(`/media/tarvo/shops/${shopId}.svg`)

export function shopToWire(backend: Backend, shop: Shop, address: Address): Record<string, unknown> {
  const own = tarvoIn(backend).reviews.filter(({ shopId }) => shopId === shop.id)
  const count = REVIEWS.length + own.length
  // The built-in average weighs as much as REVIEWS.length reviews. With 10 of them at 4.8 and one
  // new rating of 3, the result is 51 / 11, about 4.64. Shops with a wish- id start from nothing
  // and show null until their first review.
  const stars = own.reduce((sum, { rating }) => sum + rating, shop.ratingAvg * REVIEWS.length)
  const isNew = shop.id.startsWith('wish-')
  return {
    id: shop.id,
    name: shop.name,
    avatarUrl: shopPicture(shop.id, address),
    badge: shop.badge ?? null,
    monthlySales: shop.dishes.reduce((sum, { monthlySales }) => sum + monthlySales, 0),
    dineIn: shop.dineIn === true,
    minOrderDisplayCents: shop.minOrderCents,
    deliveryFeeCents: shop.deliveryFeeCents,
    distanceKm: shop.distanceKm,
    deliveryEtaMinutes: shop.etaMinutes,
    ratingAvg: isNew ? (own.length ? average(own.map(({ rating }) => rating)) : null) : stars / count,
    reviewCount: isNew ? own.length : count,
    slogan: shop.slogan,
    serviceNotice: shop.serviceNotice,
  }
}

const average = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

export function dishesToWire(shop: Shop, address: Address): Record<string, unknown>[] {
  // The index becomes part of the spuId, so filtering or sorting the dishes before this map would
  // give them the wrong ids.
  return shop.dishes.map((dish, at) => {
    const spuId = spuIdOf(shop, at)
    const { title, tags = [], monthlySales, priceCents, listPriceCents } = dish
    return {
      spuId,
      title,
      coverUrl: dishPicture(spuId, address),
      tags,
      monthlySales,
      priceCents,
      listPriceCents,
      skus: skusOf(dish, spuId),
    }
  })
}

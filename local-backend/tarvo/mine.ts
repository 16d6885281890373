/*
 * Works out a shopper's statistics from the stored orders on each call and saves nothing.
 * Cancelled orders are left out, and there is no cut by date, so older orders count too. Most
 * figures rest on what the shopper bought; orders that others bought for them serve only to find
 * the top giver. Rankings come from countBy, and the wished shops add invented sales from salesOf
 * to the real ones.
 */
import type { Backend } from '../context'
import { findCharacter, type CharacterRecord } from '../domains/characters'
import { dishPicture, findShop, shopPicture, type Address } from './menu'
import { ordersOf, tarvoIn, type StoredOrder } from './records'

const DAY_MS = 24 * 60 * 60_000

/** How often each key occurs, the most frequent first. */
function countBy<Item>(
  items: Item[],
  keyOf: (item: Item) => string,
  weightOf: (item: Item) => number = () => 1,
): [key: string, count: number][] {
  const counts = new Map<string, number>()
  for (const item of items) counts.set(keyOf(item), (counts.get(keyOf(item)) ?? 0) + weightOf(item))
  // The sort is stable and the map keeps the order of first sight, so on a tie the key seen first
  // wins. With orders newest first, that is the one from the more recent order.
  return [...counts].sort((a, b) => b[1] - a[1])
}

/** The shopper's year on the street, in their own time zone. */
export function mineOf(backend: Backend, shopper: CharacterRecord, timeZone: string, address: Address) {
  const orders = ordersOf(backend, shopper).filter(({ status }) => status !== 'cancelled')
  const bought = orders.filter(({ buyerId }) => buyerId === shopper.id)
  const dayOf = ({ createdAt }: StoredOrder) => localDay(createdAt, timeZone)
  const hourOf = ({ createdAt }: StoredOrder) => localHour(createdAt, timeZone)
  // ordersOf gives the newest first, so the last entry is the earliest purchase, and undefined if
  // nothing was bought.
  const first = bought.at(-1)
  const [busiest] = countBy(bought, dayOf)
  // Gives null both for an empty ranking and for a character that can't be found. The shopper can
  // be their own top receiver, which self marks.
  const person = (entry: [string, number] | undefined) => {
    const character = entry && findCharacter(backend, entry[0])
    if (!character) return null
    const { id: characterId, displayName: name, avatarUrl } = character
    return {
      characterId,
      name,
      avatarUrl: avatarUrl && address(avatarUrl),
      count: entry[1],
      self: characterId === shopper.id,
    }
  }
  // Cuts the variant off the sku id and counts pieces, not orders: two of x.2.0 and one of x.2.1
  // make 3 for x.2. A dish that is no longer found keeps its row with an empty name.
  const dishes = (from: StoredOrder[]) =>
    countBy(
      from.flatMap(({ items }) => items),
      ({ skuId }) => skuId.split('.').slice(0, 2).join('.'),
      ({ quantity }) => quantity,
    ).map(([spuId, count]) => {
      const [shopId = '', at] = spuId.split('.')
      const name = findShop(backend, shopId)?.dishes[Number(at)]?.title ?? ''
      return { name, imageUrl: dishPicture(spuId, address), count }
    })
  // Wishes belong to the user, not to the character shopping, so all characters of one user see
  // the same wished shops.
  const wishedShops = tarvoIn(backend)
    .wishes.filter((wish) => wish.userId === shopper.ownerUserId && wish.phase === 'open')
    .flatMap(({ shopId, bossName, createdAt }) => {
      const shop = shopId && findShop(backend, shopId)
      if (!shop) return []
      // Takes the orders of any buyer at this shop, since here the user looks at it as its owner
      // would.
      const own = tarvoIn(backend).orders.filter(
        (order) => order.shopId === shopId && order.status !== 'cancelled',
      )
      return [
        {
          shopId,
          name: shop.name,
          avatarUrl: shopPicture(shopId, address),
          ...salesOf(own, shopId, createdAt),
          bossName,
        },
      ]
    })
    .sort((a, b) => b.acceptedCount - a.acceptedCount)
  // Days are full spans of 24 hours plus one, not calendar days: a first order 30 hours ago gives
  // 2, one from an hour ago gives 1.
  return {
    days: first ? Math.floor((Date.now() - Date.parse(first.createdAt)) / DAY_MS) + 1 : 0,
    firstOn: first ? dayOf(first) : null,
    orderCount: bought.length,
    spentCents: spent(bought),
    busiestDay: busiest?.[0] ?? null,
    busiestDayCount: busiest?.[1] ?? 0,
    topReceiver: person(countBy(bought, ({ receiverId }) => receiverId)[0]),
    topGiver: person(
      countBy(
        orders.filter(({ buyerId }) => buyerId !== shopper.id),
        ({ buyerId }) => buyerId,
      )[0],
    ),
    topShops: countBy(bought, ({ shopId }) => shopId).map(([shopId, orderCount]) => ({
      shopId,
      name: findShop(backend, shopId)?.name ?? '',
      avatarUrl: shopPicture(shopId, address),
      orderCount,
    })),
    wishedShops,
    wishedOrderCount: wishedShops.reduce((sum, { acceptedCount }) => sum + acceptedCount, 0),
    wishedEarnedCents: wishedShops.reduce((sum, { earnedCents }) => sum + earnedCents, 0),
    shopKinds: new Set(bought.map(({ shopId }) => shopId)).size,
    dishKinds: dishes(bought).length,
    topDishes: dishes(bought),
    topNightDishes: dishes(bought.filter((order) => hourOf(order) < 6)),
    hours: countBy(bought, (order) => String(hourOf(order))).map(([hour, count]) => ({
      hour: Number(hour),
      count,
    })),
    topWishedShop: wishedShops[0] ?? null,
  }
}

/** The whole street eats at a shop, not only the one who wished for it. */
function salesOf(own: StoredOrder[], shopId: string, since: string) {
  // The invented customers depend only on the shop id and its age, so the figures stay put between
  // calls and grow daily. An id ending in "5" has liked 1; after 10 days that makes 2 + 1 + 10 * 4
  // = 43 orders at 2050 cents, or 88150 on top of the real ones.
  const liked = shopId.charCodeAt(shopId.length - 1) % 4
  const days = Math.floor((Date.now() - Date.parse(since)) / DAY_MS)
  const byOthers = 2 + liked + days * (3 + liked)
  return { acceptedCount: own.length + byOthers, earnedCents: spent(own) + byOthers * (1800 + liked * 250) }
}

/**
 * Includes the delivery fees, which are part of amountCents.
 */
const spent = (orders: StoredOrder[]) => orders.reduce((sum, { amountCents }) => sum + amountCents, 0)

function localDay(time: string, timeZone: string): string {
  // The Swedish locale writes dates as YYYY-MM-DD, which serves as the key for counting days and
  // as the value sent out.
  return new Date(time).toLocaleDateString('sv-SE', { timeZone })
}

/**
 * Midnight can be written as "24" with hour12 off; the remainder makes it 0, so that it counts as
 * night in the hour < 6 test.
 */
function localHour(time: string, timeZone: string): number {
  return (
    Number(
      new Date(time).toLocaleTimeString('en-GB', { timeZone, hour: '2-digit', hour12: false }).slice(0, 2),
    ) % 24
  )
}

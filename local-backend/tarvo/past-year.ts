/*
 * Fills the tarvo slice with finished orders and granted wishes dated in the past. The orders are
 * written straight into the slice instead of through placeOrder, so no money moves and followOrder
 * is not called. Shop, dish, hour and quantity follow from the index by remainders, which makes
 * the mix repeatable for the same count.
 */
import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import type { CharacterRecord } from '../domains/characters'
import { skusOf, spuIdOf } from './menu'
import { SHOPS } from '../people/tarvo-shops'
import { tarvoIn } from './records'
import { addPastWish } from './wishes'

const DAY_MS = 86_400_000
const HOURS = [12, 12, 18, 19, 12, 1, 8, 18, 0, 12]
/** Some shops are visited more often than others. */
const HABIT = [0, 1, 0, 3, 2, 0, 4, 1, 5, 0, 6, 0, 7, 2, 1, 0, 3]
/**
 * Orders 20 to 23 all take the day of order 20, which gives a busiest day; to is exclusive.
 */
const BUSY_DAY = { from: 20, to: 24 }
const WISHES = ['想吃一口外婆做的甜汤', '加班后想吃辣的']

/** A year of meals as if they had been eaten: mostly for oneself, some for friends, some from them, and two wishes come true. */
export function fillYear(
  backend: Backend,
  eater: CharacterRecord,
  friends: CharacterRecord[],
  count: number,
): void {
  const past = Array.from({ length: count }, (_, at) => {
    const shop = SHOPS[HABIT[at % HABIT.length]!]!
    const dishAt = (at * 3) % Math.min(shop.dishes.length, 4)
    const [sku] = skusOf(shop.dishes[dishAt]!, spuIdOf(shop, dishAt))
    // The lower bound of 1 avoids a remainder by zero. Without friends this is undefined, and the
    // eater both buys and receives.
    const friend = friends[at % Math.max(1, friends.length)]
    const quantity = 1 + (at % 3 === 0 ? 1 : 0)
    const dayAt = at >= BUSY_DAY.from && at < BUSY_DAY.to ? BUSY_DAY.from : at
    // Spreads the orders from oldest to newest: with a count of 100, the first lies 341 days back
    // and the last 4. The + 1 keeps them at least a day back, so setting the hour can't move one
    // into the future.
    const day = new Date(Date.now() - Math.floor(((count - dayAt) / count) * 340 + 1) * DAY_MS)
    day.setHours(HOURS[at % HOURS.length]!, (at * 7) % 60)
    const time = day.toISOString()
    return {
      id: randomUUID(),
      orderNo: String(10 ** 15 + at * 7919),
      userId: eater.ownerUserId,
      buyerId: (at % 7 === 3 && friend ? friend : eater).id,
      receiverId: (at % 5 === 4 && friend ? friend : eater).id,
      shopId: shop.id,
      items: [{ skuId: sku!.id, title: sku!.title, quantity, priceCents: sku!.priceCents }],
      feeCents: shop.deliveryFeeCents,
      amountCents: sku!.priceCents * quantity + shop.deliveryFeeCents,
      remark: '',
      createdAt: time,
      etaMinutes: shop.etaMinutes,
      status: 'completed' as const,
      statusChangedAt: time,
      riderName: '小马',
      sharedAt: null,
      receivedAt: time,
      threads: {},
    }
  })
  const state = tarvoIn(backend)
  // Past orders go in front because the list runs from oldest to newest.
  state.orders = [...past, ...state.orders]
  WISHES.forEach((words, at) => {
    // The wishes lie 40 and 90 days back.
    const since = new Date(Date.now() - (40 + at * 50) * DAY_MS).toISOString()
    addPastWish(backend, eater.ownerUserId, words, since)
  })
  backend.state.changed()
}

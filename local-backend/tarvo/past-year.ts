import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import type { CharacterRecord } from '../domains/characters'
import { skusOf, spuIdOf } from './menu'
import { SHOPS } from '../people/tarvo-shops'
import { tarvoIn } from './records'

const DAY_MS = 86_400_000
const HOURS = [12, 12, 18, 19, 12, 1, 8, 18, 0, 12]

/** A year of meals as if they had been eaten: mostly for oneself, some for friends, some from them. */
export function fillYear(
  backend: Backend,
  eater: CharacterRecord,
  friends: CharacterRecord[],
  count: number,
): void {
  const past = Array.from({ length: count }, (_, at) => {
    // The first shops and dishes come up more often than the others.
    const shop = SHOPS[(at * at) % Math.min(SHOPS.length, 5)]!
    const dishAt = (at * 3) % Math.min(shop.dishes.length, 4)
    const [sku] = skusOf(shop.dishes[dishAt]!, spuIdOf(shop, dishAt))
    const friend = friends[at % Math.max(1, friends.length)]
    const quantity = 1 + (at % 3 === 0 ? 1 : 0)
    const day = new Date(Date.now() - Math.floor(((count - at) / count) * 340 + 1) * DAY_MS)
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
  state.orders = [...past, ...state.orders]
  backend.state.changed()
}

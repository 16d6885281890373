/*
 * Turns carts into paid orders and takes orders back. checkout runs its own checks first, then
 * makes one debit for all shops, clears their cart lines and calls placeOrder once per basket.
 * placeOrder itself neither checks nor charges, so whoever calls it directly answers for both.
 * cancelOrder credits the full amount as long as the rider hasn't left.
 */
import { randomInt, randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import type { CharacterRecord } from '../domains/characters'
import { findCharacter } from '../domains/characters'
import { areFriends } from '../domains/friends'
import { ApiFailure, text } from '../http'
import { RIDERS, type Shop } from '../people/tarvo-shops'
import { moveMoney, requireOpenCard } from '../wallet/ledger'
import { cartOf, takeFromCart } from './cart'
import { followOrder } from './delivery'
import { findSku, openShopsOf, shopOf } from './menu'
import { tarvoIn, type StoredOrder } from './records'

const LONGEST_REMARK = 50

/**
 * goods is the sum of the items without the delivery fee, which placeOrder adds.
 */
interface Basket {
  shop: Shop
  items: StoredOrder['items']
  goods: number
}

/** Pays for the cart of one or more shops; everything is checked before the first cent moves. */
export function checkout(
  backend: Backend,
  buyer: CharacterRecord,
  payload: Record<string, unknown>,
): StoredOrder[] {
  const userId = buyer.ownerUserId
  const asked = Array.isArray(payload.shopIds) ? payload.shopIds : [payload.shopId]
  // Duplicates must go: a shop named twice would have the same cart lines charged and ordered
  // twice.
  const shopIds = [...new Set(asked.map(text).filter(Boolean))]
  if (!shopIds.length) throw new ApiFailure(400, 'tarvo_shop_id_invalid')
  const remark = text(payload.remark)
  if (remark.length > LONGEST_REMARK) throw new ApiFailure(400, 'tarvo_order_remark_too_long')
  const receiver = receiverOf(backend, buyer, payload.recipientCharacterId)
  // One unusable basket throws and stops the whole checkout, the other shops included.
  const baskets = shopIds.map((id) => basketOf(backend, userId, id))
  const [first] = baskets
  const { deliveryFeeCents } = payload
  // Refuses a fee that differs from the shop's current one. It is compared only for a single shop,
  // and a payload without a fee passes.
  if (
    baskets.length === 1 &&
    deliveryFeeCents !== undefined &&
    deliveryFeeCents !== first?.shop.deliveryFeeCents
  ) {
    throw new ApiFailure(409, 'tarvo_delivery_fee_mismatch')
  }

  requireOpenCard(backend, userId)
  // One movement covers all baskets: 3000 + 300 and 2000 + 200 make a debit of 5500. If it throws,
  // the cart is still full and no order exists.
  moveMoney(backend, userId, {
    title: `${first?.shop.name ?? ''}${baskets.length > 1 ? '等' : ''}`,
    direction: 'debit',
    amount: baskets.reduce((sum, { goods, shop }) => sum + goods + shop.deliveryFeeCents, 0),
    sourceType: 'tarvo_order',
    sourceIconType: 'tarvo',
  })
  takeFromCart(backend, userId, (skuId) => shopIds.includes(skuId.split('.')[0] ?? ''))
  return baskets.map((basket) => placeOrder(backend, basket, { buyer, receiver, remark }))
}

/**
 * Without a recipient the buyer eats. Otherwise the receiver must belong to the same user, not be
 * deleted and be a friend of the buyer.
 */
function receiverOf(backend: Backend, buyer: CharacterRecord, asked: unknown): CharacterRecord {
  if (!text(asked)) return buyer
  const receiver = findCharacter(backend, text(asked))
  if (!receiver || receiver.ownerUserId !== buyer.ownerUserId || receiver.deletedAt) {
    throw new ApiFailure(400, 'tarvo_gift_recipient_invalid')
  }
  if (!areFriends(backend, buyer.virtualAccountId, receiver.virtualAccountId)) {
    throw new ApiFailure(403, 'tarvo_gift_not_friend')
  }
  return receiver
}

function basketOf(backend: Backend, userId: string, shopId: string): Basket {
  const shop = shopOf(backend, userId, shopId)
  // shopOf also finds blocked shops, so that a blocked one answers 403 here instead of 404.
  if (!openShopsOf(backend, userId).includes(shop)) throw new ApiFailure(403, 'tarvo_shop_blocked')
  // The dot in the prefix keeps shop-1 from taking the lines of shop-10. The cart holds only ids
  // and quantities, so title, price and stock come from the menu as it is now.
  const items = cartOf(backend, userId)
    .filter(({ skuId }) => skuId.startsWith(`${shopId}.`))
    .map(({ skuId, quantity }) => {
      const found = findSku(backend, skuId)
      if (!found) throw new ApiFailure(409, 'tarvo_cart_item_unavailable')
      const { title, priceCents, stock } = found.sku
      if (stock !== null && quantity > stock) throw new ApiFailure(409, 'tarvo_stock_insufficient')
      return { skuId, title, quantity, priceCents }
    })
  const goods = items.reduce((sum, { priceCents, quantity }) => sum + priceCents * quantity, 0)
  // Tested before the minimum order, so an empty basket is reported as unavailable and not as too
  // small.
  if (!items.length) throw new ApiFailure(409, 'tarvo_cart_item_unavailable')
  if (goods < shop.minOrderCents) throw new ApiFailure(409, 'tarvo_below_min_order')
  return { shop, items, goods }
}

export function placeOrder(
  backend: Backend,
  { shop, items, goods }: Basket,
  {
    buyer,
    receiver,
    ...remarks
  }: { buyer: CharacterRecord; receiver: CharacterRecord; remark: string; remarkZh?: string },
): StoredOrder {
  const now = new Date().toISOString()
  // orderNo is a string because it may start with zeros. Title and price are kept in the items, so
  // later menu changes don't alter the order.
  const order: StoredOrder = {
    id: randomUUID(),
    orderNo: Array.from({ length: 16 }, () => randomInt(10)).join(''),
    userId: buyer.ownerUserId,
    buyerId: buyer.id,
    receiverId: receiver.id,
    shopId: shop.id,
    items,
    feeCents: shop.deliveryFeeCents,
    amountCents: goods + shop.deliveryFeeCents,
    ...remarks,
    createdAt: now,
    etaMinutes: shop.etaMinutes,
    status: 'paid',
    statusChangedAt: now,
    riderName: RIDERS[randomInt(RIDERS.length)]!,
    sharedAt: null,
    receivedAt: null,
    threads: {},
  }
  // Must be added at the end, since ordersOf reverses the list to get the newest first.
  tarvoIn(backend).orders.push(order)
  backend.state.changed()
  followOrder(backend, order)
  return order
}

export function cancelOrder(backend: Backend, order: StoredOrder): void {
  // A second cancel returns quietly, and the status changes before the credit, so the same order
  // isn't refunded twice.
  if (order.status === 'cancelled') return
  if (order.status !== 'paid' && order.status !== 'accepted') {
    throw new ApiFailure(409, 'tarvo_order_not_cancellable', '骑手已经出发，不能取消了')
  }
  order.status = 'cancelled'
  order.statusChangedAt = new Date().toISOString()
  moveMoney(backend, order.userId, {
    title: '外卖退款',
    direction: 'credit',
    amount: order.amountCents,
    sourceType: 'tarvo_refund',
    sourceIconType: 'tarvo',
  })
}

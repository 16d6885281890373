/*
 * Builds the view of an order for one viewer: its data, wording, allowed actions and the timing of
 * its progress. orderToWire gathers the parts, while presentationOf decides by status and by
 * whether the viewer bought the order, receives it or both. Nothing is written to the order, but
 * the result also depends on the clock. dishesIn and shareLineOf supply the wording for chat
 * messages too.
 */
import type { Backend } from '../context'
import { findCharacter, type CharacterRecord } from '../domains/characters'
import { userTimeZone } from '../domains/user-settings'
import { ARRIVAL_CAPTIONS } from '../people/tarvo-shops'
import { ACCEPT_MS, approachMinutes } from './delivery'
import { dishPicture, findShop, shopPicture, type Address } from './menu'
import { tarvoIn, type StoredOrder, type ThreadRole } from './records'

/**
 * No translating happens here: remarkZh is stored with the order and only held back as pending for
 * this long after createdAt.
 */
const TRANSLATING_MS = 4000

/**
 * Without a style, actionOf fills in plain.
 */
type Action = [id: string, label: string, style?: string]

/** The order as somebody who bought it or gets it sees it, with its words and what can be done. */
export function orderToWire(backend: Backend, order: StoredOrder, viewer: CharacterRecord, address: Address) {
  const { id, orderNo, status, statusChangedAt, createdAt, etaMinutes, shopId, items, amountCents } = order
  const shop = findShop(backend, shopId)
  const buyer = findCharacter(backend, order.buyerId)
  const receiver = findCharacter(backend, order.receiverId)
  const isGift = order.buyerId !== order.receiverId
  // Pictures belong to the dish, so the variant is cut from the id: x.2.1 shows the picture of
  // x.2.
  const lines = items.map((item) => ({
    ...item,
    id: item.skuId,
    coverUrl: dishPicture(item.skuId.split('.').slice(0, 2).join('.'), address),
  }))
  // The remark has a different key for the buyer than for the receiver, and only the receiver gets
  // its translation. The rider is drawn when the order is placed but stays hidden until a shop has
  // accepted. The caption follows the last digit of orderNo, so it is the same on each call: with
  // 4 captions, digit 7 picks index 3.
  return {
    id,
    orderNo,
    status,
    statusChangedAt,
    createdAt,
    paidAt: createdAt,
    etaMinutes,
    shopId,
    shopName: shop?.name ?? '',
    shopAvatarUrl: shopPicture(shopId, address),
    ...(status !== 'paid' && status !== 'cancelled' && { riderName: order.riderName }),
    buyerName: buyer?.displayName,
    buyerCharacterId: order.buyerId,
    ...(isGift && {
      receiverCharacterId: order.receiverId,
      giftRecipientName: receiver?.displayName,
      shareLine: shareLineOf(backend, order),
    }),
    ...(order.buyerId === viewer.id
      ? { buyerRemark: order.remark }
      : { takeoutRemark: order.remark, ...(order.remarkZh && translationOf(order)) }),
    merchantUnread: unreadOf(order, 'merchant', viewer),
    riderUnread: unreadOf(order, 'rider', viewer),
    items: lines,
    previewItems: lines.slice(0, 4).map(({ title, coverUrl }) => ({ title, coverUrl })),
    itemCount: items.reduce((sum, { quantity }) => sum + quantity, 0),
    amountCents,
    deliveryFeeCents: order.feeCents,
    arrivalCaption: ARRIVAL_CAPTIONS[Number(orderNo.at(-1)) % ARRIVAL_CAPTIONS.length],
    presentation: presentationOf(backend, order, viewer, { shop: shop?.name ?? '', receiver, isGift }),
    progress: progressOf(order, shop?.name ?? ''),
  }
}

const translationOf = ({ remarkZh, createdAt }: StoredOrder) =>
  Date.now() - Date.parse(createdAt) < TRANSLATING_MS
    ? { takeoutRemarkZhStatus: 'pending' }
    : { takeoutRemarkZh: remarkZh, takeoutRemarkZhStatus: 'succeeded' }

/**
 * Counts from the order, not from the rider's departure: ordered at 12:10 with 35 minutes gives
 * 12:45.
 */
function promisedTime({ createdAt, etaMinutes }: StoredOrder, timeZone: string): string {
  const arrival = Date.parse(createdAt) + etaMinutes * 60_000
  return new Date(arrival).toLocaleTimeString('zh-CN', {
    timeZone,
    hour: '2-digit',
    minute: '2-digit',
    hour12: false,
  })
}

/**
 * Drops the choices that skusOf put in full-width brackets, so 牛肉面（大份·微辣） becomes 牛肉面. The 等
 * depends on the number of entries, not pieces: three of one dish get none.
 */
export const dishesIn = ({ items }: StoredOrder): string =>
  `${items[0]?.title.replace(/（.*）$/, '') ?? '外卖'}${items.length > 1 ? '等' : ''}`

export function shareLineOf(backend: Backend, order: StoredOrder): string {
  return `给你点了${findShop(backend, order.shopId)?.name ?? ''}的${dishesIn(order)}`
}

/**
 * Only the buyer talks with shop and rider, so any other viewer gets 0, as does a thread not yet
 * begun.
 */
export function unreadOf(order: StoredOrder, role: ThreadRole, viewer: CharacterRecord): number {
  if (order.buyerId !== viewer.id) return 0
  return (order.threads[role] ?? []).filter(({ sender, read }) => sender !== 'buyer' && !read).length
}

function presentationOf(
  backend: Backend,
  order: StoredOrder,
  viewer: CharacterRecord,
  { shop, receiver, isGift }: { shop: string; receiver: CharacterRecord | null; isGift: boolean },
) {
  const { status, riderName, receivedAt, sharedAt } = order
  const isBuyer = order.buyerId === viewer.id
  const isReceiver = order.receiverId === viewer.id
  const isReviewed = tarvoIn(backend).reviews.some(({ orderId }) => orderId === order.id)
  const whose = isGift && isBuyer ? `${receiver?.displayName ?? '对方'}的` : '你的'

  // All entries are built before the status picks one, so each must cope with a receiver that
  // wasn't found. For completed, the receiver's case comes first: somebody who bought for
  // themselves is asked to fetch the food until they confirm it.
  const words = {
    paid: ['等待商家接单', `${shop}马上就会看到这张单子`, '等待接单'],
    accepted: ['商家正在备餐', `骑手${riderName}正往店里赶`, '备餐中'],
    delivering: ['骑手正在送货', `${riderName}带着${whose}外卖出发了`, '配送中'],
    completed:
      isReceiver && !receivedAt
        ? ['外卖已送达', '趁热下来取，吃完记得说一声', '已送达']
        : [
            '订单已完成',
            isGift && isBuyer ? `已经送到${receiver?.displayName ?? '对方'}手里` : '吃得开心',
            '已完成',
          ],
    cancelled: ['订单已取消', 'Orvil已退回原账户', '已取消'],
  }[status]

  // Receipt needs an empty receivedAt and review a filled one, so the two are never offered
  // together. For a gift, the buyer can review only once the receiver has it.
  const mayReceive: Action[] =
    status === 'completed' && isReceiver && !receivedAt ? [['receipt', '确认收货', 'solid']] : []
  const mayReview: Action[] =
    status === 'completed' && receivedAt && isBuyer && !isReviewed ? [['review', '去评价', 'solid']] : []
  // Offered until sharedAt is set, even after the delivery.
  const mayShare: Action[] =
    isGift && isBuyer && !sharedAt && status !== 'cancelled' ? [['share', '告诉 TA', 'solid']] : []
  const mayTalk: Action[] =
    isBuyer && status !== 'cancelled'
      ? [['merchant', '联系商家'], ...(status === 'paid' ? [] : [['rider', '联系骑手'] as Action])]
      : []
  // Must match the statuses that cancelOrder accepts, or the button would lead to a 409.
  const mayCancel: Action[] =
    isBuyer && (status === 'paid' || status === 'accepted') ? [['cancel', '取消订单']] : []

  // The list shows fewer actions than the detail page: talking and cancelling are left out. A
  // completed order stays live in the list as long as this viewer still has to confirm it.
  return {
    title: words[0],
    ...(status === 'delivering' && {
      titleSuffix: `${promisedTime(order, userTimeZone(backend, order.userId))} 前到`,
    }),
    subtitle: words[1],
    pinTitle: words[0],
    actions: [...mayShare, ...mayTalk, ...mayReceive, ...mayReview, ...mayCancel].map(actionOf),
    ...(isGift && { listTag: isBuyer ? `送给${receiver?.displayName ?? ''}` : '收到的礼物' }),
    listStatus: words[2],
    listTone:
      status === 'cancelled' ? 'off' : status === 'completed' && !mayReceive.length ? 'plain' : 'live',
    listActions: [...mayShare, ...mayReceive, ...mayReview].map(actionOf),
  }
}

const actionOf = ([id, label, style = 'plain']: Action) => ({ id, label, style })

function progressOf({ createdAt, etaMinutes, riderName }: StoredOrder, shop: string) {
  // The three spans add up to the promised time: 30 minutes with 10 seconds to accept and 600 to
  // prepare leave 1190 for the ride. If the first two already exceed it, the ride is 0 rather than
  // negative.
  const acceptSeconds = ACCEPT_MS / 1000
  const prepSeconds = Math.round(approachMinutes(etaMinutes) * 60)
  return {
    paidAt: createdAt,
    acceptSeconds,
    prepSeconds,
    rideSeconds: Math.max(0, etaMinutes * 60 - acceptSeconds - prepSeconds),
    preparingTitle: `${shop}正在备餐`,
    paidSubtitle: '等待商家接单',
    acceptedSubtitle: `骑手${riderName}正往店里赶`,
    deliveringSubtitle: `${riderName}在路上了`,
    deliveredTitle: '外卖已送达',
    deliveredSubtitle: '趁热下来取',
    compactPreparing: '备餐',
    compactDelivering: '配送',
    compactDelivered: '已送达',
    detailAction: '查看订单',
  }
}

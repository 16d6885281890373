import { randomBytes, randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { ApiFailure, text } from '../http'
import { giveAsset } from './assets'
import { allPacks, campaignsOf, SHELF, type Pack } from './shelf'

export interface StoredOrder {
  orderNo: string
  userId: string
  bundleId: string
  productId: string
  purchaseCampaignProductId?: string
  paymentChannel: 'APPLE_IAP' | 'WECHAT' | 'ALIPAY'
  scene: 'APP' | 'H5'
  status: 'CREATED' | 'PAID' | 'CANCELLED'
  totalAmount: number
  currency: 'CNY'
  createTime: string
  paidTime: string | null
  /** Under which the pay app or the App Store knows the order. */
  reference: string
}

const ordersIn = (backend: Backend) =>
  backend.state.slice<Record<string, StoredOrder>>('batteryOrders', () => ({}))

/** The newest first. */
export function ordersOf(backend: Backend, userId: string): StoredOrder[] {
  return Object.values(ordersIn(backend))
    .filter((order) => order.userId === userId)
    .toReversed()
}

export function ownOrder(backend: Backend, userId: string, orderNo: unknown): StoredOrder {
  const order = ordersOf(backend, userId).find((each) => each.orderNo === orderNo)
  if (!order) throw new ApiFailure(404, 'order_not_found')
  return order
}

export function orderByReference(backend: Backend, reference: string): StoredOrder | undefined {
  return Object.values(ordersIn(backend)).find((order) => reference !== '' && order.reference === reference)
}

export const packOf = ({ bundleId }: StoredOrder): Pack =>
  allPacks().find((pack) => pack.bundleId === bundleId)!

export function createOrder(backend: Backend, userId: string, body: Record<string, unknown>): StoredOrder {
  const paymentChannel = channelOf(body)
  const scene = body.scene === 'H5' ? 'H5' : 'APP'
  const purchaseCampaignProductId = text(body.purchaseCampaignProductId) || undefined
  const pack = purchaseCampaignProductId
    ? campaignPack(backend, userId, purchaseCampaignProductId, body.bundleId)
    : SHELF.find(({ bundleId }) => bundleId === body.bundleId)
  if (!pack) throw new ApiFailure(404, 'bundle_not_found')
  const isMock = paymentChannel === 'WECHAT' && scene === 'H5'
  const order: StoredOrder = {
    orderNo: (isMock ? 'MOCKWH5' : 'B') + Date.now() + randomBytes(3).toString('hex').toUpperCase(),
    userId,
    bundleId: pack.bundleId,
    productId: pack.productId,
    purchaseCampaignProductId,
    paymentChannel,
    scene,
    status: 'CREATED',
    totalAmount: pack.price,
    currency: 'CNY',
    createTime: new Date().toISOString(),
    paidTime: null,
    reference: randomUUID(),
  }
  ordersIn(backend)[order.orderNo] = order
  backend.state.changed()
  return order
}

function channelOf({ channel, scene, appleUserUuidCheckout }: Record<string, unknown>) {
  if (channel === 'WECHAT') return channel
  if (channel === 'ALIPAY') {
    if (scene === 'H5') throw new ApiFailure(409, 'pay_channel_unavailable')
    return channel
  }
  if (appleUserUuidCheckout !== 1) throw new ApiFailure(409, 'apple_client_upgrade_required')
  return 'APPLE_IAP'
}

function campaignPack(backend: Backend, userId: string, id: string, bundleId: unknown): Pack {
  const campaign = campaignsOf(backend).find(({ packs }) =>
    packs.some((pack) => pack.purchaseCampaignProductId === id),
  )
  const pack = campaign?.packs.find((each) => each.purchaseCampaignProductId === id)
  if (!campaign || !pack) throw new ApiFailure(400, 'invalid_campaign_product_id')
  if (pack.bundleId !== bundleId) throw new ApiFailure(400, 'campaign_bundle_mismatch')
  const now = new Date().toISOString()
  if (now < campaign.startsAt || now >= campaign.endsAt) throw new ApiFailure(409, 'campaign_not_in_window')
  if (pack.purchaseLimit && purchasedCount(backend, userId, id) >= pack.purchaseLimit) {
    throw new ApiFailure(409, 'campaign_purchase_limit_reached')
  }
  return pack
}

export function purchasedCount(backend: Backend, userId: string, campaignProductId: string): number {
  return ordersOf(backend, userId).filter(
    (order) => order.status === 'PAID' && order.purchaseCampaignProductId === campaignProductId,
  ).length
}

/** Credits an order once, however often its payment is reported. */
export function settleOrder(backend: Backend, order: StoredOrder): void {
  if (order.status !== 'PAID') deliverOrder(backend, order)
}

/** State and credit change together, without a pause in between. */
export function deliverOrder(backend: Backend, order: StoredOrder): void {
  order.status = 'PAID'
  order.paidTime = new Date().toISOString()
  const { contents, displayName } = packOf(order)
  for (const { itemType, quantity } of contents) {
    giveAsset(backend, order.userId, {
      assetType: itemType,
      amount: quantity,
      kind: 'purchase',
      title: `购买${displayName}`,
    })
  }
  backend.state.changed()
}

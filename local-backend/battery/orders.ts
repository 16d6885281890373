/*
 * Takes an order from its creation to the credit of what was bought. Lookups go through
 * `ordersIn`, which first cancels open orders that are too old, so an order's status is current
 * when it is read. The buyer's side finds orders by user and number, the paying side by reference.
 * The latter asks `payableOrder` and then calls `settleOrder`, which marks the order as paid and
 * books its contents through `giveAsset`.
 */
import { randomBytes, randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { ApiFailure, text } from '../http'
import { giveAsset } from './assets'
import { campaignsOf, SHELF, type Pack } from './shelf'

export interface StoredOrder {
  orderNo: string
  userId: string
  bundleId: string
  productId: string
  /**
   * Set only for a pack from a campaign; purchases are counted against the limit by this id.
   */
  purchaseCampaignProductId?: string
  paymentChannel: 'APPLE_IAP' | 'WECHAT' | 'ALIPAY'
  scene: 'APP' | 'H5'
  status: 'CREATED' | 'PAID' | 'CANCELLED'
  /**
   * In hundredths of the currency: 600 is 6.00.
   */
  totalAmount: number
  currency: 'CNY'
  createTime: string
  paidTime: string | null
  /** What was sold, whatever becomes of the shelf. */
  displayName: string
  contents: Pack['contents']
  /** Under which the pay app or the App Store knows the order. */
  reference: string
}

/**
 * This prefix of the order number is the only mark of such an order; `createOrder` sets it and
 * `isMockOrder` reads it.
 */
const MOCK = 'MOCKWH5'

/** Users whose web orders go to a cashier that takes no money and credits nothing. */
export const mockBuyersIn = (backend: Backend) =>
  backend.state.slice<Record<string, boolean>>('batteryMockBuyers', () => ({}))

export const isMockOrder = ({ orderNo }: StoredOrder): boolean => orderNo.startsWith(MOCK)

/** Nobody pays an order later than this, but for those at the App Store, where somebody may have to agree first. */
const PAYABLE_MS = 30 * 60 * 1000

/**
 * No timer closes orders; it happens whenever somebody looks. An order from 12:00:00 is still open
 * at exactly 12:30:00 and cancelled when read after that.
 */
function ordersIn(backend: Backend): Record<string, StoredOrder> {
  const orders = backend.state.slice<Record<string, StoredOrder>>('batteryOrders', () => ({}))
  const oldest = new Date(Date.now() - PAYABLE_MS).toISOString()
  for (const order of Object.values(orders)) {
    const isOpen = order.status === 'CREATED' && order.paymentChannel !== 'APPLE_IAP'
    if (isOpen && order.createTime < oldest) order.status = 'CANCELLED'
  }
  return orders
}

/** The newest first. */
export function ordersOf(backend: Backend, userId: string): StoredOrder[] {
  return Object.values(ordersIn(backend))
    .filter((order) => order.userId === userId)
    .toReversed()
}

export function ownOrder(backend: Backend, userId: string, orderNo: unknown): StoredOrder {
  // Searches the user's own orders only, so another user's number gets the same 404 as one that
  // doesn't exist.
  const order = ordersOf(backend, userId).find((each) => each.orderNo === orderNo)
  if (!order) throw new ApiFailure(404, 'order_not_found')
  return order
}

export function orderByReference(backend: Backend, reference: string): StoredOrder | undefined {
  return Object.values(ordersIn(backend)).find((order) => reference !== '' && order.reference === reference)
}

export function createOrder(backend: Backend, userId: string, body: Record<string, unknown>): StoredOrder {
  // Comes first, so a channel that can't be used is refused before any pack is looked up.
  const paymentChannel = channelOf(body)
  const scene = body.scene === 'H5' ? 'H5' : 'APP'
  const purchaseCampaignProductId = text(body.purchaseCampaignProductId) || undefined
  // `campaignPack` throws its own errors, so the 404 below is for a bundle that isn't on the
  // shelf.
  const pack = purchaseCampaignProductId
    ? campaignPack(backend, userId, purchaseCampaignProductId, body.bundleId)
    : SHELF.find(({ bundleId }) => bundleId === body.bundleId)
  if (!pack) throw new ApiFailure(404, 'bundle_not_found')
  const isMock = scene === 'H5' && mockBuyersIn(backend)[userId] === true
  // The time alone could be the same for two orders; six random hex digits tell them apart.
  const order: StoredOrder = {
    orderNo: `${isMock ? MOCK : 'B'}${Date.now()}${randomBytes(3).toString('hex').toUpperCase()}`,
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
    displayName: pack.displayName,
    contents: pack.contents,
    reference: randomUUID(),
  }
  ordersIn(backend)[order.orderNo] = order
  backend.state.changed()
  return order
}

/**
 * WeChat works in both scenes, Alipay only outside H5. Everything else, a missing channel
 * included, counts as Apple and needs a client that sends the number 1.
 */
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
  // The client names both the campaign's product and the bundle, and they have to belong together.
  if (pack.bundleId !== bundleId) throw new ApiFailure(400, 'campaign_bundle_mismatch')
  const now = new Date().toISOString()
  // The start belongs to the window, the end doesn't. Times are compared as text, so a campaign's
  // must have the form of `toISOString`.
  if (now < campaign.startsAt || now >= campaign.endsAt) throw new ApiFailure(409, 'campaign_not_in_window')
  refuseBeyondLimit(backend, userId, id)
  return pack
}

function refuseBeyondLimit(backend: Backend, userId: string, id: string): void {
  const packs = campaignsOf(backend).flatMap((campaign) => campaign.packs)
  const limit = packs.find((pack) => pack.purchaseCampaignProductId === id)?.purchaseLimit
  // No limit, or 0, means as often as one likes. With a limit of 1, one paid order makes 1 >= 1
  // and the next is refused.
  if (limit && purchasedCount(backend, userId, id) >= limit) {
    throw new ApiFailure(409, 'campaign_purchase_limit_reached')
  }
}

/** Whoever takes the money asks first: an order is paid once, in time, and no more often than its pack allows. */
export function payableOrder(backend: Backend, reference: string): StoredOrder {
  const order = orderByReference(backend, reference)
  // Orders at Apple are not for the cashier and look as if they didn't exist.
  if (!order || order.paymentChannel === 'APPLE_IAP') throw new ApiFailure(404, 'order_not_found')
  // Gives `order_paid` or `order_cancelled`, the codes the cashier has texts for.
  if (order.status !== 'CREATED') throw new ApiFailure(409, `order_${order.status.toLowerCase()}`)
  const { userId, purchaseCampaignProductId } = order
  // Asked again although `createOrder` did so, because open orders don't count. With a limit of 1,
  // two orders can be open at once, and paying the first has to close the way for the second.
  if (purchaseCampaignProductId) refuseBeyondLimit(backend, userId, purchaseCampaignProductId)
  return order
}

export function purchasedCount(backend: Backend, userId: string, campaignProductId: string): number {
  return ordersOf(backend, userId).filter(
    (order) => order.status === 'PAID' && order.purchaseCampaignProductId === campaignProductId,
  ).length
}

/** Credits an order once, however often its payment is reported. */
export function settleOrder(backend: Backend, order: StoredOrder): void {
  // Looks at PAID only. Whether an order may still be paid is for `payableOrder` to say, so the
  // cashier asks that first.
  if (order.status !== 'PAID') deliverOrder(backend, order)
}

/** State and credit change together, without a pause in between. */
export function deliverOrder(backend: Backend, order: StoredOrder): void {
  // There is no guard in here: a second call would credit the order again. `settleOrder` is the
  // way in for payments that may be reported twice.
  order.status = 'PAID'
  order.paidTime = new Date().toISOString()
  for (const { itemType, quantity } of order.contents) {
    // Each item becomes a purchase row of its own, under the name the pack had when it was
    // ordered.
    giveAsset(backend, order.userId, {
      assetType: itemType,
      amount: quantity,
      kind: 'purchase',
      title: `购买${order.displayName}`,
    })
  }
  backend.state.changed()
}

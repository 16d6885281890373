/*
 * Turns what a person does in the shop into signals and brings the store in line with the outcome.
 * Cart edits go to the cart writer, changes to an order run through one routine that can settle a
 * lost answer by reading the order, and thread messages share a helper that adds their place. The
 * loaders it extends, the cart writer and the resets share one load guard, so a reset or a newer
 * change can void answers still on their way. Reloads that follow a successful change may fail
 * without turning it into an error.
 */
import type { MiniAppStore } from '@/core/app-store'
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { SignalAck } from '@/core/gateway/signal-types'
import { callOutcome } from '@/platform/call-outcome'
import type { TarvoCartPaintInput } from './cart-painting'
import { CartWriter, type SubmitTarvoSignal } from './cart-writer'
import { LoadGuard } from './load-guard'
import type { TarvoApi } from './tarvo-api'
import { TARVO_APP_ID, tarvoThreadScene, type TarvoThreadRole } from './tarvo-keys'
import { TarvoLoaders } from './tarvo-loaders'
import type { TarvoCartShop, TarvoOrder } from './tarvo-records'
import { initialTarvoState, type TarvoState } from './tarvo-state'

/**
 * A non-empty shopIds wins over shopId. The texts are trimmed and left out when nothing remains.
 */
export interface TarvoCheckoutInput {
  shopIds?: string[]
  shopId?: string
  /**
   * Sent for a single shop, and only as a safe integer of zero or more; otherwise it is left out.
   */
  deliveryFeeCents?: number
  addressSnapshot?: string
  /** The friend who gets the food as a gift. */
  recipientCharacterId?: string
  remark?: string
  /** The cart as the buyer saw it; without one, as it is known. */
  seen?: readonly TarvoCartShop[]
}

interface ThreadOf {
  orderId: string
  role: TarvoThreadRole
}

/**
 * Looks through both action lists of the order; one without a presentation offers nothing.
 */
const offers = ({ presentation }: TarvoOrder, actionId: string): boolean =>
  [...(presentation?.actions ?? []), ...(presentation?.listActions ?? [])].some(({ id }) => id === actionId)

/** What is paid for, by dish, number and price. */
const piecesOf = (shops: readonly TarvoCartShop[], shopIds: readonly string[]) =>
  shops
    .filter(({ shopId }) => shopIds.includes(shopId))
    .flatMap(({ items }) => items.map(({ skuId, quantity, priceCents }) => [skuId, quantity, priceCents]))
    .sort(([a], [b]) => String(a).localeCompare(String(b)))

/** Everything that can be done in the shop. */
export class TarvoActions extends TarvoLoaders {
  private readonly submit: SubmitTarvoSignal

  constructor(signal: Pick<SignalSubmitter, 'submit'>, store: MiniAppStore<TarvoState>, api: TarvoApi) {
    // Made before super because the base class and the cart writer must get the same guard; with
    // two guards, a new epoch would reach just one of them.
    const guard = new LoadGuard()
    const submit: SubmitTarvoSignal = (kind, payload, clientEventId, once) =>
      signal.submit(TARVO_APP_ID, kind, payload, clientEventId, { mode: 'interactive', once })
    super(store, api, guard, new CartWriter(submit, store, api, guard))
    this.submit = submit
  }

  clearSession(): void {
    // The epoch comes first, so answers still under way have lost their token by the time the
    // state is emptied.
    this.guard.startEpoch()
    // A new set, not a cleared one: a page load still running removes its key from the old set and
    // can't unmark a load started after the sign-out.
    this.pagesInFlight = new Set()
    this.cart.forget()
    this.store.update(initialTarvoState())
  }

  /** Another persona has other orders. */
  clearMaskScoped(): void {
    // Without a new epoch, an orders answer still on its way would fill the list again after it
    // was set to null.
    this.guard.startEpoch()
    this.store.update({ orders: null, mine: null })
  }

  /**
   * These hand the answer straight to the caller. Neither the store nor the guard is involved, so
   * a late answer isn't dropped here.
   */
  fetchStreets = () => this.api.fetchStreets()
  fetchStreetDetail = (...given: Parameters<TarvoApi['fetchStreetDetail']>) =>
    this.api.fetchStreetDetail(...given)
  fetchShopDetail = (shopId: string) => this.api.fetchShopDetail(shopId)
  fetchOrderDetail = (orderId: string) => this.api.fetchOrderDetail(orderId)
  fetchSkuDetail = (skuId: string) => this.api.fetchSkuDetail(skuId)
  fetchShopReviews = (...given: Parameters<TarvoApi['fetchShopReviews']>) =>
    this.api.fetchShopReviews(...given)
  fetchWishes = () => this.api.fetchWishes()
  fetchThread = (orderId: string, role: string) => this.api.fetchThread(orderId, role)

  /** False when the quantity is refused; then nothing was shown or sent. */
  upsertCartItem(input: TarvoCartPaintInput, clientEventId?: string): boolean {
    return this.cart.upsert(input, clientEventId)
  }

  removeCartItem(skuId: string, clientEventId?: string): void {
    this.cart.remove(skuId, clientEventId)
  }

  dismissCartError(): void {
    this.cart.dismissError()
  }

  async checkout(input: TarvoCheckoutInput, clientEventId?: string): Promise<{ orderIds: string[] }> {
    // With neither field given this is [''], which the filter empties, and the checkout ends with
    // tarvo_shop_id_invalid.
    const given = input.shopIds?.length ? input.shopIds : [input.shopId ?? '']
    const shopIds = given.map((id) => id.trim()).filter(Boolean)
    const [shopId] = shopIds
    if (!shopId) throw new Error('tarvo_shop_id_invalid')
    // Taken before the load below, which may replace the cart in the store; afterwards the cart
    // would be compared with itself. Two pieces of 'a' at 1000 give [['a', 2, 1000]]; if the
    // loaded cart has three, the texts differ and the checkout stops.
    const pieces = piecesOf(input.seen ?? this.store.getState().cartShops, shopIds)
    // A failed load ends the checkout here, before anything is paid.
    await this.loadCart()
    const found = piecesOf(this.store.getState().cartShops, shopIds)
    // Nothing there may mean that it was paid and the answer got lost: only the server can tell.
    if (found.length && JSON.stringify(found) !== JSON.stringify(pieces))
      throw new Error('tarvo_cart_changed')

    const isOne = shopIds.length === 1
    const { deliveryFeeCents: fee } = input
    const texts = Object.entries({
      addressSnapshot: input.addressSnapshot?.trim(),
      recipientCharacterId: input.recipientCharacterId?.trim(),
      remark: input.remark?.trim(),
    }).filter(([, text]) => text)
    const payload = {
      ...(isOne ? { shopId } : { shopIds }),
      ...(isOne && Number.isSafeInteger(fee) && fee! >= 0 && { deliveryFeeCents: fee }),
      ...Object.fromEntries(texts),
    }
    // The pieces are the ones the buyer saw, not the ones just found, so a second try after a lost
    // answer passes the same value even when the cart is empty by then.
    const ack = await this.submit('tarvo.checkout', payload, clientEventId, pieces)
    // It is paid: what is loaded from here on may fail without a word.
    this.cart.takeOut(shopIds)
    void this.loadCart().catch(() => undefined)
    const orders = this.loadOrders().catch(() => undefined)
    // The orders are waited for only when the answer names none, since the id must then be looked
    // up in the list.
    if (!ack.orderIds?.length && !ack.orderId) await orders
    return { orderIds: this.orderIdsOf(ack, isOne ? shopId : null) }
  }

  /**
   * Takes the ids the answer lists; failing that, and for a single shop, its one order id or the
   * first stored order of that shop. Empty when none is known.
   */
  private orderIdsOf(ack: SignalAck, onlyShopId: string | null): string[] {
    const told = ack.orderIds?.filter(Boolean) ?? []
    if (told.length || !onlyShopId) return told
    const orderId =
      ack.orderId ?? this.store.getState().orders?.find(({ shopId }) => shopId === onlyShopId)?.id
    return orderId ? [orderId] : []
  }

  /** The order as it is afterwards, as far as it is known. */
  confirmReceipt(orderId: string, clientEventId?: string): Promise<TarvoOrder | undefined> {
    // The receipt counts as confirmed once the order stops offering that action, whatever its
    // status says.
    const isReceived = (order: TarvoOrder) => !offers(order, 'receipt')
    return this.changeOrder('tarvo.order.confirm_receipt', { orderId }, isReceived, clientEventId)
  }

  async markOrderShared(orderId: string): Promise<void> {
    await this.changeOrder('tarvo.order.share', { orderId }, (order) => !offers(order, 'share'))
    // The change has already succeeded, so a failed reload of the list is swallowed.
    await this.loadOrders().catch(() => undefined)
  }

  async cancelOrder(orderId: string, clientEventId?: string): Promise<void> {
    const isCancelled = ({ status }: TarvoOrder) => status === 'cancelled'
    await this.changeOrder('tarvo.order.cancel', { orderId }, isCancelled, clientEventId)
    // changeOrder refreshes the single order; the list keeps its own entries and has to be loaded
    // too.
    await this.loadOrders().catch(() => undefined)
  }

  /** The server's yes decides. Without an answer the order itself tells whether it has happened. */
  private async changeOrder(
    kind: string,
    payload: { orderId: string; [field: string]: unknown },
    hasHappened: (order: TarvoOrder, before: TarvoOrder | undefined) => boolean,
    clientEventId?: string,
  ): Promise<TarvoOrder | undefined> {
    const { orderId } = payload
    const { orderById, orders } = this.store.getState()
    // Read before the signal, because the reload overwrites the stored order. The single order is
    // preferred to its entry in the list.
    const before = orderById[orderId] ?? orders?.find(({ id }) => id === orderId)
    const reload = () => this.loadOrder(orderId).catch(() => undefined)
    try {
      await this.submit(kind, payload, clientEventId, true)
    } catch (error) {
      // A refusal is final, so the order isn't asked.
      if (callOutcome(error) === 'refused') throw error
      // After a timeout, for example, a confirmed receipt shows in the order and is returned as a
      // success. If the order can't be loaded or shows no change, the first error is thrown, not
      // that of the reload.
      const order = await reload()
      if (!order || !hasHappened(order, before)) throw error
      return order
    }
    // The server has accepted, so a failed reload yields the earlier order, or undefined if there
    // was none.
    return (await reload()) ?? before
  }

  async submitWish(text: string, clientEventId?: string): Promise<void> {
    // Nothing is written to the store; the wishes there stay as they are until loadWishes runs.
    await this.submit('tarvo.shop_birth.wish', { text: text.trim() }, clientEventId, true)
  }

  async cancelWish(wishId: string, clientEventId?: string): Promise<void> {
    await this.submit('tarvo.shop_birth.cancel', { birthId: wishId }, clientEventId, true)
  }

  async blockShop(shopId: string): Promise<void> {
    const { shops } = this.store.getState()
    // The shop disappears before the signal goes out. A list not loaded yet stays null.
    this.store.update({ shops: shops?.filter(({ id }) => id !== shopId) ?? null, lastError: null })
    try {
      await this.submit('tarvo.shop.block', { shopId })
    } catch (error) {
      // The home list is loaded again instead of restoring the old one, and if that fails too, the
      // caller still gets the error of the block.
      await this.loadHome().catch(() => undefined)
      throw error
    }
    // Read again after the wait so that ids added in the meantime are kept; the set avoids a
    // double entry.
    const { blockedShopIds } = this.store.getState()
    this.store.update({ blockedShopIds: [...new Set([...blockedShopIds, shopId])] })
  }

  async submitReview(
    { orderId, rating, body }: { orderId: string; rating: number; body?: string },
    clientEventId?: string,
  ): Promise<void> {
    const text = body?.trim()
    const payload = { orderId, rating, ...(text && { body: text }) }
    // The earlier order must have offered a review. Otherwise an order that didn't offer one in
    // the first place would pass as reviewed after a lost answer.
    const isReviewed = (order: TarvoOrder, before?: TarvoOrder) =>
      before !== undefined && offers(before, 'review') && !offers(order, 'review')
    await this.changeOrder('tarvo.review.submit', payload, isReviewed, clientEventId)
  }

  async deleteReview(shopId: string, reviewId: string): Promise<void> {
    // Reads the store at each call, so the check after a failure sees the list as it is then.
    const reviews = () => this.store.getState().reviewsByShopId[shopId] ?? []
    const isThere = () => reviews().some(({ id }) => id === reviewId)
    const show = (list: ReturnType<typeof reviews>) =>
      this.store.update({ reviewsByShopId: { ...this.store.getState().reviewsByShopId, [shopId]: list } })
    if (!isThere()) return
    const before = reviews()
    // Voids a load of these reviews that is still running, which could otherwise bring the deleted
    // one back.
    this.guard.begin(`reviews:${shopId}`)
    show(before.filter(({ id }) => id !== reviewId))
    try {
      await this.submit('tarvo.review.delete', { reviewId })
    } catch (error) {
      // If a reload has brought the review back meanwhile, that newer list stays; the old one is
      // restored only while the review is missing.
      if (!isThere()) show(before)
      throw error
    }
    // The shop's rating follows.
    await this.loadShop(shopId).catch(() => undefined)
  }

  /** The id of the new message, when the server names it. */
  async sendThreadMessage(
    { body, ...thread }: ThreadOf & { body: string },
    clientEventId?: string,
  ): Promise<string | null> {
    const ack = await this.submitTarvoThreadSignal('chat.send', thread, { body: body.trim() }, clientEventId)
    // A missing or blank id becomes null.
    return ack.chatMessageId?.trim() || null
  }

  async editThreadMessage(
    { body, messageId, ...thread }: ThreadOf & { messageId: string; body: string },
    clientEventId?: string,
  ): Promise<void> {
    const payload = { messageId, body: body.trim() }
    await this.submitTarvoThreadSignal('chat.edit', thread, payload, clientEventId)
  }

  async deleteThreadMessage(
    { messageId, ...thread }: ThreadOf & { messageId: string },
    clientEventId?: string,
  ): Promise<void> {
    await this.submitTarvoThreadSignal('chat.delete_message', thread, { messageId }, clientEventId)
  }

  async deleteThread(thread: ThreadOf, clientEventId?: string): Promise<void> {
    await this.submitTarvoThreadSignal('chat.delete_thread', thread, {}, clientEventId)
  }

  async markThreadRead(
    { messageId, ...thread }: ThreadOf & { messageId: string },
    clientEventId?: string,
  ): Promise<void> {
    await this.submitTarvoThreadSignal('chat.read', thread, { messageId }, clientEventId)
  }

  private submitTarvoThreadSignal(
    kind: string,
    { orderId, role }: ThreadOf,
    payload: object,
    clientEventId?: string,
  ): Promise<SignalAck> {
    // The role picks the scene and the order id names the document, so the two threads of one
    // order stay apart.
    const place = { scene: tarvoThreadScene(role), documentId: orderId }
    return this.submit(kind, { ...place, ...payload }, clientEventId)
  }
}

/*
 * Keeps the cart on show and the cart on the server in step. A tap is published to the store at
 * once and its signal joins a promise chain, which sends one at a time. When the last one is done
 * the server's cart is fetched, and accept writes it only if revision and epoch are still those of
 * the request and nothing is pending. A tap during the fetch raises the revision, so the older
 * answer is discarded instead of undoing the tap.
 */
import type { MiniAppStore } from '@/core/app-store'
import type { SignalAck, SignalSubmitOptions } from '@/core/gateway/signal-types'
import { piecesIn, withoutSku, withQuantity, type TarvoCartPaintInput } from './cart-painting'
import type { LoadGuard } from './load-guard'
import type { TarvoApi } from './tarvo-api'
import type { TarvoCart, TarvoCartShop } from './tarvo-records'
import type { TarvoState } from './tarvo-state'

export type SubmitTarvoSignal = (
  kind: string,
  payload: object,
  clientEventId?: string,
  once?: SignalSubmitOptions['once'],
) => Promise<SignalAck>

const MOST_PIECES = 99

/** Where the cart stood when a request for it began. */
export interface CartMoment {
  rev: number
  epoch: number
}

/**
 * Shows every tap at once and tells the server of them one after the other. The server's cart takes over when
 * nothing is waiting and nobody has tapped since it was asked for.
 */
export class CartWriter {
  /**
   * Goes up with every published cart and with forget, which makes any moment taken earlier
   * invalid.
   */
  private rev = 0
  private pending = 0
  private queue: Promise<void> = Promise.resolve()
  /**
   * True after a failure, so that the server's cart, which soon follows, doesn't wipe the error
   * before it is seen.
   */
  private retainsError = false
  /**
   * An empty object compared by identity; each queued task remembers the one it was made under.
   */
  private owner = {}

  constructor(
    private readonly submit: SubmitTarvoSignal,
    private readonly store: MiniAppStore<TarvoState>,
    private readonly api: Pick<TarvoApi, 'fetchCart'>,
    private readonly guard: LoadGuard,
  ) {}

  /** What still waits belongs to somebody who has left: it is neither sent nor told. */
  forget(): void {
    this.rev += 1
    this.retainsError = false
    this.pending = 0
    this.queue = Promise.resolve()
    // Tasks already queued find another owner and stop, so they can't lower the new count of
    // pending ones. A signal already on its way isn't called back, but its outcome is ignored.
    this.owner = {}
  }

  moment(): CartMoment {
    return { rev: this.rev, epoch: this.guard.epoch }
  }

  isIdle(): boolean {
    return this.pending === 0
  }

  upsert(input: TarvoCartPaintInput, clientEventId?: string): boolean {
    const quantity = Number(input.quantity)
    // Whole numbers from 1 to 99 pass. 0 is refused too, as taking a line out is the work of
    // remove; a refused input changes neither the cart nor the queue.
    if (!Number.isInteger(quantity) || quantity < 1 || quantity > MOST_PIECES) {
      this.fail('tarvo_cart_quantity_invalid')
      return false
    }
    const { skuId } = input
    this.publish(withQuantity(this.store.getState(), { ...input, quantity }))
    this.enqueue('tarvo.cart.upsert_item', { skuId, quantity }, clientEventId)
    return true
  }

  remove(skuId: string, clientEventId?: string): void {
    this.publish(withoutSku(this.store.getState().cartShops, skuId))
    this.enqueue('tarvo.cart.remove_item', { skuId }, clientEventId)
  }

  /** For shops whose food has been paid. */
  takeOut(shopIds: readonly string[]): void {
    // Nothing is sent to the server here. The raised revision keeps a cart fetched before from
    // bringing the shops back.
    this.publish(this.store.getState().cartShops.filter(({ shopId }) => !shopIds.includes(shopId)))
  }

  dismissError(): void {
    this.retainsError = false
    this.store.update({ lastError: null })
  }

  async load(): Promise<void> {
    await this.settled()
    // Something may have been tapped again meanwhile; the fetch at the end of that queue will
    // bring the cart.
    if (!this.isIdle()) return
    const moment = this.moment()
    try {
      this.accept(await this.api.fetchCart(), moment)
    } catch (error) {
      // A failure is passed on only if its answer would still have counted.
      if (this.isAt(moment)) throw error
    }
  }

  /** Once everything tapped so far is with the server, also what was tapped while waiting. */
  async settled(): Promise<void> {
    const tail = this.queue
    await tail
    // The newest tail hangs on all earlier ones, so one more wait covers whatever was added during
    // the first.
    if (tail !== this.queue) await this.queue
  }

  accept({ shops, itemCount }: TarvoCart, moment: CartMoment): void {
    if (!this.isAt(moment)) return
    this.store.update({
      cartShops: shops,
      cartItemCount: itemCount,
      cartReady: true,
      ...(!this.retainsError && { lastError: null }),
    })
  }

  private isAt({ rev, epoch }: CartMoment): boolean {
    return rev === this.rev && epoch === this.guard.epoch && this.isIdle()
  }

  private publish(cartShops: TarvoCartShop[]): void {
    this.rev += 1
    this.retainsError = false
    this.store.update({ cartShops, cartReady: true, cartItemCount: piecesIn(cartShops), lastError: null })
  }

  private fail(lastError: string): void {
    this.retainsError = true
    this.store.update({ lastError })
  }

  private enqueue(kind: string, payload: object, clientEventId?: string): void {
    const { owner } = this
    const hasLeft = () => owner !== this.owner
    this.pending += 1
    // Failures of the signal and of the fetch are both caught within the task, since a rejected
    // link would keep the later ones from running.
    this.queue = this.queue.then(async () => {
      if (hasLeft()) return
      try {
        await this.submit(kind, payload, clientEventId)
      } catch (error) {
        if (!hasLeft()) this.fail(error instanceof Error ? error.message : String(error))
      }
      if (hasLeft()) return
      this.pending -= 1
      // With three taps waiting, only the third goes on to fetch; the first two leave at this
      // line.
      if (!this.isIdle()) return
      const moment = this.moment()
      const cart = await this.api.fetchCart().catch(() => null)
      if (cart) this.accept(cart, moment)
    })
  }
}

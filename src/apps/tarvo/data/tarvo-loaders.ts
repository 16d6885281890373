/*
 * Fetches what the pages show and writes it into the store under a key per kind of content, and
 * mostly per id. A load takes a token from the guard before it asks and writes only if that token
 * is still live when the answer comes, so a newer load or a reset wins over an older answer.
 * Further pages join the token of the list they continue instead of taking a new one. The cart is
 * left to the cart writer, which alone decides whether a fetched cart may be shown.
 */
import type { MiniAppStore } from '@/core/app-store'
import type { CartWriter } from './cart-writer'
import type { LoadGuard } from './load-guard'
import type { TarvoApi } from './tarvo-api'
import { streetCategoryKey, tarvoThreadKey } from './tarvo-keys'
import type { TarvoOrder, TarvoPage, TarvoSkuDetail, TarvoStreet, TarvoThread } from './tarvo-records'
import type { TarvoReviewRating, TarvoState } from './tarvo-state'

/** Brings what the pages show into the store; an answer that came too late is dropped. */
export class TarvoLoaders {
  /**
   * Keys of the lists whose next page is being fetched. clearSession replaces the set, so a
   * running load must hold on to the one it started with.
   */
  protected pagesInFlight = new Set<string>()

  constructor(
    protected readonly store: MiniAppStore<TarvoState>,
    protected readonly api: TarvoApi,
    protected readonly guard: LoadGuard,
    protected readonly cart: CartWriter,
  ) {}

  async loadHome(query = ''): Promise<void> {
    const q = query.trim()
    const key = q ? `home:${q}` : 'home'
    const token = this.guard.begin(key)
    // Both are read before the requests leave: a cart asked for while a change was pending may not
    // contain it yet, and is then not offered to the cart writer.
    const moment = this.cart.moment()
    const wasIdle = this.cart.isIdle()
    try {
      // Shops and cart come together; if one request fails, neither is written.
      const [page, cart] = await Promise.all([this.api.fetchShops(q), this.api.fetchCart()])
      if (!this.guard.live(key, token)) return
      // A search keeps no cursor, because loadMoreShops asks for the next page of the unfiltered
      // list.
      this.store.update({ shops: page.items, shopsNextCursor: q ? null : page.nextCursor })
      if (wasIdle) this.cart.accept(cart, moment)
    } catch (error) {
      // The failure of an overtaken load is dropped, as the newer one has its own outcome.
      if (this.guard.live(key, token)) throw error
    }
  }

  loadMoreShops(): Promise<void> {
    // Shares its key with the plain home load, so a fresh home list voids a page that is still on
    // its way.
    return this.loadNextPage('home', {
      cursor: () => this.store.getState().shopsNextCursor,
      fetch: (cursor) => this.api.fetchShops('', cursor),
      append: ({ items, nextCursor }) =>
        this.store.update({
          shops: withNew(this.store.getState().shops, items, ({ id }) => id),
          shopsNextCursor: nextCursor,
        }),
    })
  }

  loadCart(): Promise<void> {
    return this.cart.load()
  }

  async loadOrders(): Promise<void> {
    const token = this.guard.begin('orders')
    try {
      const orders = await this.api.fetchOrders()
      if (this.guard.live('orders', token)) this.store.update({ orders })
    } catch (error) {
      if (this.guard.live('orders', token)) throw error
    }
  }

  async loadStreets(): Promise<TarvoStreet[]> {
    const streets = await this.load(
      'streets',
      () => this.api.fetchStreets(),
      (found) => ({ streets: found }),
    )
    // If this answer was overtaken and not written, the newer list in the store is returned
    // instead.
    return this.store.getState().streets ?? streets
  }

  async loadStreet(
    streetId: string,
    { categoryId, shopId }: { categoryId?: string; shopId?: string } = {},
  ): Promise<{ shopId: string | null } | null> {
    const category = streetCategoryKey(categoryId)
    // The category is part of the key, so two categories of one street can load side by side
    // without voiding each other.
    const key = `street:${streetId}:${category}`
    const token = this.guard.begin(key)
    const found = await this.api.fetchStreetDetail(streetId, { categoryId, shopId })
    // Null tells the caller that the answer was dropped; an object with a null shopId means that
    // the answer named no shop.
    if (!this.guard.live(key, token)) return null
    // Read after the wait, so a category that arrived in the meantime is kept when the entry is
    // rebuilt.
    const { streetById } = this.store.getState()
    const before = streetById[streetId]
    const entry = {
      street: found.street,
      categories: found.categories ?? [],
      shopsByCategory: { ...before?.shopsByCategory, [category]: found.shops ?? [] },
      dishesByShopId: {
        ...before?.dishesByShopId,
        ...(found.shopId && { [found.shopId]: found.dishes ?? [] }),
      },
    }
    this.store.update({ streetById: { ...streetById, [streetId]: entry } })
    return { shopId: found.shopId ?? null }
  }

  async loadShop(shopId: string): Promise<void> {
    // Dishes and cursor are replaced together: the list starts again at its first page, and pages
    // added before are gone.
    await this.load(
      `shop:${shopId}`,
      () => this.api.fetchShopDetail(shopId),
      ({ shop, dishes, nextDishCursor, topSalesSpuId }) => {
        const state = this.store.getState()
        return {
          shopById: { ...state.shopById, [shopId]: shop },
          dishesByShopId: { ...state.dishesByShopId, [shopId]: dishes ?? [] },
          dishCursorByShopId: { ...state.dishCursorByShopId, [shopId]: nextDishCursor ?? null },
          topSalesSpuByShopId: { ...state.topSalesSpuByShopId, [shopId]: topSalesSpuId ?? null },
        }
      },
    )
  }

  loadMoreDishes(shopId: string): Promise<void> {
    return this.loadNextPage(`shop:${shopId}`, {
      // Undefined before the shop is loaded and null at the end of the list; in both cases nothing
      // is fetched.
      cursor: () => this.store.getState().dishCursorByShopId[shopId],
      fetch: (cursor) => this.api.fetchShopDishes(shopId, cursor),
      append: ({ items, nextCursor }) => {
        const { dishesByShopId, dishCursorByShopId } = this.store.getState()
        const dishes = withNew(dishesByShopId[shopId], items, ({ spuId }) => spuId)
        this.store.update({
          dishesByShopId: { ...dishesByShopId, [shopId]: dishes },
          dishCursorByShopId: { ...dishCursorByShopId, [shopId]: nextCursor },
        })
      },
    })
  }

  async loadShopReviews(
    shopId: string,
    given: { mine?: boolean; rating?: string; characterId?: string } = {},
  ): Promise<void> {
    const mine = given.mine === true
    // Any other rating, or none, counts as 'all'.
    const rating: TarvoReviewRating = given.rating === 'good' || given.rating === 'bad' ? given.rating : 'all'
    await this.load(
      `reviews:${shopId}`,
      () => this.api.fetchShopReviews(shopId, { mine, rating }),
      ({ items, nextCursor }) => {
        const state = this.store.getState()
        // Stored with the list so that further pages use the same filter. The characterId is kept
        // in the state but not sent.
        const query = { mine, rating, characterId: given.characterId ?? '' }
        return {
          reviewsByShopId: { ...state.reviewsByShopId, [shopId]: items },
          reviewCursorByShopId: { ...state.reviewCursorByShopId, [shopId]: nextCursor },
          reviewQueryByShopId: { ...state.reviewQueryByShopId, [shopId]: query },
        }
      },
    )
  }

  async loadMoreReviews(shopId: string): Promise<void> {
    const query = this.store.getState().reviewQueryByShopId[shopId]
    // Without a stored query no first page has been loaded, so there is nothing to continue.
    if (!query) return
    const { mine, rating } = query
    await this.loadNextPage(`reviews:${shopId}`, {
      cursor: () => this.store.getState().reviewCursorByShopId[shopId],
      fetch: (cursor) => this.api.fetchShopReviews(shopId, { mine, rating, cursor }),
      append: ({ items, nextCursor }) => {
        const { reviewsByShopId, reviewCursorByShopId } = this.store.getState()
        const reviews = withNew(reviewsByShopId[shopId], items, ({ id }) => id)
        this.store.update({
          reviewsByShopId: { ...reviewsByShopId, [shopId]: reviews },
          reviewCursorByShopId: { ...reviewCursorByShopId, [shopId]: nextCursor },
        })
      },
    })
  }

  loadOrder(orderId: string): Promise<TarvoOrder> {
    return this.load(
      `order:${orderId}`,
      () => this.api.fetchOrderDetail(orderId),
      (order) => ({ orderById: { ...this.store.getState().orderById, [orderId]: order } }),
    )
  }

  /** Takes over an order that a page has just been given; a load that is still running can't undo it. */
  noteOrder(order: TarvoOrder): void {
    // Without an id there is no key to store the order under.
    if (!order.id) return
    this.guard.begin(`order:${order.id}`)
    this.store.update({ orderById: { ...this.store.getState().orderById, [order.id]: order } })
  }

  loadThread(orderId: string, role: string): Promise<TarvoThread> {
    // The role belongs to the key, as one order has a thread with the merchant and one with the
    // rider.
    const key = tarvoThreadKey(orderId, role)
    return this.load(
      `thread:${key}`,
      () => this.api.fetchThread(orderId, role),
      (thread) => ({ threadByKey: { ...this.store.getState().threadByKey, [key]: thread } }),
    )
  }

  loadSku(skuId: string): Promise<TarvoSkuDetail> {
    return this.load(
      `sku:${skuId}`,
      () => this.api.fetchSkuDetail(skuId),
      (detail) => ({ skuById: { ...this.store.getState().skuById, [skuId]: detail } }),
    )
  }

  async loadWishes(): Promise<void> {
    await this.load(
      'wishes',
      () => this.api.fetchWishes(),
      ({ items, quote, quoteBlocked, promptGroups }) => ({
        wishes: items,
        wishQuote: quote,
        wishQuoteBlocked: quoteBlocked,
        wishPromptGroups: promptGroups,
      }),
    )
  }

  async loadMine(): Promise<void> {
    await this.load(
      'mine',
      () => this.api.fetchMine(),
      (mine) => ({ mine }),
    )
  }

  async loadSearch(query: string): Promise<void> {
    const q = query.trim()
    // All searches share one key, so the latest one wins: a late answer for 'no' can't replace the
    // result for 'noodle'.
    await this.load(
      'search',
      () => this.api.search(q),
      ({ shops, skus }) => ({ search: { q, shops, skus } }),
    )
  }

  /** The answer, written only when it is the latest of its key. */
  private async load<Answer>(
    key: string,
    fetch: () => Promise<Answer>,
    change: (answer: Answer) => Partial<TarvoState>,
  ): Promise<Answer> {
    // Taking a token makes this the latest load of the key, and an older one can no longer write.
    const token = this.guard.begin(key)
    const answer = await fetch()
    // change runs only now, so the maps it copies from the store are the current ones. The caller
    // gets the answer even when it isn't written, and a failed fetch rejects even when overtaken.
    if (this.guard.live(key, token)) this.store.update(change(answer))
    return answer
  }

  /** One page at a time, added only to the very list that it continues; a failure leaves the list as it is. */
  private async loadNextPage<Item>(
    key: string,
    list: {
      cursor: () => string | null | undefined
      fetch: (cursor: string) => Promise<TarvoPage<Item>>
      append: (page: TarvoPage<Item>) => void
    },
  ): Promise<void> {
    const cursor = list.cursor()
    if (!cursor || this.pagesInFlight.has(key)) return
    // current, not begin: a new token would void a reload of the list that is already running.
    const token = this.guard.current(key)
    // Held locally because a sign-out puts a new set in place; the key must be removed from the
    // one it was added to.
    const flights = this.pagesInFlight
    flights.add(key)
    try {
      const page = await list.fetch(cursor)
      // The token shows that no reload has begun, the cursor that the list still ends where this
      // page starts. If either has changed, the page would leave a gap or mix two lists, so it is
      // dropped.
      if (this.guard.live(key, token) && list.cursor() === cursor) list.append(page)
    } catch {
      // The next scroll asks again.
    } finally {
      flights.delete(key)
    }
  }
}

function withNew<Item>(
  before: readonly Item[] | null | undefined,
  more: readonly Item[],
  idOf: (item: Item) => string,
): Item[] {
  // A list not loaded yet counts as empty. With the ids 1 and 2 known, a page of 2 and 3 adds just
  // 3, and the entry already shown for 2 stays in its place.
  const known = new Set(before?.map(idOf))
  return [...(before ?? []), ...more.filter((item) => !known.has(idOf(item)))]
}

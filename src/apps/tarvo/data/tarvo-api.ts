/*
 * Reads the shop's data over HTTP and shapes the answers into the records that the loaders put
 * into the store. Reads go through one private method that adds the common path, and paged answers
 * through one function that settles the cursor. Lists, cursors and a few chosen fields are
 * normalised, while most records are merely cast, so their fields are as the server sent them.
 * Failures aren't caught here; they reach the caller.
 */
import { CharactersHttp, type CharactersRequest } from '@/characters/data/characters-http'
import { isDictionary, listOf, textOf } from '@/platform/read-values'
import { normalizeTarvoMineStats } from './mine-stats'
import type {
  TarvoCart,
  TarvoCartShop,
  TarvoDish,
  TarvoMineStats,
  TarvoOrder,
  TarvoPage,
  TarvoReview,
  TarvoSearchResult,
  TarvoSearchSku,
  TarvoShopCard,
  TarvoShopDetail,
  TarvoSkuDetail,
  TarvoStreet,
  TarvoStreetDetail,
  TarvoThread,
  TarvoWish,
  TarvoWishes,
  TarvoWishPromptGroup,
  TarvoWishQuote,
} from './tarvo-records'

type Query = NonNullable<CharactersRequest['query']>
type Json = Record<string, unknown>

const ROOT = '/v1/tarvo'
/**
 * Keeps an id within one part of the path: 'a/b' becomes 'a%2Fb'.
 */
const segment = encodeURIComponent

/** What the shop reads from the server; almost every change is a signal. */
export class TarvoApi {
  private readonly http: CharactersHttp

  constructor(httpBase: string, getAccessToken: () => string | null) {
    // Starts with an empty base so that setHttpBase is the one place that trims the address.
    this.http = new CharactersHttp('', getAccessToken)
    this.setHttpBase(httpBase)
  }

  setHttpBase(origin: string): void {
    // Removes one closing slash, because ROOT brings its own and the path would otherwise have
    // two.
    this.http.base = origin.replace(/\/$/, '')
  }

  fetchHealth(): Promise<Json> {
    return this.get('/health')
  }

  async fetchStreets(): Promise<TarvoStreet[]> {
    return listOf((await this.get('/streets')).items) as TarvoStreet[]
  }

  async fetchStreetDetail(
    streetId: string,
    { categoryId, shopId }: { categoryId?: string; shopId?: string } = {},
  ): Promise<TarvoStreetDetail> {
    // An empty category, which stands for all of them, becomes undefined just like a missing one.
    const query = { categoryId: categoryId || undefined, shopId: shopId || undefined }
    return (await this.get(`/streets/${segment(streetId)}`, query)) as unknown as TarvoStreetDetail
  }

  async fetchShops(q = '', cursor: string | null = ''): Promise<TarvoPage<TarvoShopCard>> {
    // Both null and the empty string ask for the first page, and a blank search asks for the
    // unfiltered list.
    return pageOf(await this.get('/shops', { q: q.trim() || undefined, cursor: cursor || undefined }))
  }

  async fetchShopDishes(shopId: string, cursor?: string | null): Promise<TarvoPage<TarvoDish>> {
    return pageOf(await this.get(`/shops/${segment(shopId)}/dishes`, { cursor: cursor || undefined }))
  }

  async fetchShopDetail(shopId: string): Promise<TarvoShopDetail> {
    return (await this.get(`/shops/${segment(shopId)}`)) as unknown as TarvoShopDetail
  }

  async search(q: string): Promise<TarvoSearchResult> {
    const body = await this.get('/search', { q })
    // The server's own wording of the query is used when it is a string, otherwise the one that
    // was asked.
    return {
      q: typeof body.q === 'string' ? body.q : q,
      shops: listOf(body.shops) as TarvoShopCard[],
      skus: listOf(body.skus) as TarvoSearchSku[],
    }
  }

  async fetchCart(): Promise<TarvoCart> {
    const { shops, itemCount } = await this.get('/cart')
    // A total that isn't a number becomes 0; it isn't added up from the shops.
    return {
      shops: listOf(shops) as TarvoCartShop[],
      itemCount: typeof itemCount === 'number' ? itemCount : 0,
    }
  }

  async fetchWishes(): Promise<TarvoWishes> {
    const { items, quote, quoteBlocked, promptGroups } = await this.get('/wishes')
    // A quote of any other kind is treated as no quote, so callers can rely on these two kinds. In
    // the same way, a block reason other than 'daily_limit' becomes null.
    const isQuote = isDictionary(quote) && (quote.kind === 'gold' || quote.kind === 'battery')
    return {
      items: listOf(items) as TarvoWish[],
      quote: isQuote ? (quote as unknown as TarvoWishQuote) : null,
      quoteBlocked: quoteBlocked === 'daily_limit' ? quoteBlocked : null,
      promptGroups: normalizeWishPromptGroups(promptGroups),
    }
  }

  async fetchMine(): Promise<TarvoMineStats> {
    return normalizeTarvoMineStats(await this.get('/mine'))
  }

  async fetchOrders(): Promise<TarvoOrder[]> {
    return listOf((await this.get('/orders')).items) as TarvoOrder[]
  }

  async fetchOrderDetail(orderId: string): Promise<TarvoOrder> {
    return (await this.get(`/orders/${segment(orderId)}`)) as unknown as TarvoOrder
  }

  /**
   * Writes by a direct POST instead of a signal. The answer is ignored, but a failure still
   * rejects.
   */
  async registerLiveActivityToken(orderId: string, token: string, contentState: unknown): Promise<void> {
    await this.http.call(`${ROOT}/orders/${segment(orderId)}/live-activity-token`, {
      method: 'POST',
      body: { token, contentState },
    })
  }

  async fetchThread(orderId: string, role: string): Promise<TarvoThread> {
    return (await this.get(`/orders/${segment(orderId)}/thread`, { role })) as unknown as TarvoThread
  }

  async fetchShopReviews(
    shopId: string,
    { mine, rating, cursor }: { mine?: boolean; rating?: string; cursor?: string | null } = {},
  ): Promise<TarvoPage<TarvoReview>> {
    // Filters that aren't set are undefined, not 0 or 'all': the rating 'all' from the loaders is
    // no filter to the server.
    const query: Query = {
      mine: mine ? 1 : undefined,
      rating: rating === 'good' || rating === 'bad' ? rating : undefined,
      cursor: cursor || undefined,
    }
    return pageOf(await this.get(`/shops/${segment(shopId)}/reviews`, query))
  }

  async fetchSkuDetail(skuId: string): Promise<TarvoSkuDetail> {
    const { sku, reviews } = await this.get(`/skus/${segment(skuId)}`)
    // An answer without a dish id is an error here, so nobody gets a detail with an empty dish.
    if (!isDictionary(sku) || !sku.id) throw new Error('tarvo_sku_not_found')
    return { sku, reviews: listOf(reviews) } as unknown as TarvoSkuDetail
  }

  async fetchSkuReviews(skuId: string): Promise<TarvoReview[]> {
    return listOf((await this.get(`/skus/${segment(skuId)}/reviews`)).items) as TarvoReview[]
  }

  /**
   * The path has to begin with a slash, as it is put directly behind ROOT.
   */
  private get(path: string, query: Query = {}): Promise<Json> {
    return this.http.call(`${ROOT}${path}`, { query })
  }
}

/**
 * A missing or empty cursor becomes null, which the loaders take as the end of the list.
 */
function pageOf<Item>({ items, nextCursor }: Json): TarvoPage<Item> {
  return { items: listOf(items) as Item[], nextCursor: textOf(nextCursor) || null }
}

/** Groups of words that can be added to a wish; one without a name or a word is left out. */
export function normalizeWishPromptGroups(value: unknown): TarvoWishPromptGroup[] {
  // Blank words go before the groups are judged, so a group with nothing but blank words is
  // dropped too. A label ' Taste ' with the words ' hot ' and '' becomes 'Taste' with 'hot'.
  return listOf(value)
    .filter(isDictionary)
    .map(({ label, words }) => ({
      label: textOf(label).trim(),
      words: listOf(words)
        .map((word) => textOf(word).trim())
        .filter(Boolean),
    }))
    .filter(({ label, words }) => label && words.length)
}

type ById<T> = Record<string, T>

export interface TarvoState {
  lastError: string | null
  shops: unknown[] | null
  shopsNextCursor: string | null
  blockedShopIds: string[]
  cartReady: boolean
  cartItemCount: number
  cartShops: unknown[]
  orders: unknown[] | null
  streets: unknown[] | null
  streetById: ById<unknown>
  dishesByShopId: ById<unknown[]>
  dishCursorByShopId: ById<string | null>
  topSalesSpuByShopId: ById<unknown>
  shopById: ById<unknown>
  reviewsByShopId: ById<unknown[]>
  reviewCursorByShopId: ById<string | null>
  reviewQueryByShopId: ById<unknown>
  orderById: ById<unknown>
  threadByKey: ById<unknown>
  skuById: ById<unknown>
  wishes: unknown[] | null
  wishQuote: unknown
  wishQuoteBlocked: 'daily_limit' | null
  wishPromptGroups: unknown[]
  mine: unknown
  search: unknown
}

export function initialTarvoState(): TarvoState {
  return {
    lastError: null,
    shops: null,
    shopsNextCursor: null,
    blockedShopIds: [],
    cartReady: false,
    cartItemCount: 0,
    cartShops: [],
    orders: null,
    streets: null,
    streetById: {},
    dishesByShopId: {},
    dishCursorByShopId: {},
    topSalesSpuByShopId: {},
    shopById: {},
    reviewsByShopId: {},
    reviewCursorByShopId: {},
    reviewQueryByShopId: {},
    orderById: {},
    threadByKey: {},
    skuById: {},
    wishes: null,
    wishQuote: null,
    wishQuoteBlocked: null,
    wishPromptGroups: [],
    mine: null,
    search: null,
  }
}

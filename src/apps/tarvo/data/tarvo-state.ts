/*
 * Describes what the ordering pages keep in memory and builds its empty start. The main lists
 * begin as null, which stays distinct from a list that was loaded and is empty. The tables begin
 * empty and are filled by id; several share the shop's id, so a menu, its cursor and its best
 * seller lie in separate tables and have to change together.
 */
import type {
  TarvoCartShop,
  TarvoDish,
  TarvoMineStats,
  TarvoOrder,
  TarvoReview,
  TarvoSearchResult,
  TarvoShop,
  TarvoShopCard,
  TarvoSkuDetail,
  TarvoStreet,
  TarvoStreetCategory,
  TarvoThread,
  TarvoWish,
  TarvoWishPromptGroup,
  TarvoWishQuote,
} from './tarvo-records'

/**
 * A key that isn't there reads as undefined despite the type. For a cursor that differs from null,
 * which means complete.
 */
type ById<T> = Record<string, T>

export type TarvoReviewRating = 'all' | 'good' | 'bad'

/**
 * Kept once per shop beside the reviews and their cursor, so a new filter means replacing all
 * three.
 */
export interface TarvoReviewQuery {
  mine: boolean
  rating: TarvoReviewRating
  characterId: string
}

export interface TarvoStreetEntry {
  street: TarvoStreet
  categories: TarvoStreetCategory[]
  shopsByCategory: ById<TarvoShopCard[]>
  dishesByShopId: ById<TarvoDish[]>
}

export interface TarvoState {
  /** Of the last cart change that failed; told once. */
  lastError: string | null
  shops: TarvoShopCard[] | null
  shopsNextCursor: string | null
  blockedShopIds: string[]
  cartReady: boolean
  cartItemCount: number
  cartShops: TarvoCartShop[]
  orders: TarvoOrder[] | null
  streets: TarvoStreet[] | null
  streetById: ById<TarvoStreetEntry>
  dishesByShopId: ById<TarvoDish[]>
  /** An entry that is null means that the whole menu is there; so with the reviews. */
  dishCursorByShopId: ById<string | null>
  topSalesSpuByShopId: ById<string | null>
  shopById: ById<TarvoShop>
  reviewsByShopId: ById<TarvoReview[]>
  reviewCursorByShopId: ById<string | null>
  reviewQueryByShopId: ById<TarvoReviewQuery>
  orderById: ById<TarvoOrder>
  threadByKey: ById<TarvoThread>
  skuById: ById<TarvoSkuDetail>
  wishes: TarvoWish[] | null
  wishQuote: TarvoWishQuote | null
  wishQuoteBlocked: 'daily_limit' | null
  wishPromptGroups: TarvoWishPromptGroup[]
  mine: TarvoMineStats | null
  search: TarvoSearchResult | null
}

/**
 * Builds new lists and tables on each call, so two states share none of them.
 */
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

/*
 * Arranges a search result for the page and words the distances to its shops.
 */
import type { TarvoSearchResult, TarvoSearchSku, TarvoShopCard } from '../data/tarvo-records'

export type SearchSort = 'default' | 'rating'

const DISHES_SHOWN = 4

export interface FoundShop {
  shop: TarvoShopCard
  dishes: TarvoSearchSku[]
}

/** Shops with their dishes, and the dishes of shops that weren't found themselves. */
export function arrangeFound(
  { shops, skus }: Pick<TarvoSearchResult, 'shops' | 'skus'>,
  blocked: readonly string[],
  sort: SearchSort,
): { shops: FoundShop[]; related: TarvoSearchSku[] } {
  const found = shops
    .filter(({ id }) => !blocked.includes(id))
    .map((shop) => ({
      shop,
      dishes: skus.filter(({ shopId }) => shopId === shop.id).slice(0, DISHES_SHOWN),
    }))
  // An unrated shop counts as -1 and so comes after one rated 0. The sort works in place, but on
  // the new array made above.
  if (sort === 'rating') found.sort((a, b) => (b.shop.ratingAvg ?? -1) - (a.shop.ratingAvg ?? -1))
  // Built from all found shops, so a dish cut off by the limit of four doesn't turn up among the
  // related ones.
  const known = new Set([...blocked, ...shops.map(({ id }) => id)])
  return { shops: found, related: skus.filter(({ shopId }) => !known.has(shopId)) }
}

/**
 * The unit is chosen before rounding, so 0.9996 km reads 1000m.
 */
export const distanceFromHere = (km: number): string =>
  km < 1 ? `${Math.round(km * 1000)}m` : `${km.toFixed(1)}km`

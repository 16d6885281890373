/*
 * Covers the arranging of found shops, the wording of distances and the search history, the last
 * with a Map in place of the device's store.
 */
import { expect, test } from 'vitest'
import type { TarvoSearchSku, TarvoShopCard } from '../data/tarvo-records'
import { arrangeFound, distanceFromHere } from './found-shops'
import { SearchHistory } from './search-history'

const shop = (id: string, ratingAvg: number | null) => ({ id, ratingAvg }) as TarvoShopCard
const dish = (id: string, shopId: string) => ({ id, shopId }) as TarvoSearchSku

test('blocked shops take their dishes with them, and unrated shops come last', () => {
  const shops = [shop('new', null), shop('blocked', 5), shop('good', 4)]
  // Five dishes, one more than a shop may show.
  const skus = [...'12345'].map((id) => dish(id, 'good'))
  const found = arrangeFound(
    {
      shops,
      skus: [...skus, dish('hidden', 'blocked'), dish('gone', 'blocked too'), dish('else', 'elsewhere')],
    },
    ['blocked', 'blocked too'],
    'rating',
  )
  // 'new' stood first in the input but has no rating, so it moves behind 'good'.
  expect(found.shops.map(({ shop: { id }, dishes }) => [id, dishes.length])).toEqual([
    ['good', 4],
    ['new', 0],
  ])
  // 'gone' is left out although its shop was never found: being on the blocked list is enough.
  expect(found.related.map(({ id }) => id)).toEqual(['else'])
})

test.each([
  [0.35, '350m'],
  [0.9996, '1000m'],
  [2, '2.0km'],
])('%d km is %s away', (km, text) => expect(distanceFromHere(km)).toBe(text))

test('the history holds twelve texts, each once, and survives a damaged store', () => {
  const stored = new Map<string, string>()
  const store = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
    removeItem: (key: string) => void stored.delete(key),
  }
  const history = new SearchHistory(store)
  // Thirteen texts go in and the first, 面0, falls off the end.
  for (let n = 0; n < 13; n += 1) history.add(history.read(), `面${n}`)
  // 面5 moves to the front instead of being added twice, so twelve remain and 面12 becomes second.
  history.add(history.read(), '面5')
  expect(history.read()).toHaveLength(12)
  expect(history.read().slice(0, 2)).toEqual(['面5', '面12'])
  // An entry that isn't a string is dropped alone, while unreadable JSON below gives an empty
  // history.
  stored.set('tarvo.search.history', '["a", 3]')
  expect(history.read()).toEqual(['a'])
  stored.set('tarvo.search.history', '{')
  expect(history.read()).toEqual([])
})

/*
 * Checks the pure parts of the search: how ranges are built and worded, which moments they cover,
 * where words are found and what a result shows. Raw items go through the normalizer first, so the
 * matchers see entries in the form they take as input.
 */
import { expect, test } from 'vitest'
import { normalizeCollectItem } from '../data/normalize-item'
import { dateRangeLabel, stepDateRange } from './date-range'
import { dateRangeBounds, hasSearchCriteria, occurredBounds } from './search-criteria'
import { matchSearchField, matchSourceOffset, searchResultSnippet, showZhForMatch } from './search-matches'

test('a range reaches to the end of its last day, and needs a day that exists', () => {
  // 2023 had no 29 February, so the date counts as absent, and a query of one space does too.
  expect(hasSearchCriteria({ query: ' ', start: '2023-02-29', end: '' })).toBe(false)
  // Months count from 0, so 2 is March; local midnights keep the test independent of the time
  // zone.
  const midnight = (day: number) => new Date(2024, 2, day).getTime()
  expect(dateRangeBounds({ start: '2024-03-05', end: '2024-03-05' })).toEqual({
    start: midnight(5),
    end: midnight(6),
  })
  expect(occurredBounds({ start: '', end: '2024-03-31' })).toEqual({
    occurredFrom: null,
    occurredTo: new Date(2024, 3, 1).toISOString(),
  })
})

test('two taps make a range, in whichever order; the third begins another', () => {
  const second = stepDateRange('2024-03-10', '', '2024-03-05')
  expect(second).toEqual({ start: '2024-03-05', end: '2024-03-10' })
  // A finished range is dropped even when the new day lies inside it.
  expect(stepDateRange(second.start, second.end, '2024-03-07')).toEqual({ start: '2024-03-07', end: '' })
  expect(dateRangeLabel('2024-03-30', '2024-04-02')).toBe('3月30日–4月2日')
  expect(dateRangeLabel('2024-03-30', '2024-03-30')).toBe('3月30日')
})

test('words are found however they are written, and where they stand', () => {
  // Full-width and half-width letters stand here so that a match depends on the folding.
  const item = normalizeCollectItem({ bodyText: '🌊 Ｗorld ｱﾊﾟ', zhTranslation: '世界', title: '海' })
  expect(['world', 'WORLD ', '世界', '海', '山', ' '].map((query) => matchSearchField(item, query))).toEqual([
    'body',
    'body',
    'zh',
    'meta',
    null,
    null,
  ])
  expect(matchSourceOffset(item, 'world')).toBe(2)
  expect([showZhForMatch(item, '世界'), showZhForMatch(item, '海')]).toEqual([true, null])
})

test.each([
  [{ bodyText: '字'.repeat(73) }, `${'字'.repeat(72)}…`],
  [{ bodyText: '字'.repeat(72) }, '字'.repeat(72)],
  [{ media: [{ kind: 'image', objectKey: 'k' }] }, '图片收藏'],
  [
    { sourceAppId: 'tarvo', bodyText: 'tarvo.receipt.v1\n店名\t面馆\n菜\t牛肉面\t1\t100' },
    '外卖 面馆 · 牛肉面',
  ],
])('%o is listed as %s', (raw, snippet) => {
  // No entry but the receipt holds this query, so the others show their usual text or the name of
  // their medium.
  expect(searchResultSnippet(normalizeCollectItem(raw), '面')).toBe(snippet)
})

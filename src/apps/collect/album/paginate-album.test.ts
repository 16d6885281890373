/*
 * Checks the album from single line breaks up to whole pages: how text is cut, what may share a
 * page, how a place is found again and how a page is measured. Most cases build raw items, run
 * them through the real normalizing and paginating code, and compare the item ids or text ranges
 * per page. The heights are estimates from metrics, so no DOM is needed.
 */
import { expect, test } from 'vitest'
import { normalizeCollectItem } from '../data/normalize-item'
import { DEFAULT_ALBUM_PAGE_METRICS, measureAlbumPageMetrics } from './album-metrics'
import { findAnchorPageIndex, settledAlbumPageIndex } from './album-places'
import { breakAlbumText, breakAtWord } from './break-album-text'
import { paginateAlbum } from './paginate-album'

/**
 * Room for more than two default pages, so that the rules about photos and counts decide, not the
 * height.
 */
const TALL = { ...DEFAULT_ALBUM_PAGE_METRICS, capacity: 220 }
let count = 0
/**
 * The next id and a creation time one millisecond later keep the items apart; raw comes last and
 * may replace both.
 */
const item = (raw: object) =>
  normalizeCollectItem({ id: `i${count}`, createdAt: new Date(count++).toISOString(), ...raw })
const image = { kind: 'image', objectKey: 'k' }
const comment = (hostItemId: string, bodyText: string, raw = {}) =>
  item({ contentType: 'comment', hostItemId, bodyText, ...raw })
/** The entries of each page, as often as they have a piece there. */
const layout = (items: ReturnType<typeof item>[], metrics = TALL) =>
  paginateAlbum(items, metrics).map(({ fragments }) => fragments.map(({ itemId }) => itemId).join(' '))

// A Chinese character fills one of the 16 places, a Latin letter a little over half. Line breaks
// count in the length, and so do both code units of a wave, which makes two waves 4 long.
test.each([
  ['字'.repeat(100), 1, 16],
  ['a'.repeat(100), 1, 29],
  ['一\n二\n三', 2, 3],
  ['\n空', 1, 1],
  ['🌊🌊', 1, 4],
])('of %j, %i lines hold so much', (text, lines, length) => {
  expect(breakAlbumText(text, lines, text.startsWith('🌊') ? 2 : 16).text).toHaveLength(length)
})

test('a page ends between words, and none begins with a comma', () => {
  const cut = (text: string, at: number) =>
    breakAtWord({ text: text.slice(0, at), rest: text.slice(at), lines: 1 }).text
  // A cut inside a word goes back to the space before it, and one right after a space stays.
  // Without a space there is nothing to go back to. A comma takes the character before it along to
  // the next page, unless that would leave this page empty.
  expect([
    cut('with flour on', 8),
    cut('with flour on', 5),
    cut('面包flour', 4),
    cut('a'.repeat(50), 30),
    cut('一只猫，睡着', 3),
    cut('猫，睡着', 1),
  ]).toEqual(['with ', 'with ', '面包fl', 'a'.repeat(30), '一只', '猫'])
})

test('a page holds four entries, and photos of one entry unless they were posted together', () => {
  const notes = Array.from({ length: 5 }, () => item({ bodyText: '短' }))
  expect(layout(notes).map((page) => page.split(' ').length)).toEqual([4, 1])
  const photos = { media: [image, image] }
  expect(layout([item({ id: 'a', ...photos })])).toEqual(['a', 'a'])
  // The source app is what lets both photos share a page here; the media are the same as in the
  // case above.
  expect(layout([item({ id: 'a', ...photos, sourceAppId: 'vidavodidoraredezid' })])).toEqual(['a a'])
  expect(layout([item({ id: 'a', media: [image] }), item({ id: 'b', media: [image] })])).toEqual(['a', 'b'])
  // An item without words or media leaves no fragment, and pages without fragments are dropped.
  expect([layout([]), layout([item({})])]).toEqual([[], []])
})

test('a long text goes on where it stopped, without a header', () => {
  const bodyText = '长'.repeat(400)
  const pages = paginateAlbum([item({ id: 'a', bodyText, title: '题' })])
  const parts = pages.flatMap(({ fragments }) => fragments)
  expect(parts.map(({ text }) => text).join('')).toBe(bodyText)
  // On 100 units, space 8, title 12 and bottom 10 leave 70 on the first page: 8 lines of 7.87, or
  // 128 characters. Later pages give up 14 + 10 and hold 9 lines, so the third part starts at 128
  // + 144 = 272.
  expect(parts.map(({ sourceStart, showHeader }) => [sourceStart, showHeader])).toEqual([
    [0, true],
    [128, false],
    [272, false],
  ])
  expect(pages.every(({ usedUnits }) => usedUnits <= 100)).toBe(true)
})

test('comments stand below their entry; a short one moves whole, a very long one is cut', () => {
  const host = item({ id: 'h', bodyText: '长'.repeat(16 * 6) })
  // The host comes last in the input and still stands first; a comment whose host is not among the
  // items is left out.
  expect(layout([comment('h', '好', { id: 'c' }), comment('gone', '无'), host], TALL)).toEqual(['h c'])
  const small = DEFAULT_ALBUM_PAGE_METRICS
  // Six host lines leave about 35 units. Head and frame of a comment take 27 of them, so not even
  // one line fits and the comment moves on whole.
  expect(layout([host, comment('h', '字'.repeat(60), { id: 'c' })], small)).toEqual(['h', 'c'])
  const long = comment('h', '字'.repeat(400), { id: 'c', zhTranslation: '译'.repeat(20) })
  // Takes the last fragment of each page, which leaves the host's own piece out wherever the
  // comment follows it.
  const parts = paginateAlbum([host, long], small).flatMap(({ fragments }) => fragments.slice(-1))
  const cut = parts.filter(({ itemId }) => itemId === 'c')
  expect(cut.length).toBeGreaterThan(2)
  expect(cut.map(({ text }) => text).join('')).toBe(long.bodyText)
  // The short translation runs out before the body does, so later pieces carry empty text, yet
  // nothing of it is lost or repeated.
  expect(cut.map(({ zhText }) => zhText).join('')).toBe(long.zhTranslation)
})

test('a receipt is cut between its dishes', () => {
  const dishes = Array.from({ length: 30 }, (_, index) => `菜\t菜${index}\t1\t100`)
  const bodyText = ['tarvo.receipt.v1', '店名\t面馆', '订单号\t1234', ...dishes, '实付\t3000'].join('\n')
  const pages = paginateAlbum([item({ sourceAppId: 'tarvo', bodyText })])
  const texts = pages.map(({ fragments }) => fragments[0]?.text ?? '')
  expect(texts.length).toBeGreaterThan(2)
  // The order number belongs to the first part alone and the sum paid to the last one.
  expect(texts.map((text) => [text.includes('订单号'), text.includes('实付')])).toEqual(
    texts.map((_, index) => [index === 0, index === texts.length - 1]),
  )
  // Counting the dish lines over all parts shows that none is lost or doubled at a cut.
  expect(texts.join('\n').match(/^菜\t/gm)).toHaveLength(30)
  // Names that take two lines leave room for fewer.
  const narrow = paginateAlbum([item({ sourceAppId: 'tarvo', bodyText })], {
    ...DEFAULT_ALBUM_PAGE_METRICS,
    dishNameWidth: 1,
  })
  expect(narrow.length).toBeGreaterThan(pages.length)
})

test('a place is found again by its words, its photo or its entry', () => {
  const pages = paginateAlbum([
    item({ id: 'a', bodyText: '长'.repeat(300), media: [image] }),
    item({ id: 'b', bodyText: '短' }),
  ])
  const at = (itemId: string, sourceOffset: number | null, mediaKey: string | null = null) =>
    findAnchorPageIndex(pages, { itemId, sourceOffset, mediaKey, pageIndex: 0 })
  const photoPage = pages.findIndex(({ fragments }) => fragments.some(({ kind }) => kind === 'image'))
  // The first page holds 10 lines of 16, so offset 200 lies on page 1, where the text also ends;
  // an offset past the end leads there too. Without offset and photo the entry's first page
  // counts, and an unknown entry gives -1.
  expect([at('a', 200), at('a', 9999), at('a', null, 'image:k'), at('a', null), at('gone', 0)]).toEqual([
    1,
    1,
    photoPage,
    0,
    -1,
  ])
  // Each page leads back to itself, also one that begins with the end of an entry.
  for (const { index, anchorItemId, anchorSourceOffset, anchorMediaKey } of pages) {
    expect(at(anchorItemId ?? '', anchorSourceOffset, anchorMediaKey)).toBe(index)
  }
})

test('the scroller has arrived when it rests, on the page that was meant', () => {
  const at = (scrollLeft: number, pendingTargetIndex: number | null) =>
    settledAlbumPageIndex({ pageWidth: 100, pageCount: 4, scrollLeft, pendingTargetIndex })
  // While a target is pending, 5 px away is still on the way but 1 px is close enough. Without one
  // the nearest page counts, 1.6 becoming 2, and 900 is held at the last page.
  expect([at(305, 3), at(299, 3), at(160, null), at(900, null)]).toEqual([null, 3, 2, 3])
  expect(settledAlbumPageIndex({ pageWidth: 0, pageCount: 4, scrollLeft: 0 })).toBeNull()
})

test('a page is measured in the font that is shown on it', () => {
  expect(measureAlbumPageMetrics({})).toMatchObject({ capacity: 100, textLineWidth: 16, textLineUnits: 7.87 })
  const page = { width: 332, height: 740, fontSize: 16, lineHeight: 29.12 }
  expect(measureAlbumPageMetrics(page)).toMatchObject({ capacity: 200, textLineWidth: 18 })
})

/*
 * Checks how the album groups pieces, reveals comments, keeps the reader's place, holds back new
 * pages and reads touches. The composables run in an effectScope, since there is no component to
 * own their watchers. Time is faked throughout, so waits are stepped through by hand, and
 * openAlbum stands in for the scroller with a plain index and a list of calls.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, reactive, ref, shallowRef } from 'vue'
import { readAlbumAnchor, writeAlbumAnchor } from '../data/album-anchor'
import { normalizeCollectItem } from '../data/normalize-item'
import type { AlbumFragment, AlbumPage } from './album-records'
import { canAddComment, shouldRevealArrivedComment } from './comment-threads'
import { albumEntryVariant, groupAlbumEntries } from './group-album-entries'
import { paginateAlbum } from './paginate-album'
import { useAlbumPlace } from './use-album-place'
import { useAlbumTouch } from './use-album-touch'
import { useRestingPages } from './use-resting-pages'

// The clock stands still until a test advances it, so the checks on either side of a delay don't
// depend on how fast the machine is.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('pieces that follow each other make one entry', () => {
  const { appearance } = normalizeCollectItem({})
  // Carries just a few fields of a fragment, hence the cast through unknown.
  const piece = (itemId: string, key: string, rows: string[] = []) =>
    ({ itemId, key, kind: 'wallet', appearance, walletDetailRowKeys: rows }) as unknown as AlbumFragment
  // The last piece has the same itemId as the first two, but 'b' stands between them, so it starts
  // an entry of its own. An entry takes its key from its first piece and gathers the rows of all
  // its pieces.
  const pieces = [piece('a', '1', ['note']), piece('a', '2', ['amount']), piece('b', '3'), piece('a', '4')]
  const entries = groupAlbumEntries(pieces)
  expect(entries.map(({ key, walletDetailRowKeys }) => [key, walletDetailRowKeys])).toEqual([
    ['album-entry:1', ['note', 'amount']],
    ['album-entry:3', []],
    ['album-entry:4', []],
  ])
  expect([albumEntryVariant('a'), albumEntryVariant('abc')]).toEqual([1, 0])
})

test('a comment that arrives is shown when its thread is on the page', () => {
  const comment = (id: string) => normalizeCollectItem({ id, contentType: 'comment', hostItemId: 'h' })
  const items = [normalizeCollectItem({ id: 'h' }), comment('old'), comment('new')]
  // The host 'h' itself isn't on the page; its comment 'old' is, and that is enough for the thread
  // to count as visible.
  const place = { isCovered: false, knownIds: new Set(['h', 'old']), pageItemIds: ['old'], items }
  const shows = (changes = {}) => shouldRevealArrivedComment({ item: comment('new'), ...place, ...changes })
  // In order: a new answer in view, another page in view, an album that is covered, and a comment
  // that was known before.
  expect([
    shows(),
    shows({ pageItemIds: ['other'] }),
    shows({ isCovered: true }),
    shows({ item: items[1] }),
    // It came with its entry, from further back.
    shows({ knownIds: new Set(['old']) }),
  ]).toEqual([true, false, false, false, false])
  // Ten comments fill a thread; with nine there is room for one more.
  const ten = Array.from({ length: 10 }, (_, index) => comment(`c${index}`))
  expect([canAddComment(ten, 'h'), canAddComment(ten.slice(1), 'h')]).toEqual([false, true])
})

function openAlbum(given: { hasMore: boolean; hasMoreOlder?: boolean; ids: string[] }) {
  // Each entry is paginated by itself, so that short ones don't share a page and a page index can
  // stand for an id.
  const pagesOf = (ids: string[]) =>
    ids.flatMap((id) => paginateAlbum([normalizeCollectItem({ id, bodyText: id, createdAt: '2026-01-01' })]))
  // Pages that were laid out separately are numbered anew, because their indexes have to run
  // through the whole album.
  const number = (pages: AlbumPage[]) => pages.map((page, index) => ({ ...page, index }))
  const pages = shallowRef(number(pagesOf(given.ids)))
  const currentIndex = ref(0)
  const scrolled: number[] = []
  const onNearStart = vi.fn()
  const scope = effectScope()
  const { hasMore, hasMoreOlder = false } = given
  const place = scope.run(() =>
    useAlbumPlace({
      given: reactive({ folderId: 'f', hasMore, hasMoreOlder, openAtEnd: !hasMore }),
      pages,
      turning: {
        currentIndex,
        cancel: () => undefined,
        clamped: (index) => Math.min(pages.value.length - 1, index),
        scrollTo: (index) => void scrolled.push(index),
      },
      onNewNotebook: () => undefined,
      onNearEnd: () => undefined,
      onNearStart,
    }),
  )!
  // Watchers run after the change, so the new pages have to be awaited before anything is checked.
  const show = async (ids: string[]) => {
    pages.value = number(pagesOf(ids))
    await nextTick()
  }
  return { place, currentIndex, scrolled, onNearStart, show, scope }
}

test('a notebook opens at its end, and older pages in front of it move nothing', async () => {
  // The saved place is on 'a', yet the album is expected to open at 'c': with hasMore false,
  // openAtEnd is true and goes before the saved place.
  writeAlbumAnchor('f', { itemId: 'a', sourceOffset: 0, mediaKey: null, pageIndex: 0 })
  const { place, currentIndex, onNearStart, show } = openAlbum({
    hasMore: false,
    hasMoreOlder: true,
    ids: ['a', 'b', 'c'],
  })
  expect(currentIndex.value).toBe(2)
  currentIndex.value = 1
  // Keeping page 1 saves 'b' as the place, and being this close to the front asks for older pages
  // once.
  place.keep(1)
  expect(readAlbumAnchor('f')?.itemId).toBe('b')
  expect(onNearStart).toHaveBeenCalledOnce()
  // Two pages come in front, so 'b' moves from index 1 to 3 and the current index has to follow.
  await show(['x', 'y', 'a', 'b', 'c'])
  expect(currentIndex.value).toBe(3)
  // Now 'b' is gone. The index stays at 3, where 'c' stands, instead of jumping to another end of
  // the album.
  await show(['x', 'y', 'a', 'c'])
  expect(currentIndex.value).toBe(3)
})

test('a place from the last visit is found as soon as its entry is loaded', async () => {
  // The saved pageIndex 9 fits neither list; the entry is found by its id, at index 4, once it has
  // been loaded.
  writeAlbumAnchor('f', { itemId: 'z', sourceOffset: 0, mediaKey: null, pageIndex: 9 })
  const { currentIndex, show } = openAlbum({ hasMore: true, ids: ['a', 'b', 'c'] })
  expect(currentIndex.value).toBe(0)
  await show(['a', 'b', 'c', 'y', 'z'])
  expect(currentIndex.value).toBe(4)
})

test('new pages wait until the finger has gone and the album rests', async () => {
  const fresh = shallowRef<readonly string[]>(['a'])
  const scope = effectScope()
  const resting = scope.run(() => useRestingPages(fresh))!
  resting.hold()
  fresh.value = ['older', 'a']
  await nextTick()
  // An empty touches list means that no finger is left on the screen.
  resting.letGo({ touches: [] } as unknown as TouchEvent)
  vi.advanceTimersByTime(100)
  // The scroll comes 100 ms after the finger has gone. The old pages are still there 100 ms later
  // and the new ones have come after another 100, so letting go isn't enough while the album still
  // moves.
  resting.onScroll()
  vi.advanceTimersByTime(100)
  expect(resting.pages.value).toEqual(['a'])
  vi.advanceTimersByTime(100)
  expect(resting.pages.value).toEqual(['older', 'a'])
  scope.stop()
})

test('a tap, a long press and a swipe are told apart', () => {
  const entry = document.createElement('div')
  entry.dataset.albumItem = 'i'
  entry.append(document.createElement('p'), document.createElement('button'))
  document.body.replaceChildren(entry)
  const on = { touch: vi.fn(), tap: vi.fn(), longPress: vi.fn() }
  const touch = effectScope().run(() => useAlbumTouch(on))!
  // Holds only what the handlers are given here: a real element as target, a position, and stubs
  // for the two calls that stop an event.
  const event = (selector: string, clientX = 0) => {
    const target = document.querySelector(selector)
    const prevented = { preventDefault: vi.fn(), stopPropagation: vi.fn() }
    return { target, clientX, clientY: 0, pointerType: 'touch', ...prevented } as unknown as PointerEvent
  }
  // Follows the order of a browser, where the click comes after the finger is lifted. So a long
  // press is followed by a click as well, and that must not count as a tap.
  const press = (selector: string, ms: number, movedTo = 0) => {
    touch.onPointerdown(event(selector))
    touch.onPointermove(event(selector, movedTo))
    vi.advanceTimersByTime(ms)
    touch.onPointerup()
    touch.onClick(event(selector))
  }
  press('p', 100)
  expect([on.tap.mock.calls.length, on.longPress.mock.calls.length]).toEqual([1, 0])
  press('p', 600)
  // The finger stays down just as long but has moved 30 px, which makes it a swipe: neither count
  // goes up.
  press('p', 600, 30)
  expect([on.tap.mock.calls.length, on.longPress.mock.calls]).toEqual([1, [['i']]])
  vi.advanceTimersByTime(500)
  // A button inside the entry keeps its presses to itself, so both counts stay at one.
  press('button', 600)
  expect(on.tap).toHaveBeenCalledOnce()
  expect(on.longPress).toHaveBeenCalledOnce()
})

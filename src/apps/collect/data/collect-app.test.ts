/*
 * Runs the whole notebook app against a replaced `fetch`, signal and command router. A test sets
 * `answers` to decide what the server says, calls actions or the captured command handler, and
 * then looks at the store, the requests sent or the submitted signal. Mocks and app are made anew
 * before each test, so no store state carries over. Entries are named after their day in January
 * 2026, which lets the expected order be read off the ids.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AppServiceDeps } from '@/core/app-service'
import type { CommandHandler } from '@/core/gateway/command-router'
import { createCollectApp } from './collect-app'

const submit = vi.fn()
const answers = vi.fn<(url: URL) => object | Promise<object>>()
/**
 * Set when the app registers itself in `beforeEach`, so that a test can send commands as the
 * router would.
 */
let handle: CommandHandler
let app: ReturnType<typeof createCollectApp>

/**
 * `more` is spread last and may replace the id: entry(8, { id: 'new' }) falls on the same day as
 * e8 but is another entry.
 */
const entry = (day: number, more: object = {}) => ({
  id: `e${day}`,
  occurredAt: new Date(Date.UTC(2026, 0, day)).toISOString(),
  ...more,
})
const days = (...given: number[]) => given.map((day) => entry(day))
/**
 * Ids in the order of the store; a notebook with nothing loaded gives an empty string.
 */
const shown = (folderId = 'f') =>
  (app.store.getState().itemsByFolderId[folderId] ?? []).map(({ id }) => id).join(' ')
/**
 * The status travels inside the body, where the replaced `fetch` picks it up and makes it the HTTP
 * status.
 */
const refusal = (error: string) => ({ status: 400, error })
/**
 * Keeps only the last part of the path and the query, such as 'items?limit=80&order=desc'.
 */
const asked = () =>
  vi.mocked(fetch).mock.calls.map(([url]) => {
    const { pathname, search } = new URL(String(url))
    return `${pathname.split('/').at(-1)}${search}`
  })

function deferred() {
  // The promise runs its executor at once, so the real `resolve` is in place before the return;
  // the first value only satisfies the compiler.
  let resolve: (answer: object) => void = () => undefined
  const promise = new Promise<object>((settle) => (resolve = settle))
  return { promise, resolve }
}

beforeEach(() => {
  submit.mockReset().mockResolvedValue({ ok: true })
  // Unless a test says otherwise, each page is e9, e8, e7, newest first, with more to be had at
  // c1.
  answers.mockReset().mockReturnValue({ items: days(9, 8, 7), hasMore: true, nextCursor: 'c1' })
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url) => {
    // Awaiting lets a test answer with a plain object or with a promise that it holds open.
    const body = await answers(new URL(String(url)))
    return Response.json(body, { status: 'status' in body ? Number(body.status) : 200 })
  })
  // Holds just the dependencies that `createCollectApp` takes apart, hence the cast.
  app = createCollectApp({
    signal: { submit },
    commandRouter: { register: (_: string, handler: CommandHandler) => (handle = handler) },
    httpBase: 'http://phone.test/',
    getAccessToken: () => null,
  } as unknown as AppServiceDeps)
})
afterEach(() => {
  vi.restoreAllMocks()
  // Done here and not in the test that uses fake timers, so that the real ones return even if it
  // fails midway.
  vi.useRealTimers()
})

test('a notebook opens on its newest entries and goes back from there', async () => {
  await app.actions.loadFolderItems('f')
  expect(shown()).toBe('e7 e8 e9')
  answers.mockReturnValue({ items: days(7, 6, 5), hasMore: false })
  // Two calls at the same moment must share one request, and e7, which is in both pages, must show
  // once.
  await Promise.all([app.actions.loadOlderFolderItems('f'), app.actions.loadOlderFolderItems('f')])
  expect(shown()).toBe('e5 e6 e7 e8 e9')
  // The last page said that nothing is left, so this call sends no request; the list below stays
  // at two.
  await app.actions.loadOlderFolderItems('f')
  expect(asked()).toEqual(['items?limit=80&order=desc', 'items?cursor=c1&limit=80&order=desc'])
})

test.each([
  ['ignores the order', () => ({ items: days(1, 2), hasMore: true, nextCursor: 'c1' })],
  [
    'refuses the order',
    ({ searchParams }: URL) =>
      searchParams.has('order')
        ? refusal('collection_order_invalid')
        : { items: days(1, 2), hasMore: true, nextCursor: 'c1' },
  ],
])('a server that %s is read forward', async (_what, answer) => {
  answers.mockImplementation(answer)
  await app.actions.loadFolderItems('f')
  answers.mockReturnValue({ items: days(2, 3) })
  await app.actions.loadOlderFolderItems('f')
  await app.actions.loadMoreFolderItems('f')
  expect(shown()).toBe('e1 e2 e3')
  // Reading forward asks for 40 and names no order, whereas reading back asks for 80 with
  // order=desc.
  expect(asked().at(-1)).toBe('items?cursor=c1&limit=40')
})

test('a place that the server has forgotten is found anew', async () => {
  await app.actions.loadFolderItems('f')
  // Every request with a cursor is refused, and one without gets e9 alone. That only e9 shows in
  // the end proves that the window was replaced and not merged.
  answers.mockImplementation(({ searchParams }) =>
    searchParams.has('cursor') ? refusal('collection_cursor_invalid') : { items: days(9) },
  )
  await app.actions.loadOlderFolderItems('f')
  expect(shown()).toBe('e9')
})

test('a page that was under way when the notebook was read anew is dropped', async () => {
  await app.actions.loadFolderItems('f')
  const late = deferred()
  // Only the next request is held open; the reload after it gets the default page. The old page
  // must start before the reload and arrive after it.
  answers.mockReturnValueOnce(late.promise)
  const older = app.actions.loadOlderFolderItems('f')
  await app.actions.loadFolderItems('f')
  late.resolve({ items: days(1) })
  await older
  expect(shown()).toBe('e7 e8 e9')
})

test('what another persona had asked for never shows', async () => {
  const late = deferred()
  answers.mockReturnValue(late.promise)
  const loads = [
    app.actions.loadFolders(),
    app.actions.loadFolderItems('f'),
    app.actions.loadItem('e1'),
    app.actions.refreshItemIntoLoadedPrefix('e1', 'f'),
  ]
  app.actions.resetLocal()
  // One answer carries folders, items and an item, so it suits all four requests that were open
  // during the reset.
  late.resolve({ folders: [{ id: 'f' }], items: days(1), item: entry(1) })
  await Promise.all(loads)
  expect(app.store.getState()).toMatchObject({ folders: [], itemsByFolderId: {}, itemsById: {} })
})

test('a deleted entry takes its comments along and no page brings it back', async () => {
  answers.mockReturnValue({
    items: days(9),
    attachedComments: [entry(10, { contentType: 'comment', hostItemId: 'e9' })],
    hasMore: true,
    nextCursor: 'c1',
  })
  await app.actions.loadFolderItems('f')
  expect(shown()).toBe('e9 e10')
  // The page still lists e9, although it was just deleted; e9 has to be left out, and so does its
  // comment e10.
  answers.mockReturnValue({ items: days(9, 8) })
  await app.actions.deleteItem('e9', 'f')
  // The notebook is filled up again from what lies before.
  expect(shown()).toBe('e8')
})

// The window is e7 to e9 with older entries still to load. An entry of day 1 stays out, as
// whatever lies between it and e7 isn't loaded. A comment follows its host and not its own date.
test.each([
  ['between those shown', entry(8, { id: 'new' }), true],
  ['after the newest', entry(12, { id: 'new' }), true],
  ['before the oldest, where more is left to load', entry(1, { id: 'new' }), false],
  ['a comment on one that is shown', entry(1, { id: 'new', hostItemId: 'e7' }), true],
  ['a comment on one that is not', entry(8, { id: 'new', hostItemId: 'e1' }), false],
])('one entry comes in %s', async (_where, item, isShown) => {
  await app.actions.loadFolderItems('f')
  answers.mockReturnValue({ item })
  await app.actions.refreshItemIntoLoadedPrefix('new', 'f')
  expect(shown().includes('new')).toBe(isShown)
  // The entry itself is kept by id in every case, whether or not the window takes it in.
  expect(app.store.getState().itemsById.new).toBeDefined()
})

test('an edit that the server has taken shows even when reading it back fails', async () => {
  answers.mockReturnValue({ items: [entry(1, { bodyText: 'hello', zhTranslation: '你好' })] })
  await app.actions.loadFolderItems('f')
  answers.mockReturnValue(refusal('offline'))
  await app.actions.updateItemBody({ itemId: 'e1', folderId: 'f', bodyText: 'bye' })
  // The translation belonged to the old words, so it goes when they change.
  expect(app.store.getState().itemsByFolderId.f?.[0]).toMatchObject({ bodyText: 'bye', zhTranslation: null })
})

test('a deleted notebook’s entries are looked for in the default one', async () => {
  // The two notebooks are told apart by path: 'home' answers with e2, any other with e1.
  answers.mockImplementation(({ pathname }) =>
    pathname.endsWith('/folders')
      ? { folders: [{ id: 'home', isDefault: true }] }
      : { items: days(pathname.includes('home') ? 2 : 1) },
  )
  await app.actions.loadFolderItems('f')
  await app.actions.deleteFolder('f')
  expect([shown('f'), shown('home')]).toEqual(['', 'e2'])
})

test('collecting sends only what is there, and people only with their names', async () => {
  await app.actions.ingest(
    { sourceKind: '', bodyText: '', title: '', relatedCharacterId: 'a', media: [] },
    'event',
  )
  const options = { mode: 'interactive', once: true }
  // An empty kind becomes 'manual', and an empty body is still sent. The title, the media and the
  // character without a name are left out.
  const payload = { sourceKind: 'manual', bodyText: '' }
  expect(submit).toHaveBeenCalledWith('radezazeravavu', 'collection.ingest', payload, 'event', options)
})

test('somebody who never stops thinking has stopped after ten seconds', () => {
  // Comes before the first command, so that the expiry and the passing time are taken from the
  // same clock.
  vi.useFakeTimers()
  const notebook = '0b5f2c1e-1111-4222-8333-444455556666'
  const command = (commandType: string, payload: Record<string, unknown>) =>
    handle({ type: 'cmd.frontend', appId: 'radezazeravavu', commandType, payload })
  const start = (ticketId: string, conversationLocalId = notebook) =>
    command('radezazeravavu.npc_thinking_start', { conversationLocalId, ticketId })
  start(notebook)
  start(notebook, 'not-a-notebook')
  expect(Object.keys(app.store.getState().thinking)).toEqual([notebook])
  vi.advanceTimersByTime(9_900)
  expect(app.store.getState().thinking).not.toEqual({})
  // Makes 11 seconds in all: the ticket has to outlast 9.9 seconds and be gone by 11, which leaves
  // the sweep some room after the tenth.
  vi.advanceTimersByTime(1_100)
  expect(app.store.getState().thinking).toEqual({})
  start(notebook)
  command('radezazeravavu.npc_thinking_stop', { conversationLocalId: notebook, ticketId: notebook })
  expect(app.store.getState().thinking).toEqual({})
})

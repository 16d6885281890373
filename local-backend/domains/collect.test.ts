/*
 * Checks the notebooks by writing through the signal handlers and reading back through the HTTP
 * routes. Each test gets a new backend under fake timers, and the handlers are caught while the
 * domain is being created. The tests cover paging, collecting a thing twice, access by others, and
 * what becomes of entries when their notebook goes.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { collect } from './collect'
import { createFakeBackend } from './fake-backend'

const BASE = '/v1/radezazeravavu'
let server: ReturnType<typeof createFakeBackend>
let signals: NonNullable<ReturnType<typeof collect>['signals']>

beforeEach(() => {
  vi.useFakeTimers()
  // Wraps the domain to keep hold of its signals, so that send can call a handler directly.
  server = createFakeBackend((backend) => {
    const domain = collect(backend)
    signals = domain.signals ?? {}
    return domain
  })
  return () => server.close()
})
afterEach(() => vi.useRealTimers())

const send = async (kind: string, payload: Record<string, unknown>, userId = server.userId) =>
  signals[`collection.${kind}`]!({ userId, clientEventId: 'e', envelope: {}, payload })
const folders = async () =>
  (await server.get(`${BASE}/folders`)).folders as { id: string; isDefault: boolean }[]
/**
 * The day serves as source reference too, so two notes of the same day are the same thing to
 * collect, and notes of different days are not.
 */
const note = (day: number) => ({
  sourceAppId: 'app',
  sourceRef: String(day),
  bodyText: `第${day}天`,
  occurredAt: new Date(Date.UTC(2026, 0, day)).toISOString(),
})

test('a notebook is read page by page, newest first', async () => {
  // Sent out of order on purpose: the pages must follow the time of the event, not the order of
  // arrival.
  for (const day of [2, 3, 1]) await send('ingest', note(day))
  const home = (await folders()).find(({ isDefault }) => isDefault)
  const read = (query: string) => server.get(`${BASE}/folders/${home?.id}/items?order=desc&limit=2${query}`)
  const page = await read('')
  expect(page).toMatchObject({ hasMore: true, items: [{ bodyText: '第3天' }, { bodyText: '第2天' }] })
  expect(await read(`&cursor=${page.nextCursor}`)).toMatchObject({
    hasMore: false,
    items: [{ bodyText: '第1天' }],
  })
  // An unknown cursor is an error and does not quietly start again at the first page.
  expect(await read('&cursor=gone')).toMatchObject({ error: 'collection_cursor_invalid' })
})

test('a thing is collected once, and nobody else reaches it', async () => {
  const first = await send('ingest', note(1))
  expect(await send('ingest', note(1))).toEqual({ ...first, alreadyCollected: true })
  const itemId = first.collectionItemId
  // For another user the entry is simply not found.
  await expect(send('delete', { itemId }, 'somebody')).rejects.toMatchObject({ status: 404 })
  const media = [{ kind: 'image', objectKey: 'corvane/somebody/a.png' }]
  await expect(send('ingest', { media })).rejects.toMatchObject({ code: 'object_key_not_owned' })
})

test('the entries of a deleted notebook move to the default one', async () => {
  // A new owner already has at least two notebooks, with the default one in front.
  const [home, other] = await folders()
  const { collectionItemId } = await send('ingest', { ...note(1), folderId: other?.id })
  await send('folder.delete', { folderId: other?.id })
  expect(await server.get(`${BASE}/items/${collectionItemId}`)).toMatchObject({
    item: { folderId: home?.id },
  })
  // The default notebook has to stay, as it takes in what other notebooks leave behind.
  await expect(send('folder.delete', { folderId: home?.id })).rejects.toMatchObject({ status: 409 })
})

/*
 * Runs the archive from the chat store down to an in-memory IndexedDB, which this import installs.
 * Each test shows message lists, commits pages or clears, waits until the delayed writes are
 * through, and then reads rows and tail back. Scopes, tombstones, the arrival count and the
 * database live on between tests, so every test works as a user of its own. The last tests turn to
 * the stores themselves and to a database that can't be opened.
 */
import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import { createAppStore } from '@/core/app-store'
import { CHAT_APP_ID, initialChatState, type ChatStore } from '../chat-state'
import { normalizeChatMessage, type ChatMessage } from '../rules/chat-message'
import { storedMessages, writeMessages } from '../stored-messages'
import { archiveWriteMark, isArchivedAfterMark, queueArchiveWrite } from './archive-marks'
import {
  hasArchivedPage,
  listArchivedMessages,
  readArchivedSnapshot,
  readArchivedTail,
} from './archive-reads'
import { clearConversationArchive, removeArchivedMessages } from './archive-removal'
import { commitArchivedTail, saveArchivedPageInfo } from './archive-tail'
import {
  bindArchiveWriter,
  pauseArchiveWrites,
  resumeArchiveWrites,
  setArchiveOwnerProvider,
} from './archive-writer'
import { getChatArchiveStore, openChatArchive } from './kv-database'
import { MemoryKvStore } from './kv-store'

const CHAT = 'dm:a:b'
let users = 0
let scope: [userId: string, vaId: string, conversationLocalId: string]
let store: ChatStore

beforeEach(() => {
  // A new user gives new keys and a new scope, so nothing left by the test before is found.
  scope = [`user${++users}`, 'va', CHAT]
  const [userId, vaId] = scope
  setArchiveOwnerProvider(() => ({ userId, vaId }))
  store = createAppStore(CHAT_APP_ID, initialChatState())
  bindArchiveWriter(store)
})

/**
 * The id contains the user's number because tombstones hold bare message ids for the whole run.
 * Time and order both follow n, so message(5) sorts before message(6).
 */
const message = (n: number, more = {}) =>
  normalizeChatMessage({
    id: `${users}-${n}`,
    conversationLocalId: CHAT,
    createdAt: new Date(Date.UTC(2026, 4, 1, 10, 0, n)).toISOString(),
    messageOrder: n,
    ...more,
  })
/**
 * Both ends are included, and each call builds new objects, which the writer doesn't know as
 * archived even when the ids are the same.
 */
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => message(from + i))
const numbers = (messages: readonly ChatMessage[] | null | undefined) =>
  messages?.map(({ messageOrder }) => Number(messageOrder))

/** Past the writer's pause and everything that it has queued. */
async function settled(): Promise<void> {
  // Has to be longer than the writer's delay of 40 ms, or its write might not be queued yet.
  await new Promise((resolve) => setTimeout(resolve, 60))
  // The queue runs in order, so this empty write finishes only after those before it.
  await queueArchiveWrite(async () => undefined)
}
const show = (messages: readonly ChatMessage[]) => writeMessages(store, CHAT, messages)

test('what a chat showed last is there the next time, and what comes in later joins it', async () => {
  expect(await readArchivedSnapshot(...scope)).toBeNull()
  const page = range(1, 150)
  show(page)
  await saveArchivedPageInfo(...scope, { hasMoreOlder: true, oldestCursor: null })
  await commitArchivedTail(...scope, page)
  // Comes before the writer's delay is over, so the timer of the first list is replaced and only
  // this longer list is written.
  show([...page, message(151), message(152, { id: 'temp:152' })])
  await settled()

  const snapshot = await readArchivedSnapshot(...scope)
  // The commit cuts 1 to 150 down to 51 to 150. Message 151 joins as the newest, which makes 101,
  // and the cut to 100 drops 51. The one with the temp id is never archived.
  expect(numbers(snapshot?.messages)).toEqual(numbers(range(52, 151)))
  expect(snapshot?.pageInfo).toEqual({
    hasMoreOlder: true,
    oldestCursor: { createdAt: message(52).createdAt, messageOrder: '52' },
  })
  // Rows aren't cut to the tail's length: 1 to 151 are all there.
  expect(await listArchivedMessages(...scope)).toHaveLength(151)
})

test('a changed copy replaces its row and its place in the tail', async () => {
  // Writes the tail but no rows, so the list shown next has to supply the rows of all three.
  await commitArchivedTail(...scope, range(1, 3))
  show([message(1), message(2, { body: '改过' }), message(3)])
  await settled()
  const bodies = (await readArchivedTail(...scope))?.map(({ body }) => body)
  expect(bodies).toEqual(['', '改过', ''])
  expect((await listArchivedMessages(...scope))[1]?.body).toBe('改过')
})

test('a newer page takes away what it lacks, for good, but not what arrived while it was fetched', async () => {
  show(range(1, 6))
  await settled()
  // Messages 1 to 6 have been counted by now, so only what comes in later lies above this mark.
  const mark = archiveWriteMark()
  const arrived = message(7)
  show([...range(1, 6), arrived])
  // True right away, without waiting for the write.
  expect(isArchivedAfterMark(...scope, arrived.id, mark)).toBe(true)
  expect(isArchivedAfterMark(...scope, message(6).id, mark)).toBe(false)

  // The span starts at 3: 4 and 6 arrived before the mark and go, while 1 and 2 are older than the
  // page and stay.
  await commitArchivedTail(...scope, [message(3), message(5)], mark)
  // Offers 4 and 6 once more; their deletion marks keep them out. Message 7 is newer than 5 and so
  // joins the tail.
  show([...range(1, 6), arrived])
  await settled()
  expect(numbers(await listArchivedMessages(...scope))).toEqual([1, 2, 3, 5, 7])
  expect(numbers(await readArchivedTail(...scope))).toEqual([3, 5, 7])
})

test('nothing written before a clear outlives it, and nothing is read until a page has come in', async () => {
  const page = range(1, 3)
  await saveArchivedPageInfo(...scope, { hasMoreOlder: false, oldestCursor: null })
  await commitArchivedTail(...scope, page)
  show(page)
  // Takes its generation and joins the queue before the clear raises the generation, so it finds
  // the difference when its turn comes and writes nothing.
  const late = commitArchivedTail(...scope, page)
  const cleared = clearConversationArchive(...scope)
  // Null before the purge has run, because the clear sets its flag before it first waits.
  expect(await readArchivedSnapshot(...scope)).toBeNull()
  await Promise.all([late, cleared, settled()])
  expect(await listArchivedMessages(...scope)).toEqual([])
  expect(await hasArchivedPage(...scope)).toBe(false)

  // Gets a row but no tail while the conversation counts as cleared, so the snapshot stays null.
  show([message(4)])
  await settled()
  expect(await readArchivedSnapshot(...scope)).toBeNull()
  // An empty page counts as committed: it removes the row of message 4, which arrived before the
  // mark, and gives an empty list instead of null.
  await commitArchivedTail(...scope, [])
  expect(numbers((await readArchivedSnapshot(...scope))?.messages)).toEqual([])
})

test('a removed message stays away, whoever still has it', async () => {
  const page = range(1, 3)
  await commitArchivedTail(...scope, page)
  show(page)
  await removeArchivedMessages(CHAT, [message(2).id])
  await settled()
  // This page and the list after it still contain message 2; its tombstone filters it out of both
  // the tail and the rows.
  await commitArchivedTail(...scope, page)
  show(range(1, 3))
  await settled()
  expect(numbers(await readArchivedTail(...scope))).toEqual([1, 3])
  expect(numbers(await listArchivedMessages(...scope))).toEqual([1, 3])
})

test('a list that was emptied during a pause stays in the archive', async () => {
  show(range(1, 2))
  await settled()
  pauseArchiveWrites()
  pauseArchiveWrites()
  // One of two pauses is still open, so message 9 is not written.
  resumeArchiveWrites()
  show([message(9)])
  resumeArchiveWrites()
  // One resume too many; the count stays at 0, and the next list is written as usual.
  resumeArchiveWrites()
  // Message 2 is missing here but keeps its row, since the writer only adds and replaces.
  show([message(1), message(3)])
  await settled()
  expect(numbers(await listArchivedMessages(...scope))).toEqual([1, 2, 3])
  expect(storedMessages(store, CHAT)).toHaveLength(2)
})

test('a failed write stops none of those behind it', async () => {
  const failing = queueArchiveWrite(() => Promise.reject(new Error('full')))
  // Queued behind the failing write before that one has failed; it must run all the same and
  // return its own result.
  const next = queueArchiveWrite(async () => 'written')
  await expect(failing).rejects.toThrow('full')
  await expect(next).resolves.toBe('written')
})

test('records stand under the keys that earlier versions of the app know', async () => {
  const [userId, vaId] = scope
  await commitArchivedTail(...scope, [message(1)])
  show([message(1)])
  await settled()
  const archive = await getChatArchiveStore()
  // Spelled out by hand instead of built with rowKey, so a change to the key format shows up here.
  expect(await archive.get(`m\0${userId}\0${vaId}\0${CHAT}\0${message(1).id}`)).toMatchObject({
    messageOrder: '1',
  })
  expect(await archive.get(`t\0${userId}\0${vaId}\0${CHAT}`)).toHaveProperty('messages.length', 1)
})

test('both stores keep records alike', async () => {
  for (const kv of [await getChatArchiveStore(), new MemoryKvStore()]) {
    await kv.change([
      { key: 'x\0b', value: 2 },
      { key: 'x\0a', value: 1 },
      { key: 'y', value: 3 },
    ])
    // One change mixes a deletion with a write; an entry without a value deletes its key.
    await kv.change([{ key: 'y' }, { key: 'x\0c', value: 4 }])
    await kv.del('x\0c')
    expect(await kv.listPrefix('x\0')).toEqual([
      { key: 'x\0a', value: 1 },
      { key: 'x\0b', value: 2 },
    ])
    await kv.deletePrefix('x\0')
    expect([await kv.get('x\0a'), await kv.get('y')]).toEqual([undefined, undefined])
  }
})

test.each([
  ['is missing', undefined, 'indexeddb_unavailable'],
  ['never opens', { open: () => new IDBOpenDBRequest() }, 'indexeddb_open_failed'],
])('a database that %s fails in the end', async (_what, indexedDB, reason) => {
  // Lets the five seconds of the opening timeout pass without real waiting.
  vi.useFakeTimers()
  vi.stubGlobal('indexedDB', indexedDB)
  // The expectation is attached before the timers run, so the rejection is already handled when it
  // comes.
  const opening = expect(openChatArchive(() => undefined)).rejects.toThrow(reason)
  await vi.runAllTimersAsync()
  await opening
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

/*
 * Runs the list cache against real localStorage records: what is kept, what is thrown away, and
 * how reads in the chat room win over older lists. A counter gives each test its own user id, so
 * neither a stored record nor the reads held in the module's memory carry over to the next one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import {
  readConversationListCache,
  updateCachedConversationUnread,
  writeConversationListCache,
} from './conversation-list-cache'
import { fakeRow } from './fake-chat'

const DAY = 86_400_000
let users = 0
let ids: [userId: string, virtualAccountId: string]
beforeEach(() => {
  ids = [`user${++users}`, 'va']
})
/**
 * Must match the key the cache builds itself, or the records planted below would never be found.
 */
const key = () => `cw:wechat:conv-list-cache:${ids.join(':')}`
const read = () => readConversationListCache(...ids)

test('the first rows come back as they were', () => {
  const rows = Array.from({ length: 80 }, (_, n) =>
    fakeRow(n, { conversationLocalId: `c${n}`, unreadCount: n, inboxRevision: '1', accessState: 'active' }),
  )
  writeConversationListCache(...ids, rows)
  // Of the 80 rows c0 to c49 survive; c50 and later are cut off before writing.
  expect(read()).toEqual(rows.slice(0, 50))
  expect(readConversationListCache(ids[0], 'other')).toEqual([])
})

test.each([
  ['a record of yesterday', { createdAt: Date.now() - DAY - 1000 }],
  ['a record of another version', { version: 5 }],
  ['a record without rows', { items: null }],
])('%s is thrown away', (_what, fields) => {
  // The fields of the case come last and replace the good ones, so one thing at a time is wrong
  // with the record.
  localStorage.setItem(
    key(),
    JSON.stringify({ version: 6, createdAt: Date.now(), items: [fakeRow(1)], ...fields }),
  )
  expect(read()).toEqual([])
  expect(localStorage.getItem(key())).toBeNull()
})

test('rows that could not be shown are left out, and a broken record is no error', () => {
  // JSON drops an undefined field, so the second row comes back without its kind.
  const items = [fakeRow(1), { ...fakeRow(2), conversationKind: undefined }, null]
  localStorage.setItem(key(), JSON.stringify({ version: 6, createdAt: Date.now(), items }))
  expect(read()).toHaveLength(1)
  localStorage.setItem(key(), '{')
  expect(read()).toEqual([])
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full')
  })
  writeConversationListCache(...ids, [fakeRow(1)])
})

test('what the room has read is not undone by an older list or an older read', () => {
  const cached = (unreadCount: number, inboxRevision: string) => {
    writeConversationListCache(...ids, [fakeRow(1, { unreadCount, inboxRevision })])
    return read()[0]?.unreadCount
  }
  cached(4, '10')
  // Revision 9 is older than the cached 10, so the count stays 4.
  updateCachedConversationUnread(...ids, 'c', 1, '9')
  expect(read()[0]?.unreadCount).toBe(4)
  updateCachedConversationUnread(...ids, 'c', 0, '12')
  expect(read()[0]).toMatchObject({ unreadCount: 0, inboxRevision: '12' })
  // The read at 12 is remembered apart from the record: a list of revision 11 gets its 0, while
  // one of 13 keeps its own 2.
  expect(cached(4, '11')).toBe(0)
  expect(cached(2, '13')).toBe(2)
})

/*
 * Checks how read marks are joined, confirmed, refused and repeated, using a fake chat whose read
 * requests stay open until a test answers or fails them. Every test starts from one row with three
 * unread messages and then looks at the message ids sent, the results and the row. Revisions
 * decide most outcomes: the row starts at 40 unless a test says otherwise, and the fetched list
 * carries 49.
 */
import { expect, test, vi } from 'vitest'
import type { ConversationReadResult } from '../api/reads-and-deletes'
import { conversationRow } from '../conversation-rows'
import { createFakeChat, fakeRow, pendingAnswers } from '../fake-chat'
import { fetchConversationSnapshot } from './conversation-list'
import { markConversationRead, markCurrentConversationAsRead, resendReads } from './reads'

const cursor = (order: number) => ({ messageId: `m${order}`, order: String(order) })

function openChat(inboxRevision = '40') {
  const reads = pendingAnswers<ConversationReadResult>()
  const markConversationNotificationsRead = vi.fn(reads.request)
  const fetchConversations = vi.fn(async () => [fakeRow(1, { unreadCount: 3, inboxRevision: '49' })])
  const chat = createFakeChat({ markConversationNotificationsRead, fetchConversations })
  chat.store.update({ conversations: [fakeRow(1, { unreadCount: 3, inboxRevision })] })
  // The fourth argument is the message id, which is undefined for a read that names no message.
  const sent = () => markConversationNotificationsRead.mock.calls.map((call) => call.at(3))
  return { chat, reads: reads.calls, sent, fetchConversations, row: () => conversationRow(chat.store, 'c') }
}

test('what is seen while a read is under way goes into one more request, and is not sent again', async () => {
  const { chat, reads, sent, row } = openChat()
  // Order 10 goes out at once, 12 takes its place as the latest, and 11 is not further than 12, so
  // it only waits along.
  const results = [10, 12, 11].map((order) => markConversationRead(chat, 'c', cursor(order)))
  // By now 12 has been seen, so this answer is outdated and its count of 5 never reaches the row.
  reads[0]?.answer({ unreadCount: 5, inboxRevision: '41' })
  await vi.waitFor(() => expect(sent()).toEqual(['m10', 'm12']))
  reads[1]?.answer({ unreadCount: 0, inboxRevision: '42' })
  const result = { unreadCount: 0, inboxRevision: '42', virtualAccountId: 'va' }
  expect(await Promise.all(results)).toEqual([result, result, result])
  expect(row()).toMatchObject({ unreadCount: 0, inboxRevision: '42' })

  // Order 9 lies before the confirmed 12, so no request is made. The next call has no order to
  // compare and does go out.
  expect(await markConversationRead(chat, 'c', cursor(9))).toBeNull()
  void markConversationRead(chat, 'c')
  expect(sent()).toEqual(['m10', 'm12', undefined])
})

test('an answer older than the row changes nothing and may be asked for again', async () => {
  const { chat, reads, sent, row } = openChat('43')
  const read = markConversationRead(chat, 'c', cursor(5))
  // Revision 41 is older than the row's 43. The order is not confirmed either, which is why the
  // same cursor can be sent a second time.
  reads[0]?.answer({ unreadCount: 0, inboxRevision: '41' })
  expect(await read).toBeNull()
  expect(row()?.unreadCount).toBe(3)
  void markConversationRead(chat, 'c', cursor(5))
  expect(sent()).toHaveLength(2)
})

test('a list fetched around a read does not bring back its unread count', async () => {
  const { chat, reads, fetchConversations } = openChat()
  const read = markConversationRead(chat, 'c', cursor(5))
  const list = fetchConversationSnapshot(chat, 'va')
  await vi.waitFor(() => expect(fetchConversations).toHaveBeenCalled())
  // Revision 50 beats the 49 of the list already under way, so the confirmed zero replaces its
  // count of three.
  reads[0]?.answer({ unreadCount: 0, inboxRevision: '50' })
  await read
  expect((await list)[0]?.unreadCount).toBe(0)

  // Revision 51 is newer than the confirmed 50, so the list's own count holds again.
  fetchConversations.mockResolvedValue([fakeRow(1, { unreadCount: 2, inboxRevision: '51' })])
  expect((await fetchConversationSnapshot(chat, 'va'))[0]?.unreadCount).toBe(2)
})

test('a failed read reaches everyone who waits and has the list loaded again', async () => {
  const { chat, reads, fetchConversations } = openChat()
  const waiting = [5, 6].map((order) => markConversationRead(chat, 'c', cursor(order)))
  // Order 6 has joined since, so this failure stays hidden and leads to a second request.
  reads[0]?.fail(new Error('late'))
  await vi.waitFor(() => expect(reads).toHaveLength(2))
  reads[1]?.fail(new Error('offline'))
  for (const read of waiting) await expect(read).rejects.toThrow('offline')
  expect(fetchConversations).toHaveBeenCalledOnce()
})

test('what was read without a line is told once it is back, unless the server has said no', async () => {
  const { chat, reads, sent, row } = openChat()
  const read = markConversationRead(chat, 'c', cursor(5))
  reads[0]?.fail(new Error('offline'))
  await expect(read).rejects.toThrow('offline')
  resendReads(chat)
  reads[1]?.answer({ unreadCount: 0, inboxRevision: '50' })
  await vi.waitFor(() => expect(row()?.unreadCount).toBe(0))

  const refused = markConversationRead(chat, 'c', cursor(6))
  // A status means the server did answer, so nothing is kept and the resend below adds no request.
  reads[2]?.fail(Object.assign(new Error('gone'), { status: 404 }))
  await expect(refused).rejects.toThrow('gone')
  resendReads(chat)
  expect(sent()).toEqual(['m5', 'm5', 'm6'])
})

test('an answer for the last persona leaves the list of this one alone', async () => {
  const { chat, reads, row } = openChat()
  const read = markConversationRead(chat, 'c', cursor(5))
  // The answer still resolves for the account that asked, but the rows now belong to another one.
  chat.store.update({ conversationsVirtualAccountId: 'other' })
  reads[0]?.answer({ unreadCount: 0, inboxRevision: '50' })
  expect(await read).toMatchObject({ virtualAccountId: 'va' })
  expect(row()?.unreadCount).toBe(3)
  expect(await markCurrentConversationAsRead(chat, cursor(6))).toBeNull()
})

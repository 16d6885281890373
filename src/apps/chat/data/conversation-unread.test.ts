/*
 * Sends unread counts to a row that holds 4 at revision '10' and checks the count and revision it
 * has afterwards. Refused entries leave both as they were.
 */
import { expect, test } from 'vitest'
import { conversationRow } from './conversation-rows'
import { applyInboxUnread } from './conversation-unread'
import { createFakeChat, fakeRow } from './fake-chat'

// Accepted counts are made whole and not negative: 2.7 becomes 2 and -1 becomes 0. The text '1' is
// no finite number, so its revision 12 is not taken either.
test.each([
  ['an older revision', { inboxRevision: '9', unreadCount: 1 }, 4, '10'],
  ['the same revision', { inboxRevision: '10', unreadCount: 2.7 }, 2, '10'],
  [
    'a revision beyond the safe integers',
    { inboxRevision: '90071992547409931', unreadCount: -1 },
    0,
    '90071992547409931',
  ],
  ['a revision that is none', { inboxRevision: '12a', unreadCount: 1 }, 4, '10'],
  ['a count that is none', { inboxRevision: '12', unreadCount: '1' }, 4, '10'],
])('a command with %s', (_what, entry, unreadCount, inboxRevision) => {
  const { store } = createFakeChat()
  store.update({ conversations: [fakeRow(1, { unreadCount: 4, inboxRevision: '10' })] })
  // The store belongs to 'va', so the higher revision 99 of the other account must have no effect.
  applyInboxUnread(store, 'c', {
    inboxUnreadByOwner: { va: entry, other: { inboxRevision: '99', unreadCount: 9 } },
  })
  expect(conversationRow(store, 'c')).toMatchObject({ unreadCount, inboxRevision })
})

/*
 * Sends commands to the chat's handler on a fake chat and checks the store, the list row and the
 * callbacks. Each test starts from conversation `c` at revision 7 with message 2 as its last and
 * one unread, and the expected values count from there. The callbacks are mocks except for the
 * removal of messages, which is the real function, so its effect on the list can be seen.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { dropRemovedMessages } from './actions/removed-messages'
import { handleChatCommand } from './chat-commands'
import { createFakeChat, fakeMessage, fakeMessages, fakeRow } from './fake-chat'
import { conversationRow } from './conversation-rows'
import { storedMessages, writeMessages } from './stored-messages'

const callbacks = {
  loadFriendGraph: vi.fn(),
  loadConversations: vi.fn(),
  onIncomingVoiceCall: vi.fn(),
  catchUpConversationSentence: vi.fn(),
  noteNpcImageGenerating: vi.fn(),
}
let chat: ReturnType<typeof createFakeChat>

beforeEach(() => {
  // Months count from zero here, so this is 11:00 UTC on 1 May 2026.
  vi.useFakeTimers({ now: Date.UTC(2026, 4, 1, 11) })
  vi.clearAllMocks()
  chat = createFakeChat({ fetchConversations: async () => [fakeRow(2, { inboxRevision: '7' })] })
  chat.store.update({ conversations: [fakeRow(2, { inboxRevision: '7', unreadCount: 1 })] })
  // Vitest runs the returned function after the test, which gives the real clock back.
  return () => vi.useRealTimers()
})

function command(name: string, payload: Record<string, unknown>) {
  // Each command gets a handler of its own, so whatever lasts from one command to the next must be
  // in the store.
  const handler = handleChatCommand(chat.store, {
    ...callbacks,
    // The handler passes no context, so it is put in front here, as binding does in the real
    // service.
    dropRemovedMessages: (...args) => dropRemovedMessages(chat, ...args),
  })
  handler({ commandType: `rerazozivuriv.${name}`, commandId: 'id', payload })
}
const row = () => conversationRow(chat.store, 'c')
const raw = (n: number, more: object = {}) => ({ ...fakeMessage(n, more) })

// The triples are the unread count, the reloads of the list and the catch-ups of the sentence. The
// row is at 7: a snapshot of 7 changes nothing, 8 follows directly and needs no reload, and 9 has
// skipped one and asks for it.
test.each([
  ['a known revision', { inboxRevision: '7' }, [1, 0, 0]],
  ['the next revision with a newer message', { inboxRevision: '8' }, [4, 0, 1]],
  ['a revision after a gap', { inboxRevision: '9' }, [4, 1, 1]],
  ['a hidden conversation', { inboxRevision: '8', accessState: 'hidden' }, [4, 1, 0]],
  ['a new pin', { inboxRevision: '8', pinnedAt: '2026-05-01T10:00:00Z' }, [4, 1, 0]],
  ['another account', { inboxRevision: '8', ownerVirtualAccountId: 'other' }, [1, 0, 0]],
  ['a conversation that the list lacks', { inboxRevision: '8', conversationLocalId: 'x' }, [1, 1, 0]],
])('a snapshot of %s', (_name, fields, expected) => {
  command('conversation_snapshot_v2', {
    ownerVirtualAccountId: 'va',
    conversationLocalId: 'c',
    absoluteUnreadCount: 4,
    accessState: 'active',
    sortMessageAt: fakeMessage(3).createdAt,
    sortMessageOrder: '3',
    ...fields,
  })
  const { loadConversations, catchUpConversationSentence } = callbacks
  const calls = [loadConversations, catchUpConversationSentence].map((each) => each.mock.calls.length)
  expect([row()?.unreadCount, ...calls]).toEqual(expected)
  // A snapshot carries no text, so the old preview stays until the catch-up brings the new one.
  expect(row()?.lastPreview).toBe('text 2')
})

test('a conversation without any message yet catches up with its first', () => {
  // Without a time and an order in the row, even message 1 must count as newer.
  chat.store.update({ conversations: [fakeRow(2, { lastMessageAt: '', sortMessageOrder: null })] })
  const { createdAt: sortMessageAt } = fakeMessage(1)
  const sort = { sortMessageAt, sortMessageOrder: '1', inboxRevision: '1' }
  command('conversation_snapshot_v2', { ownerVirtualAccountId: 'va', conversationLocalId: 'c', ...sort })
  expect(callbacks.catchUpConversationSentence).toHaveBeenCalledWith('c')
})

test('a new message shows in the room and the list with its count; one without a place or an id is ignored', () => {
  // Revision 8 follows the row's 7, so the count of 2 is taken over.
  const inboxUnreadByOwner = { va: { inboxRevision: '8', unreadCount: 2 } }
  command('append_bubble', { ...raw(3), inboxUnreadByOwner })
  expect(row()).toMatchObject({ lastPreview: 'text 3', unreadCount: 2 })
  command('append_bubble', raw(4, { conversationLocalId: '' }))
  command('append_bubble', raw(5, { id: '' }))
  expect(storedMessages(chat.store, 'c').map(({ id }) => id)).toEqual(['m3'])
  expect(row()?.lastPreview).toBe('text 3')
})

test('messages of two conversations say nothing about the unread count', () => {
  const inboxUnreadByOwner = { va: { inboxRevision: '8', unreadCount: 2 } }
  const picture = raw(5, { messageKind: 'image', metadata: { imageGenerateStatus: 'processing' } })
  // The messages come out of order and one belongs to `d`. Those of `c` are stored sorted, and the
  // count for the owner is left unused, so the row keeps its 1.
  const messages = [picture, raw(4), raw(6, { conversationLocalId: 'd' })]
  command('append_messages', { messages, inboxUnreadByOwner })
  expect(storedMessages(chat.store, 'c').map(({ id }) => id)).toEqual(['m4', 'm5'])
  expect(row()).toMatchObject({ lastMessageAt: fakeMessage(5).createdAt, unreadCount: 1 })
  // The picture is still being made, so it is noted, once and with its conversation.
  expect(callbacks.noteNpcImageGenerating.mock.calls).toEqual([['m5', 'c']])
})

test('a system line is no word of the one who wrote before the messages came', () => {
  chat.store.update({ conversations: [fakeRow(2, { conversationKind: 'group', lastSide: 'user' })] })
  const line = raw(4, { side: 'system', messageKind: 'system' })
  command('append_messages', { messages: [raw(3, { side: 'npc' }), line] })
  expect(row()).toMatchObject({ lastPreview: 'text 4', lastSide: 'npc' })
})

test("a picture that is there isn't taken back by a late update", () => {
  const picture = (metadata: object) => raw(3, { messageKind: 'image', metadata })
  command('append_bubble', picture({ imageUrl: '/new.png' }))
  // This update still says `processing` and brings an older address, so the stored metadata must
  // stay as it is, without the status.
  command('update_message', { message: picture({ imageUrl: '/old.png', imageResendStatus: 'processing' }) })
  expect(storedMessages(chat.store, 'c')[0]?.metadata).toEqual({ imageUrl: '/new.png' })
  // Without that status a new address is accepted. This payload is the message itself, while the
  // one above wraps it; both forms are read.
  command('update_message', picture({ imageUrl: '/newer.png' }))
  expect(storedMessages(chat.store, 'c')[0]?.metadata).toEqual({ imageUrl: '/newer.png' })
})

test('the list forgets the text of a removed last message', async () => {
  writeMessages(chat.store, 'c', fakeMessages(1, 2))
  // Blank ids must remove nothing.
  command('remove_messages', { conversationLocalId: 'c', messageIds: [' ', ''] })
  expect(storedMessages(chat.store, 'c')).toHaveLength(2)
  command('remove_messages', { conversationLocalId: 'c', messageIds: ['m2'] })
  expect(row()?.lastPreview).toBe('text 1')
  // The fake server still names message 2 as the last. The reload must not bring the removed text
  // back.
  await vi.runOnlyPendingTimersAsync()
  expect(row()?.lastPreview).toBe('text 1')
})

test('the same for a chat whose messages were never loaded', async () => {
  // With no stored message to fall back on, the old text stays until the reload answers with
  // message 1 at a newer revision.
  chat.api.fetchConversations = async () => [fakeRow(1, { inboxRevision: '8' })]
  command('remove_messages', { conversationLocalId: 'c', messageIds: ['m2'] })
  expect(row()?.lastPreview).toBe('text 2')
  await vi.runOnlyPendingTimersAsync()
  expect(row()?.lastPreview).toBe('text 1')
})

// The time is kept between 400 and 2500 ms: 50 is raised, 9000 is cut, and a missing one becomes
// 1000.
test.each([
  [50, 400],
  [9000, 2500],
  [undefined, 1000],
])('an effect of %s ms hangs for %s', (hangMs, expected) => {
  command('chat_fx', { conversationLocalId: 'c', assetUrl: '/a.svg', hangMs })
  // The play id is the id of the command.
  expect(chat.store.getState().hangFx).toMatchObject({ playId: 'id', hangMs: expected })
})

test('typing ends ten seconds after it began, by ticket', () => {
  const now = Date.now()
  const start = (ticketId: string, seconds: number) =>
    command('npc_thinking_start', {
      conversationLocalId: 'c',
      ticketId,
      npcCharacterIds: [null, ' ann '],
      occurredAt: new Date(now + seconds * 1000).toISOString(),
    })
  const ends = () =>
    Object.values(chat.store.getState().typing.c ?? {}).map(({ expiresAt }) => (expiresAt - now) / 1000)
  // Began 12 seconds ago, so it ended 2 seconds ago and isn't stored.
  start('a', -12)
  expect(ends()).toEqual([])
  start('a', -4)
  // A start in the future counts as now, so ticket `a` ends in 10 seconds, not 40, and replaces
  // its earlier end of 6. Ticket `b` began 3 seconds ago and has 7 left.
  start('a', 30)
  start('b', -3)
  expect(ends()).toEqual([10, 7])
  // The unknown ticket `x` does no harm, and with the last ticket the conversation's own entry
  // goes too.
  for (const ticketId of ['a', 'x', 'b']) {
    command('npc_thinking_stop', { conversationLocalId: 'c', ticketId })
  }
  expect(chat.store.getState().typing).toEqual({})
})

test('changed data is read again, and an incoming call is handed on whole or not at all', () => {
  // The first two domains each reload the friend graph, the third reloads the list, and the
  // unknown one does nothing.
  for (const domain of ['friend_request', 'blocks', 'conversations', 'x']) command('data_changed', { domain })
  expect(callbacks.loadFriendGraph).toHaveBeenCalledTimes(2)
  expect(callbacks.loadConversations).toHaveBeenCalledTimes(1)
  const call = { voiceCallId: 'v', conversationLocalId: 'c', peerCharacterId: 'ann' }
  // Without the peer's id the call is dropped; a blank display name is merely left out.
  command('voice_call_incoming', { ...call, peerCharacterId: '' })
  command('voice_call_incoming', { ...call, peerDisplayName: ' ' })
  expect(callbacks.onIncomingVoiceCall.mock.calls).toEqual([[call]])
})

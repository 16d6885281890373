/*
 * Checks that changes to pins and groups hold up when other requests fail. A failed pin undoes
 * only itself, and a saved group change succeeds even if the reads after it do not. The fakes fail
 * on purpose, and the tests look at the store and the number of requests.
 */
import { expect, test, vi } from 'vitest'
import { createFakeChat, fakeRow, pendingAnswers } from '../fake-chat'
import { loadGroupRoster, removeGroupMember, renameGroup, setGroupAvatar } from './groups'
import { setConversationPinned } from './scoped-prefs'

test('a pin moves the row at once; a failed one takes back nothing but itself', async () => {
  const { calls, request } = pendingAnswers<Record<string, unknown>>()
  const chat = createFakeChat({ patchScopedPrefs: request })
  const other = (n: number) => fakeRow(n, { conversationLocalId: 'd' })
  chat.store.update({ conversations: [other(2), fakeRow(1)] })
  const order = () => chat.store.getState().conversations.map((row) => row.conversationLocalId)

  const pinning = setConversationPinned(chat, 'va', 'c', true)
  expect(order()).toEqual(['c', 'd'])
  const [pinned] = chat.store.getState().conversations
  // While the pin is still being saved, the row gets an unread count and the other row is
  // replaced. The undo has to keep both.
  chat.store.update({ conversations: [{ ...pinned!, unreadCount: 3 }, other(5)] })
  calls[0]?.fail(new Error('offline'))
  await expect(pinning).rejects.toThrow('offline')
  // With its pin gone the row falls back to second place, and the unread count of 3 is still
  // there.
  expect(order()).toEqual(['d', 'c'])
  expect(chat.store.getState().conversations[1]).toMatchObject({ pinnedAt: null, unreadCount: 3 })
})

test('a member is removed although nobody may see the group any more', async () => {
  const fetchConversations = vi.fn(async () => [])
  const fetchGroupMembers = vi.fn().mockRejectedValue(new Error('group_not_found_or_deleted'))
  const deleteGroupMember = async () => undefined
  const chat = createFakeChat({ fetchConversations, fetchGroupMembers, deleteGroupMember })
  await removeGroupMember(chat, 'g', 'va', 'ann')
  expect(fetchConversations).toHaveBeenCalled()
  await loadGroupRoster(chat, '', 'va')
  // One request for both calls together: the load with an empty group id adds none to that of the
  // removal.
  expect(fetchGroupMembers).toHaveBeenCalledTimes(1)
})

test('a group has its new name and picture although nothing can be read afterwards', async () => {
  // Neither the list nor the roster can be read, so the new name and picture can only come from
  // the answers to the changes.
  const offline = vi.fn().mockRejectedValue(new Error('offline'))
  const chat = createFakeChat({
    fetchConversations: offline,
    fetchGroupMembers: offline,
    patchGroupName: async () => ({ name: 'new' }),
    patchGroup: async () => ({ name: 'new', groupAvatarUrl: '/new.png' }),
  })
  const roster = { items: [], groupName: 'old', groupAvatarUrl: null, createdByUserId: 'me' }
  chat.store.update({ groupRosterByGroupId: { g: roster } })
  await renameGroup(chat, 'g', 'new', 'va')
  await setGroupAvatar(chat, 'g', 'va', 'key')
  // Only the name and picture differ; the members and the creator stay as they were in the roster.
  const shown = { ...roster, groupName: 'new', groupAvatarUrl: '/new.png' }
  expect(chat.store.getState().groupRosterByGroupId.g).toEqual(shown)
})

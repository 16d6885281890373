// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import { createChatApi } from '@/apps/chat/data/chat-api'
import { deliver, openDirectConversation } from '../chat/delivery'
import type { Backend } from '../context'
import { addCharacter, type CharacterRecord } from './characters'
import { chatSearch } from './chat-search'
import { createFakeBackend } from './fake-backend'
import { groups } from './groups'
import { scopedPrefs } from './scoped-prefs'

const api = createChatApi('', () => 'token')
let backend: Backend
let userId: string
let me: CharacterRecord
let ann: CharacterRecord

/** The app's own client against the real routes. */
beforeEach(() => {
  // Mounts the three domains these tests reach on a fresh backend, so records made by one test are
  // gone before the next.
  const server = createFakeBackend(chatSearch, groups, scopedPrefs)
  ;({ backend, userId } = server)
  // Everybody starts as an npc. Object.assign then changes the very record that addCharacter
  // returned and hands it back, so me is that record turned persona, not a copy.
  const person = (ownerUserId: string, displayName: string) =>
    addCharacter(backend, { characterType: 'npc', ownerUserId, displayName })
  me = Object.assign(person(userId, '我'), { characterType: 'persona' })
  ann = person(userId, '安')
  person('stranger', '别人')
  // The stub must stand before a test calls the client, as it is what leads the client's requests
  // into the routes.
  vi.stubGlobal('fetch', server.fetch)
  // Vitest runs a function returned from beforeEach as the cleanup after the test.
  return () => server.close()
})

const account = () => me.virtualAccountId
/**
 * Opens the direct conversation of 我 and 安 and delivers the lines in the given order, with 安 as
 * the sender throughout. Called without lines it still opens the conversation, which is enough for
 * a test that needs just its id.
 */
function talk(...messages: [kind: string, body: string, metadata?: Record<string, unknown>][]) {
  const conversation = openDirectConversation(backend, account(), ann.virtualAccountId)
  for (const [messageKind, body, metadata = null] of messages) {
    deliver(backend, conversation, {
      senderVirtualAccountId: ann.virtualAccountId,
      messageKind,
      body,
      metadata,
    })
  }
  return conversation.conversationLocalId
}

test('a search pages through the hits, newest first', async () => {
  // Three of the four lines contain 茶. With a limit of 2, the first page takes 茶三 and 茶二 and gives
  // 2 as the next offset; from there one hit is left, so the second page ends with null.
  const id = talk(['text', '茶一'], ['text', '水'], ['text', '茶二'], ['text', '茶三'])
  const first = await api.searchMessages(userId, id, account(), { q: '茶', limit: 2 })
  expect(first.items.map(({ body }) => body)).toEqual(['茶三', '茶二'])
  const rest = await api.searchMessages(userId, id, account(), {
    q: '茶',
    limit: 2,
    offset: first.nextOffset!,
  })
  expect([rest.items.map(({ body }) => body), rest.nextOffset]).toEqual([['茶一'], null])
})

test('browsing follows its cursor to the end and finds the days', async () => {
  // The text between the pictures must not use up a place on an image page.
  const id = talk(['image', '', { imageUrl: '/1.png' }], ['text', 'x'], ['image', '', { imageUrl: '/2.png' }])
  const page = await api.browseMessages(userId, id, account(), { bucket: 'image', limit: 1 })
  // The cursor's two fields go back under the names that the query uses, and the page continues
  // strictly before that message.
  const { createdAt: beforeCreatedAt, messageOrder: beforeMessageOrder } = page.nextCursor!
  const next = await api.browseMessages(userId, id, account(), {
    bucket: 'image',
    limit: 1,
    beforeCreatedAt,
    beforeMessageOrder,
  })
  expect([...page.items, ...next.items].map(({ metadata }) => metadata?.imageUrl)).toEqual([
    '/2.png',
    '/1.png',
  ])
  expect(next.nextCursor).toBeNull()

  const now = Date.now()
  // A minute on either side keeps the messages just delivered inside the window, whose end is
  // exclusive.
  const window = { from: new Date(now - 60_000).toISOString(), to: new Date(now + 60_000).toISOString() }
  const { days } = await api.browseMessageDays(userId, id, account(), { ...window, utcOffsetMinutes: 0 })
  // With an offset of 0 the local day is the UTC day, which is the first ten characters of the ISO
  // time.
  expect(days).toEqual([...new Set([page.items[0]!.createdAt!.slice(0, 10)])])
  // The day opens at its oldest message. That is the picture delivered first, found on the second
  // page.
  expect(await api.browseDayFirstMessage(userId, id, account(), window)).toEqual({
    messageId: next.items[0]!.id,
  })
})

test('a group takes in own characters only and forgets who leaves', async () => {
  const { groupId } = await api.createGroup(userId, account(), '茶会', [ann.id])
  const bo = addCharacter(backend, { characterType: 'npc', ownerUserId: userId, displayName: '波' })
  const foreign = addCharacter(backend, { characterType: 'npc', ownerUserId: 'x', displayName: 'x' })
  // 安 joined when the group was created, so of the two ids just 波 counts as added.
  expect(await api.postGroupMembers(userId, groupId, account(), [bo.id, ann.id])).toEqual({ added: 1 })
  // A character of another owner is answered as if it did not exist.
  await expect(api.postGroupMembers(userId, groupId, account(), [foreign.id])).rejects.toThrow('not_found')
  await api.deleteGroupMember(userId, groupId, account(), ann.id)
  await api.patchGroup(userId, groupId, { name: '晚茶' })
  await expect(api.patchGroup(userId, groupId, { avatarObjectKey: 'corvane/x/a.png' })).rejects.toThrow(
    'object_key_not_owned',
  )
  const roster = await api.fetchGroupMembers(userId, groupId, account())
  expect(roster).toMatchObject({ groupName: '晚茶', createdByUserId: userId })
  expect(roster.items.map(({ displayName }) => displayName)).toEqual(['我', '波'])

  // The first of the roster is 我. Once the persona itself has left, its account can no longer read
  // the group.
  await api.deleteGroupMember(userId, groupId, account(), roster.items[0]!.characterId)
  await expect(api.fetchGroupMembers(userId, groupId, account())).rejects.toThrow('not_found')
})

test('settings are merged, and kept from other people', async () => {
  const id = talk()
  // The two patches share no key, so the second shows that a patch leaves the other settings in
  // place.
  await api.patchScopedPrefs(userId, account(), 'conversation', id, { a: 1 })
  await api.patchScopedPrefs(userId, account(), 'conversation', id, { b: 2 })
  expect(await api.fetchScopedPrefs(userId, account(), 'conversation', id)).toMatchObject({ a: 1, b: 2 })
  await expect(api.fetchScopedPrefs(userId, 'someone-else', 'conversation', id)).rejects.toThrow(
    'identity_not_owned',
  )
})

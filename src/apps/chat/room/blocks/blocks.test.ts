/*
 * Checks the directory of names and pictures, the search for a progress card after a request, and
 * the blocks built from messages. Messages and friendships go through the real normalizers, so the
 * rules see them in the shape that these give. Moments and the acting identity are mocked, since
 * the composable asks for both as soon as it is set up.
 */
import { effectScope, ref, shallowRef } from 'vue'
import { expect, test, vi } from 'vitest'
import { normalizeChatMessage, type ChatMessage } from '../../data/rules/chat-message'
import { normalizeFriendship, type Friendship } from '../../data/rules/friend-records'
import { roomCharacterDirectory } from './room-characters'
import { hasTarvoProgressAfter } from './tarvo-progress'
import { useMessageBlocks } from './use-message-blocks'

vi.mock('@/core/root/engagement', () => ({
  useCharacterMomentUnread: () => ({ refresh: async () => undefined }),
}))
vi.mock('@/core/session/acting-identity', () => ({ useEffectiveMask: () => ({ characterId: ref('c-me') }) }))

/**
 * The order comes from the id: 'm5' gets messageOrder '5'.
 */
const message = (id: string, fields: object = {}): ChatMessage =>
  normalizeChatMessage(
    { id, side: 'npc', senderCharacterId: 'ann', messageOrder: id.slice(1), ...fields },
    'dm',
  )

test('people are called as the user calls them', () => {
  const friend = (peerCharacterId: string, fields: object) =>
    normalizeFriendship({
      id: peerCharacterId,
      peerCharacterId,
      peerDisplayName: 'Ann',
      ...fields,
    }) as Friendship
  // Cat is in the roster and is also the user, so the roster's entry gives way to that of me, even
  // its picture to null.
  const roster = [
    { characterId: 'bob', displayName: 'Bob', avatarUrl: '/bob' },
    { characterId: 'cat', displayName: 'Cat', avatarUrl: '/cat' },
  ]
  const people = roomCharacterDirectory({
    roster: { items: roster } as never,
    friendships: [
      friend('ann', { wechatPeerRemark: '安安' }),
      friend('bob', { peerDisplayName: null }),
      friend('gone', { wechatPeerRemark: '老友', peerCharacterDeleted: true }),
    ],
    me: { characterId: 'cat', displayName: '我', avatarUrl: null },
  })
  // Bob's friend record has no name, so the roster's stays. The order is that of first insertion:
  // replacing bob or cat in a Map doesn't move them.
  expect([...people].map(([id, { displayName, avatarUrl }]) => [id, displayName, avatarUrl])).toEqual([
    ['bob', 'Bob', '/bob'],
    ['cat', '我', null],
    ['ann', '安安', null],
    ['gone', '已删除的角色', null],
  ])
})

test('an order is on its way once its card has come after the request', () => {
  const at = (minute: number) => new Date(Date.UTC(2026, 0, 1, 8, minute)).toISOString()
  const asked = message('m2', { side: 'user', clientMessageId: 'e', createdAt: at(2) })
  const card = (minute: number, fields = {}) =>
    message('m9', { messageKind: 'tarvo_progress_card', createdAt: at(minute), ...fields })
  expect(hasTarvoProgressAfter([asked, card(3)], ' e ')).toBe(true)
  // This card has the higher messageOrder, 9 against 2, but was created a minute before the
  // request, and that must decide.
  expect(hasTarvoProgressAfter([card(1), asked], 'e')).toBe(false)
  expect(hasTarvoProgressAfter([asked, card(3, { isRevoked: true })], 'e')).toBe(false)
  expect(hasTarvoProgressAfter([card(3)], 'e')).toBe(false)
})

test('a picture that failed stays away until there is another, whatever comes before its block', () => {
  const characters = shallowRef(new Map([['ann', { displayName: 'Ann', avatarUrl: '/a' }]]))
  const messages = shallowRef([message('m5')])
  // Outside a component, the scope holds the computed values and the watcher, so that stop can end
  // them.
  const scope = effectScope()
  const { blocks, noteAvatarError, findBlockMessage } = scope.run(() =>
    useMessageBlocks({ temps: ref([]), characters }, messages, ref(new Set<string>())),
  )!
  const id = blocks.value[0]!.id
  noteAvatarError(blocks.value[0]!)
  // An older message joins in front; the block must keep its id, as the failure is remembered
  // under id and picture address.
  messages.value = [message('m4'), message('m5')]
  expect(blocks.value).toMatchObject([{ id, avatarError: true }])
  characters.value = new Map([['ann', { displayName: 'Ann', avatarUrl: '/b' }]])
  expect(blocks.value).toMatchObject([{ id, avatarError: false }])
  expect(findBlockMessage('m4')).toMatchObject({ senderName: 'Ann', senderAvatarUrl: '/b' })
  scope.stop()
})

/*
 * Checks which friendships may be offered for picking, and how a search text is matched against a
 * friend's names.
 */
import { expect, test } from 'vitest'
import type { Friendship } from '@/apps/chat/data/rules/friend-records'
import { eligibleFriends, matchesFriend } from './friend-picker'

const friend = (given: Partial<Friendship>) =>
  ({ peerCharacterId: 'a', peerCharacterDeleted: false, peerCharacterType: 'npc', ...given }) as Friendship

test.each([
  ['a friend character', {}, true],
  ['a deleted one', { peerCharacterDeleted: true }, false],
  ['the own character', { peerCharacterId: 'me' }, false],
  ['a persona where only characters may come', { peerCharacterType: 'persona' as const }, false],
])('%s can be picked: %o %s', (_, given, eligible) => {
  // Every case changes at most one field of an eligible friend, so the list's length shows what
  // that field does.
  expect(eligibleFriends([friend(given)], 'me', 'npc')).toHaveLength(eligible ? 1 : 0)
})

test('the search looks at both names, whatever the case', () => {
  // Only the names are lowered, not the query, so callers must pass it in lower case.
  expect(matchesFriend(friend({ peerDisplayName: 'AB小店' }), 'ab')).toBe(true)
  expect(matchesFriend(friend({ peerDisplayName: '小店' }), 'ab')).toBe(false)
})

/*
 * Checks that ids of direct conversations do not depend on the order or the spelling of the
 * accounts, and which ids count as groups.
 */
import { expect, test } from 'vitest'
import { directConversationKey, directConversationPeer, isGroupConversationId } from './conversation-ids'

test('a direct conversation has one id, from which each side finds the other', () => {
  expect(directConversationKey(' B-2', 'a-1')).toBe('dm:a-1:b-2')
  expect(directConversationKey('a-1', 'B-2')).toBe('dm:a-1:b-2')
  expect(directConversationPeer('dm:a-1:b-2', ' A-1 ')).toBe('b-2')
  expect(directConversationPeer('dm:a-1:b-2', 'b-2')).toBe('a-1')
  expect(directConversationPeer('dm:a-1:b-2', 'c-3')).toBeNull()
  // Four parts leave it open where one account ends, so no peer is named.
  expect(directConversationPeer('dm:a:b:c', 'a')).toBeNull()
})

// The second and third ids differ from the first in one digit each, the version and the variant,
// besides letter case.
test.each([
  ['0f8FAD5B-d9cb-469f-a165-70867728950e', true],
  ['0f8fad5b-d9cb-669f-a165-70867728950e', false],
  ['0f8fad5b-d9cb-469f-c165-70867728950e', false],
  ['dm:0f8fad5b-d9cb-469f-a165-70867728950e', false],
])('%s as a group', (id, expected) => expect(isGroupConversationId(id)).toBe(expected))

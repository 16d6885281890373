/*
 * Checks that writing and merging messages touch only the conversation concerned, so that code
 * comparing by identity sees no false changes.
 */
import { expect, test } from 'vitest'
import { createAppStore } from '@/core/app-store'
import { CHAT_APP_ID, initialChatState, type ChatState } from './chat-state'
import { normalizeChatMessage } from './rules/chat-message'
import { findStoredMessage, mergeIntoStore, storedMessages, writeMessages } from './stored-messages'

const message = (id: string, order: number) => normalizeChatMessage({ id, messageOrder: order })

test('a write replaces what it changes and leaves everything else the same object', () => {
  const store = createAppStore<ChatState>(CHAT_APP_ID, {
    ...initialChatState(),
    suppressedMessageIds: { gone: true },
  })
  writeMessages(store, 'a', [message('a1', 1)], { hasMoreOlder: true })
  writeMessages(store, 'b', [message('b1', 1)])
  const before = store.getState().messages

  // Conversation b has no page state, so b0 may join although it is older than all that is stored;
  // gone is suppressed and stays out.
  const merged = mergeIntoStore(store, 'b', [message('b0', 0), message('gone', 2)])

  expect(merged.map(({ id }) => id)).toEqual(['b0', 'b1'])
  expect(storedMessages(store, 'b')).toBe(merged)
  // toBe compares identity: an equal copy of the other conversation's list would fail.
  expect(store.getState().messages.a).toBe(before.a)
  // The list read before the merge still has one message, so the merge didn't change it in place.
  expect(before.b).toHaveLength(1)
  expect(store.getState().messagePages).toMatchObject({ a: { hasMoreOlder: true, initialLoaded: false } })
  // Normalizing has turned the numeric order into text.
  expect(findStoredMessage(store, 'a1')?.messageOrder).toBe('1')
})

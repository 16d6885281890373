/*
 * Pins down what `normalizeChatMessage` makes of sparse or odd records: its defaults, the language
 * gate, and the difference between a field that is null and one that is absent.
 */
import { expect, test } from 'vitest'
import { normalizeChatMessage } from './chat-message'

// `toStrictEqual` also fails on keys that hold undefined, so optional fields must be left out
// altogether. The unknown side "robot" becomes "npc", and the number 42 becomes text.
test('a bare record gets every default, and only the fields that it has', () => {
  expect(
    normalizeChatMessage({ messageId: ' m1 ', side: 'robot', messageOrder: 42 }, 'dm:a:b'),
  ).toStrictEqual({
    id: 'm1',
    conversationLocalId: 'dm:a:b',
    side: 'npc',
    body: '',
    messageKind: 'text',
    messageOrder: '42',
    clientMessageId: null,
    isRevoked: false,
    revokedAt: null,
    senderCharacterId: null,
    senderDisplayName: null,
    senderDeleted: false,
    senderAvatarUrl: null,
  })
})

// A status other than "failed" or "succeeded" counts as pending, but only where the gate is asked
// for. The red packet loses its display text.
test.each([
  [{ displayTextStatus: 'failed', requiresLanguageGate: true }, false, 'failed'],
  [{ requiresLanguageGate: true }, true, 'pending'],
  [{ requiresLanguageGate: true, displayTextStatus: 'odd' }, true, 'pending'],
  [{ displayTextStatus: 'succeeded' }, true, 'succeeded'],
  [{ displayTextStatus: 'pending' }, undefined, undefined],
  [{ messageKind: 'red_packet', requiresLanguageGate: true, displayText: 'x' }, false, undefined],
])('the language gate of %o', (raw, gate, status) => {
  const message = normalizeChatMessage(raw)
  expect([message.requiresLanguageGate, message.displayTextStatus]).toEqual([gate, status])
  expect(message.displayText).toBeUndefined()
})

test('an empty translation clears, a missing one says nothing', () => {
  // "failed" is no status of a translation, so it is read as null.
  const cleared = normalizeChatMessage({ zhTranslation: ' ', zhTranslationStatus: 'failed', metadata: null })
  expect(cleared).toMatchObject({ zhTranslation: null, zhTranslationStatus: null, metadata: null })
  expect(normalizeChatMessage({})).not.toHaveProperty('zhTranslation')
})

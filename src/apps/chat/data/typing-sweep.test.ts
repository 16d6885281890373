/*
 * Checks when typing tickets run out and that an unchanged map keeps its identity.
 */
import { expect, test } from 'vitest'
import { withoutExpiredTyping } from './typing-sweep'

const ticket = (expiresAt: number) => ({ npcCharacterIds: ['ann'], expiresAt })

test('a sweep drops what has run out and touches nothing while all is live', () => {
  const typing = { a: { t1: ticket(10), t2: ticket(11) }, b: { t3: ticket(10) } }
  // A ticket whose expiry equals the current time is already over.
  expect(withoutExpiredTyping(typing, 10)).toEqual({ a: { t2: ticket(11) } })
  expect(withoutExpiredTyping(typing, 9)).toBe(typing)
  // A conversation without tickets is removed as well.
  expect(withoutExpiredTyping({ a: {} }, 9)).toEqual({})
})

/*
 * Pins down which relationship edits are refused, ignored or turned into a request, and how errors
 * become text.
 */
import { expect, it } from 'vitest'
import { decideRelationshipChange, relationshipErrorText } from './relationship-change'

// Objects are matched by the listed fields only. The third row keeps the relationship and still
// fails, since bond mode is being switched on for a custom one.
it.each([
  ['好友', true, '好友', true, 'none'],
  ['好友', true, '', true, 'empty'],
  ['师父', false, '师父', true, 'custom-bond'],
  ['好友', true, '师父', true, 'custom-bond'],
  ['好友', true, '师父', false, { kind: 'invite', draftBond: false }],
  ['好友', false, '好友', true, { kind: 'bond', draftBond: true }],
])(
  '%s (bond %s) to %s (bond %s): %j',
  (savedRelationship, savedBond, draftRelationship, draftBond, expected) => {
    const decision = decideRelationshipChange({ savedRelationship, savedBond, draftRelationship, draftBond })
    if (typeof expected === 'string') expect(decision).toBe(expected)
    else expect(decision).toMatchObject(expected)
  },
)

// An error with an unknown code and no message gets the general text.
it.each([
  [Object.assign(new Error('x'), { code: 'relationship_change_invite_pending' }), '还有一封关系邀请没选完'],
  [Object.assign(new Error(''), { code: 'anything' }), '没发出去，请稍后再试'],
])('%s is told in words', (error, text) => expect(relationshipErrorText(error)).toBe(text))

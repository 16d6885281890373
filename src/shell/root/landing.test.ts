/*
 * Runs readLanding and addressAfterReset on sample addresses to pin which of several query
 * parameters wins and what is left after a reset.
 */
import { expect, test } from 'vitest'
import { addressAfterReset, readLanding } from './landing'

const at = (rest: string) => `https://phone.test/app/${rest}`

// A reset token beats verified=1, and verified=1 beats emailError when both are present.
test.each([
  ['reset-password/?token=abc&verified=1', 'abc', null],
  ['reset-password?verified=1', null, { kind: 'verified' }],
  ['?verified=1&emailError=token_expired', null, { kind: 'verified' }],
  ['?emailError=token_expired', null, { kind: 'emailError', detail: 'token_expired' }],
  ['', null, null],
])('%s', (rest, resetToken, email) => {
  expect(readLanding(at(rest))).toEqual({ resetToken, email })
})

test('leaving the reset page keeps the rest of the address', () => {
  expect(addressAfterReset(at('reset-password?token=abc&x=1#y'))).toBe('/app/?x=1#y')
})

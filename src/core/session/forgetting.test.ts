/*
 * Tests that remembered values are reset when their owner leaves. One value belongs to the user
 * and one to the persona, and both are followed through a sign-in, an inspected character, a
 * sign-out and a second user. The steps build on each other, so their order matters.
 */
import { expect, test } from 'vitest'
import { setAuthSession } from '@/platform/auth-session'
import { applyMeFromLoginResponse, clearMeUser } from '@/platform/me-record'
import { clearChagangActingTarget, setChagangActingTarget } from './acting-identity'
import { isStillThem, stateOf } from './forgetting'

function signIn(userId: string, activeMaskCharacterId: string | null): void {
  // The session changes before the record does, so for a moment the new user stands beside the
  // former record.
  setAuthSession({ accessToken: `token of ${userId}`, userId })
  applyMeFromLoginResponse({ user: { id: userId, activeMaskCharacterId } }, userId)
}

test('what belongs to somebody goes when they go', () => {
  const ofUser = stateOf('user', () => 'nothing')
  const ofPersona = stateOf('persona', () => 'nothing')
  const fill = () => (ofUser.value = ofPersona.value = 'something')
  const left = () => [ofUser.value, ofPersona.value].map((each) => each === 'something')

  signIn('anna', null)
  fill()
  // Only now is it known as whom she acts.
  signIn('anna', 'mia')
  // Going from no persona to mia is not a departure, so both values stay.
  expect(left()).toEqual([true, true])

  // Each check remembers who is there now and compares when it is called.
  const isStillAnna = isStillThem('user')
  const isStillMia = isStillThem('persona')
  setChagangActingTarget({ characterId: 'zoe', virtualAccountId: 'va' })
  // The acting character went from mia to zoe while the user stayed anna.
  expect(left()).toEqual([true, false])
  expect([isStillAnna(), isStillMia()]).toEqual([true, false])
  clearChagangActingTarget()

  fill()
  setAuthSession(null)
  // The sign-out alone is enough, before the user record is cleared.
  expect(left()).toEqual([false, false])
  // A late answer may still have written something.
  fill()
  clearMeUser()
  signIn('ben', 'mia')
  // Ben acts as mia too, but the new user id clears what was written late.
  expect(left()).toEqual([false, false])
  expect(isStillAnna()).toBe(false)
})

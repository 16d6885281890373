/*
 * Signs in one user and compares the headers that calls carry before and after another character
 * becomes the acting target. The target is set after installation, so the test also shows that the
 * headers follow later changes.
 */
import { expect, test } from 'vitest'
import { setAuthSession } from '@/platform/auth-session'
import { commonCallHeaders } from '@/platform/call-api'
import { applyMeFromLoginResponse } from '@/platform/me-record'
import { clearChagangActingTarget, setChagangActingTarget } from './acting-identity'
import { installIdentityHeaders } from './identity-headers'

test('every call says who acts', () => {
  installIdentityHeaders()
  setAuthSession({ accessToken: 'token', userId: 'anna' })
  // The account id has spaces around it on purpose: ' va-mia ' has to arrive as 'va-mia'.
  const user = { id: 'anna', activeMaskCharacterId: 'mia', activeMaskVirtualAccountId: ' va-mia ' }
  applyMeFromLoginResponse({ user }, 'anna')
  const own = { 'X-Virtual-Account-Id': 'va-mia', 'X-Corvane-Client-Surface': 'web' }
  expect(commonCallHeaders()).toMatchObject(own)
  expect(commonCallHeaders()).not.toHaveProperty('X-Acting-Character-Id')
  setChagangActingTarget({ characterId: 'zoe', virtualAccountId: 'va-zoe' })
  expect(commonCallHeaders()).toMatchObject({
    'X-Acting-Character-Id': 'zoe',
    'X-Virtual-Account-Id': 'va-zoe',
  })
  clearChagangActingTarget()
})

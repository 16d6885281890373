import { beforeAll, expect, test, vi } from 'vitest'
import { setAuthSession } from '@/platform/auth-session'
import { applyMeFromLoginResponse } from '@/platform/me-record'
import { clearChagangActingTarget, setChagangActingTarget } from './acting-identity'
import { installIdentityFetchWrapper } from './identity-headers'

const sent = vi.fn(async (_input: RequestInfo | URL, _init?: RequestInit) => new Response())

beforeAll(() => {
  window.fetch = sent as typeof fetch
  installIdentityFetchWrapper()
  installIdentityFetchWrapper()
  setAuthSession({ accessToken: 'token', userId: 'anna' })
  const user = { id: 'anna', activeMaskCharacterId: 'mia', activeMaskVirtualAccountId: ' va-mia ' }
  applyMeFromLoginResponse({ user }, 'anna')
})

async function identityOf(address: string, headers?: HeadersInit) {
  await window.fetch(address, headers && { headers })
  const received = new Headers(sent.mock.lastCall?.[1]?.headers)
  return ['X-Acting-Character-Id', 'X-Virtual-Account-Id', 'X-Corvane-Client-Surface'].map((name) =>
    received.get(name),
  )
}

test('the own server, and only it, is told who acts', async () => {
  expect(await identityOf('/v1/me')).toEqual([null, 'va-mia', 'web'])
  expect(await identityOf('/v1/me', { 'x-virtual-account-id': 'own' })).toEqual([null, 'own', 'web'])
  setChagangActingTarget({ characterId: 'zoe', virtualAccountId: 'va-zoe' })
  expect(await identityOf(`${location.origin}/v1/me`)).toEqual(['zoe', 'va-zoe', 'web'])
  for (const other of ['http://localhost.other.test/v1/me', '//other.test/v1/me']) {
    expect(await identityOf(other)).toEqual([null, null, null])
  }
  clearChagangActingTarget()
})

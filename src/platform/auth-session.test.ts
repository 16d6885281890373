/*
 * Checks how a session is loaded from storage, kept and ended. The module reads storage once while
 * loading, so the tests that depend on stored content fill it before importing.
 */
import { beforeEach, expect, test, vi } from 'vitest'

const KEY = 'corvane_auth_v1'
const session = { accessToken: 't', userId: 'u' }

beforeEach(() => {
  // Makes each import load the module again and so read storage again.
  vi.resetModules()
  localStorage.clear()
})

// Extra fields are dropped; an empty token, a value without the fields and broken JSON all count
// as signed out.
test.each([
  [JSON.stringify({ ...session, extra: 1 }), session],
  [JSON.stringify({ ...session, accessToken: '' }), null],
  ['[]', null],
  ['{', null],
])('stored %s loads as %j', async (stored, expected) => {
  localStorage.setItem(KEY, stored)
  expect((await import('./auth-session')).getAuthSession()).toEqual(expected)
  // Loading only reads: even unusable content stays as it was.
  expect(localStorage.getItem(KEY)).toBe(stored)
})

test('signing out gives the device back in its first look and language', async () => {
  const { authSession, clearAuthSession, setAuthSession } = await import('./auth-session')
  const language = await import('./display/interface-language')
  setAuthSession(session)
  await language.setInterfaceLanguage('hans', 'u')
  document.documentElement.setAttribute('data-color-scheme', 'dark')

  clearAuthSession()
  expect(authSession.value).toBe(null)
  expect(localStorage.getItem(KEY)).toBe(null)
  expect(language.getInterfaceLanguage()).toBe('system')
  expect(document.documentElement.hasAttribute('data-color-scheme')).toBe(false)
})

test('a full store loses the session only for the next launch', async () => {
  const { getAuthSession, setAuthSession } = await import('./auth-session')
  // The session is set in memory before it is stored, and the storage error is caught, so it still
  // holds on this page.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full')
  })
  setAuthSession(session)
  expect(getAuthSession()).toEqual(session)
})

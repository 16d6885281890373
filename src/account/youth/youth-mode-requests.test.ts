/*
 * Runs the youth mode requests against a fake phone and a stubbed `fetch`, with the real session
 * and me record in between. A test sets `answer`, which replies to requests by their path, and
 * then reads the lock from `meUser`. Each test starts signed in as anna with the mode on. The
 * clock is set by hand because the grace after disabling depends on it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { getAuthSession, setAuthSession } from '@/platform/auth-session'
import { applyMeFromLoginResponse, fetchMeForSession, meUser } from '@/platform/me-record'
import { isYouthModeEnabled } from '@/platform/youth-refresh-guard'
import { disableYouthMode, enableYouthMode, reconcileYouthLockWithServer } from './youth-mode-requests'

/**
 * `vi.mock` is hoisted above the imports, so the phone that its factory uses has to be made in
 * `vi.hoisted`, with an import of its own.
 */
const phone = await vi.hoisted(async () => new (await import('@/platform/fake-phone')).FakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)

const session = { accessToken: 'token', userId: 'anna' }
const record = (enabled: boolean, id = 'anna') => ({
  user: { id, uiPrefs: { pet: 1, youthMode: { enabled } } },
})
const isLocked = () => isYouthModeEnabled(meUser.value?.uiPrefs)
const refresh = () => fetchMeForSession('http://api', 'token', 'anna')

let answer: (path: string) => Response | Promise<Response>

beforeEach(() => {
  // Only `Date` is faked; real timers go on running, and `vi.waitFor` needs them for its polling.
  vi.useFakeTimers({ now: 1e12, toFake: ['Date'] })
  vi.spyOn(console, 'info').mockReturnValue()
  vi.spyOn(console, 'debug').mockReturnValue()
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url) => answer(new URL(String(url)).pathname))
  phone.become('android')
  sessionStorage.clear()
  setAuthSession(session)
  applyMeFromLoginResponse(record(true), 'anna')
  // Vitest runs a function returned from `beforeEach` as the cleanup after the test.
  return () => vi.useRealTimers()
})

test('after the PIN a late answer from before it does not lock again, a later one does', async () => {
  answer = () => Response.json(record(false))
  await refresh()
  // The server says that the mode is off, yet a plain refresh keeps the lock; it takes the PIN to
  // open it.
  expect(isLocked()).toBe(true)
  expect(await disableYouthMode('1234')).toEqual({ ok: true })
  expect(isLocked()).toBe(false)

  answer = () => Response.json(record(true))
  // The old record is ignored 10 seconds after the PIN and believed after 95, so the grace has to
  // end between the two.
  vi.setSystemTime(1e12 + 10_000)
  await refresh()
  expect(isLocked()).toBe(false)
  vi.setSystemTime(1e12 + 95_000)
  await refresh()
  expect(isLocked()).toBe(true)

  // The clock stands still from here on, so enabling falls into the grace of this second disabling
  // and has to lock all the same.
  answer = () => Response.json(record(false))
  await disableYouthMode('1234')
  answer = () => Response.json(record(true))
  await enableYouthMode('1234')
  expect(isLocked()).toBe(true)
})

test('a server that has already ended the mode frees the phone', async () => {
  answer = () => Response.json({ error: 'youth_mode_not_enabled' }, { status: 409 })
  expect(await disableYouthMode('1234')).toEqual({ ok: true })
  // Only the youth mode leaves the preferences; the others, here `pet`, stay.
  expect(meUser.value?.uiPrefs).toEqual({ pet: 1 })
})

test('a server that has the mode on already locks the phone', async () => {
  answer = () => Response.json(record(false))
  await disableYouthMode('1234')
  answer = (path) =>
    path === '/v1/me'
      ? Response.json(record(true))
      : Response.json({ error: 'youth_mode_already_enabled' }, { status: 409 })
  await enableYouthMode('1234')
  // The refusal carries no record. The lock comes from a refresh of `/v1/me` that
  // `enableYouthMode` starts without awaiting it, hence the waiting here.
  await vi.waitFor(() => expect(isLocked()).toBe(true))
})

// A rejected fetch has no status, so its result has none either. An answer of 200 without this
// user's record counts as a failed parse.
test.each([
  ['no answer', () => Promise.reject(new TypeError('offline')), { error: 'network_error' }],
  ['no record', () => Response.json({}), { error: 'response_parse_failed', status: 200 }],
  [
    "another user's record",
    () => Response.json(record(false, 'ben')),
    { error: 'response_parse_failed', status: 200 },
  ],
  ['a page', () => new Response('<html>', { status: 502 }), { error: 'request_failed', status: 502 }],
])('%s leaves the lock as it is', async (_name, failure, result) => {
  answer = failure
  expect(await disableYouthMode('1234')).toEqual({ ok: false, ...result })
  expect(isLocked()).toBe(true)
})

test('a refused session ends, unless the user has signed in again meanwhile', async () => {
  answer = () => {
    // The token changes while the request is under way, so the 401 belongs to the older session.
    setAuthSession({ ...session, accessToken: 'newer' })
    return new Response('', { status: 401 })
  }
  expect(await disableYouthMode('1234')).toEqual({ ok: false, error: 'request_failed', status: 401 })
  expect(getAuthSession()?.accessToken).toBe('newer')
  // Now the refused token is still the present one, so the session ends, and the next call stops
  // before it asks the server.
  answer = () => new Response('', { status: 401 })
  await disableYouthMode('1234')
  expect(getAuthSession()).toBeNull()
  expect(await disableYouthMode('1234')).toEqual({ ok: false, error: 'not_authenticated' })
})

// Only a successful answer with this user's record and the mode off frees the phone. The 500
// carries just such a record and must still not count.
test.each([
  ['still on', () => Response.json(record(true)), false],
  ['not JSON', () => new Response('ok'), false],
  ['without a user', () => Response.json({}), false],
  ['with an empty user', () => Response.json({ user: {} }), false],
  ['a failure', () => Response.json(record(false), { status: 500 }), false],
  ['off', () => Response.json(record(false)), true],
])('asking the server: %s', async (_name, reply, isFreed) => {
  answer = reply
  expect(await reconcileYouthLockWithServer()).toBe(isFreed)
  expect(isLocked()).toBe(!isFreed)
})

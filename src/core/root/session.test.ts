/*
 * Runs the session code against fake sockets, a fake fetch and fake timers, and checks what
 * happens when connections fail, answers come late or users change in the middle of a request.
 * Each test starts signed in as anna with an empty answer table, and fills in the answers it
 * needs. One core serves all the tests, so the gateway is disconnected after each of them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FakeSocket } from '@/core/gateway/fake-transport'
import { refreshPageAutoActionSettings, usePageAutoActionSettings } from '@/core/profile/page-auto-actions'
import { patchMe } from '@/core/profile/patch-me'
import { authSession, setAuthSession } from '@/platform/auth-session'
import { applyMeFromLoginResponse, meUser } from '@/platform/me-record'
import { refreshEngagementSummary, useEngagement } from './engagement'
import { initCore } from './init-core'
import { core } from './instances'
import { syncRuntimeTimezone } from './runtime-time-zone'
import { logoutCurrentSession, useWs } from './session-lifecycle'
import { switchActiveMask } from './switch-active-mask'

// What waits for an idle moment would run after the tests.
vi.mock('@/platform/when-idle', () => ({ runWhenIdle: () => undefined }))

const sockets: FakeSocket[] = []
/**
 * Records each socket the gateway opens, so a test can reach the newest with sockets.at(-1) and
 * play the server's part on it.
 */
class PageSocket extends FakeSocket {
  constructor() {
    super()
    sockets.push(this)
  }
}
vi.stubGlobal('WebSocket', PageSocket)

/** What the server answers, by method and path; everything else it doesn't know. */
let answers: Record<string, () => Response | Promise<Response>> = {}
const asked: string[] = []
// Builds the key from method and path without the query, such as 'PATCH /v1/me', and notes it
// before looking for an answer, so requests that end in 404 are counted too.
vi.stubGlobal('fetch', async (address: string, { method = 'GET' }: RequestInit = {}) => {
  const request = `${method} ${new URL(address, location.href).pathname}`
  asked.push(request)
  return answers[request]?.() ?? Response.json({}, { status: 404 })
})

const SUMMARY = 'GET /v1/engagement/summary'
/**
 * An answer that never comes, for playing a dead line.
 */
const never = () => new Promise<never>(() => undefined)
const persona = (id: string, name: string) => ({ activeMaskCharacterId: id, activeMaskDisplayName: name })
const summaryOf = (unreadCount: number) => Response.json({ unreadCount, badges: [] })

/**
 * The token contains the user's id, so two users never share one and the token comparisons in the
 * session code can tell them apart.
 */
function signIn(userId: string, mask = persona('mia', 'Mia')): void {
  setAuthSession({ accessToken: `token of ${userId}`, userId })
  applyMeFromLoginResponse({ user: { id: userId, ...mask } }, userId)
}

initCore()

beforeEach(() => {
  vi.useFakeTimers()
  answers = {}
  asked.length = 0
  signIn('anna')
})
afterEach(() => {
  // Clears the connection and the user record, but not the auth session; the next signIn()
  // replaces that.
  useWs().disconnect()
  vi.useRealTimers()
})

test('what belongs to a fresh connection comes with the first one that succeeds, and once', async () => {
  answers[SUMMARY] = () => summaryOf(3)
  const attempt = useWs().connect({ accessToken: 'token of anna', userId: 'anna' })
  sockets.at(-1)?.onerror?.({})
  await expect(attempt).rejects.toThrow('WebSocket connection failed')
  expect(asked).not.toContain(SUMMARY)

  // The first round is the retry after the failed attempt and has to load the summary. The second
  // follows a closed connection and must not load it again.
  for (const _again of [1, 2]) {
    await vi.advanceTimersByTimeAsync(1000)
    sockets.at(-1)?.welcome()
    await vi.advanceTimersByTimeAsync(0)
    expect([useWs().state.value, useEngagement().summary.value.unreadCount]).toEqual(['connected', 3])
    sockets.at(-1)?.onclose?.({})
  }
  expect(asked.filter((request) => request === SUMMARY)).toHaveLength(1)
})

test('a connection that the server refuses for good ends the session', async () => {
  const attempt = useWs().connect({ accessToken: 'token of anna', userId: 'anna' })
  // The expectation is attached before the refusal arrives, so the rejection already has a handler
  // when it happens.
  const refused = expect(attempt).rejects.toThrow()
  sockets.at(-1)?.receive({ type: 'error', code: 'session_invalid' })
  await refused
  expect([authSession.value, meUser.value, core().signal.userId]).toEqual([null, null, ''])
  // The old parameters no longer match the ended session, so connectSession() throws before it
  // asks the gateway.
  await expect(useWs().connect({ accessToken: 'token of anna', userId: 'anna' })).rejects.toThrow(
    'must match',
  )
})

test('on a dead line the log-out waits five seconds, and only ends the session that it was for', async () => {
  answers['POST /v1/auth/logout'] = never
  const leaving = logoutCurrentSession()
  // 4999 ms and then 1 ms more stand on either side of the 5000 ms limit: the session is still
  // there before it and gone after it.
  await vi.advanceTimersByTimeAsync(4999)
  expect(authSession.value).not.toBeNull()
  await vi.advanceTimersByTimeAsync(1)
  await leaving
  expect(authSession.value).toBeNull()

  signIn('anna')
  const slow = logoutCurrentSession()
  // When the wait runs out, the token is 'token of ben' and not the one the log-out began with, so
  // it returns without ending the session.
  signIn('ben')
  await vi.advanceTimersByTimeAsync(5000)
  await slow
  expect(authSession.value?.userId).toBe('ben')
})

test('a refused persona goes again, unless the record has moved on', async () => {
  answers['PATCH /v1/me'] = () => Response.json({ message: 'not yours' }, { status: 403 })
  const shown = () => [meUser.value?.activeMaskCharacterId, meUser.value?.activeMaskDisplayName]
  const refused = switchActiveMask('zoe', 'Zoe')
  // Checked without waiting for the request, since the new persona must show before the server
  // answers.
  expect(shown()).toEqual(['zoe', 'Zoe'])
  await expect(refused).rejects.toThrow('HTTP 403: not yours')
  expect(shown()).toEqual(['mia', 'Mia'])

  const overtaken = switchActiveMask('zoe', 'Zoe')
  // The record now says 'lee' and not 'zoe', so the refused switch has nothing of its own to take
  // back; restoring 'mia' would overwrite the newer record.
  signIn('anna', persona('lee', 'Lee'))
  await expect(overtaken).rejects.toThrow()
  expect(shown()).toEqual(['lee', 'Lee'])
})

// Each row holds the request, its late answer, the call that sends it and the state that must not
// change.
test.each<[string, () => Response, () => Promise<unknown>, () => unknown]>([
  [
    'PATCH /v1/me',
    () => Response.json({ user: { id: 'anna' } }),
    () => patchMe({ autoReply: true }),
    () => meUser.value?.id,
  ],
  [
    'PUT /v1/user/runtime-context/timezone',
    () => Response.json({}, { status: 401 }),
    syncRuntimeTimezone,
    () => authSession.value?.userId,
  ],
  [SUMMARY, () => summaryOf(9), refreshEngagementSummary, () => useEngagement().summary.value.unreadCount],
  [
    'GET /v1/user/page-auto-action-settings',
    () => Response.json({ enabled: true }),
    refreshPageAutoActionSettings,
    () => usePageAutoActionSettings().enabled.value,
  ],
])('a late answer to %s changes nothing for the next user', async (request, answer, ask, state) => {
  let arrive = (): void => undefined
  // The answer is held back until arrive() is called, by which time ben has signed in.
  answers[request] = () => new Promise((resolve) => (arrive = () => resolve(answer())))
  const asking = ask()
  signIn('ben')
  // Taken after ben's sign-in, so the comparison sees what the late answer does to him and not
  // what the sign-in did.
  const before = state()
  arrive()
  await asking
  expect(state()).toEqual(before)
})

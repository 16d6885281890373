/*
 * Checks the signed-in user's record through whole launches: what is shown from storage, which
 * server answers are accepted, how youth mode resists a refresh, and what a local change may
 * touch. Modules are reset before each test and imported by the launch helper, because the record
 * module reads the session and the stored record while it loads. Answers can be held back, which
 * lets a test change the session while a request is under way.
 */
import { beforeEach, expect, test, vi } from 'vitest'

/**
 * Hoisted along with the mock below, which runs before ordinary top-level code and needs the fake
 * to exist.
 */
const phone = await vi.hoisted(async () => new (await import('./fake-phone')).FakePhone())
vi.mock('./bridge', () => phone.bridge)

const session = { accessToken: 't', userId: 'u' }
const youth = (enabled: boolean) => ({ youthMode: { enabled } })

/** Each test is a fresh launch with a signed-in user and the given stored record. */
async function launch(stored?: object) {
  localStorage.setItem('corvane_auth_v1', JSON.stringify(session))
  if (stored) localStorage.setItem('corvane_me_v2:u', JSON.stringify(stored))
  // Storage must be filled before these imports, since the record is hydrated at import time;
  // anything stored later would go unseen.
  const auth = await import('./auth-session')
  return { ...auth, ...(await import('./me-record')) }
}

/** The server answers when the returned function is called. */
function answer(user: object, status = 200): () => void {
  // Replaced by the promise's resolver on the next line, which runs at once. Calling the returned
  // function before the fetch is fine too: the answer is then ready when asked for.
  let arrive = (): void => undefined
  const arrived = new Promise<void>((resolve) => (arrive = resolve))
  vi.stubGlobal('fetch', () => arrived.then(() => new Response(JSON.stringify({ user }), { status })))
  return arrive
}

beforeEach(() => {
  vi.resetModules()
  vi.useRealTimers()
  localStorage.clear()
  sessionStorage.clear()
  phone.become('web')
})

test('a launch begins with the last known record, read defensively', async () => {
  const { meUser, getCachedInferenceRoute } = await launch({
    id: 'u',
    phone: '138',
    inferenceRoute: 'moon',
    wechatReplyDelayMode: 'never',
    uiPrefs: ['x'],
    autoReply: 'yes',
  })
  // The stored phone alone makes hasPhone true. The unknown route and delay mode fall back to edge
  // and off, the array to empty preferences, and 'yes', not being a boolean, to the default of
  // true.
  expect(meUser.value).toMatchObject({
    hasPhone: true,
    inferenceRoute: 'edge',
    wechatReplyDelayMode: 'off',
    uiPrefs: {},
    autoReply: true,
    email: null,
  })
  // Six stored fields still give a complete record.
  expect(Object.keys(meUser.value ?? {})).toHaveLength(37)
  expect(getCachedInferenceRoute()).toBe('edge')
})

test('an answer counts only for the session and the launch that asked', async () => {
  const { fetchMeForSession, invalidateMeRequests, meUser, setAuthSession } = await launch()
  const fetchMe = () => fetchMeForSession('http://api.test/', 't', 'u')

  answer({}, 401)()
  expect((await fetchMe()).status).toBe('unauthorized')

  // The refusal is held until the token has changed. It then concerns the old token, so it must
  // not come back as unauthorized, which would speak against the newer session.
  const refuse = answer({}, 401)
  const refused = fetchMe()
  setAuthSession({ ...session, accessToken: 'newer' })
  refuse()
  expect((await refused).status).toBe('error')

  // The first session is restored, so in the next case only the invalidation can make the answer
  // stale.
  setAuthSession(session)
  const reply = answer({ id: 'u' })
  const late = fetchMe()
  invalidateMeRequests()
  reply()
  expect(await late).toEqual({ status: 'error', user: null })

  answer({ id: 'someone else' })()
  expect((await fetchMe()).status).toBe('error')
  // None of the failed attempts above may have left a record behind.
  expect(meUser.value).toBe(null)

  answer({ id: 'u', displayName: 'Mo' })()
  expect((await fetchMe()).user?.displayName).toBe('Mo')
  expect(localStorage.getItem('corvane_me_v2:u')).toContain('Mo')
})

test('on a phone a refresh never ends youth mode; in a browser it does', async () => {
  phone.become('android')
  const { fetchMeForSession, isYouthModeEnabled, meUser } = {
    ...(await launch({ id: 'u', uiPrefs: youth(true) })),
    ...(await import('./youth-refresh-guard')),
  }
  answer({ id: 'u', uiPrefs: youth(false) })()
  const { status, user } = await fetchMeForSession('', 't', 'u')
  // The refresh counts as ok although the server's record was refused; the user it returns is the
  // one already held.
  expect([status, isYouthModeEnabled(user?.uiPrefs)]).toEqual(['ok', true])

  // The runtime is detected at each refresh, so the same launch can go on as a browser.
  phone.become('web')
  answer({ id: 'u', uiPrefs: youth(false) })()
  await fetchMeForSession('', 't', 'u')
  expect(isYouthModeEnabled(meUser.value?.uiPrefs)).toBe(false)
})

test('a server that lags behind the end of youth mode is ignored for 90 s, over reloads too', async () => {
  // The clock is faked before the grace begins, so its end and the later steps are measured on the
  // same time.
  vi.useFakeTimers()
  phone.become('ios')
  const before = await launch({ id: 'u', uiPrefs: youth(false) })
  before.startYouthDisableGrace('u')
  // Dropping the modules stands for a reload: the grace and the record must now come from storage.
  vi.resetModules()
  const { fetchMeForSession, meUser } = await launch()
  const refresh = () => {
    answer({ id: 'u', uiPrefs: youth(true) })()
    return fetchMeForSession('', 't', 'u')
  }
  // One millisecond before 90 s the server's youth mode is still refused; at exactly 90 s it is
  // taken.
  vi.advanceTimersByTime(89_999)
  await refresh()
  expect(meUser.value?.uiPrefs).toEqual(youth(false))
  vi.advanceTimersByTime(1)
  await refresh()
  expect(meUser.value?.uiPrefs).toEqual(youth(true))
})

test('a local change reaches only the user’s own record, and no field that it may not', async () => {
  const { mergeMeUser, meUser } = await launch({
    id: 'u',
    displayName: 'Mo',
    inferenceRoute: 'cloud',
    email: 'a',
  })
  mergeMeUser({ displayName: 'Li' }, 'other')
  expect(meUser.value?.displayName).toBe('Mo')
  // An undefined value is skipped, while null is a real change and clears the email. The id is
  // fixed, and null is no valid route, so 'cloud' stays.
  mergeMeUser({ id: 'x', displayName: undefined, email: null, inferenceRoute: null } as never, 'u')
  expect(meUser.value).toMatchObject({ id: 'u', displayName: 'Mo', email: null, inferenceRoute: 'cloud' })
})

test('the device keeps its id when one of its two stores is lost', async () => {
  const { getOrCreateDeviceId } = await import('./client-ids')
  const id = getOrCreateDeviceId()
  localStorage.clear()
  // Reading the id also writes it back to the store that lost it; otherwise clearing the second
  // store next would lose it for good.
  expect(getOrCreateDeviceId()).toBe(id)
  sessionStorage.clear()
  expect(getOrCreateDeviceId()).toBe(id)
  expect(sessionStorage.getItem('corvane_device_id_v1')).toBe(id)
})

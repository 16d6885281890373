/*
 * Runs the push modules against a fake phone and a fake server, which is a mocked fetch that logs
 * writes in `requests` and keeps the reachable phones in `targets`. The modules hold state of
 * their own (caches, the write queue, a running registration), so each test gets fresh ones by
 * importing them inside its body, after phone.become has set the platform and plugins. Time is
 * faked too, so that the 30-second limits pass at once.
 */
import { beforeEach, expect, test, vi } from 'vitest'

/**
 * vi.mock is lifted above the imports, so the object that its factory hands out has to be made in
 * vi.hoisted.
 */
const phone = await vi.hoisted(async () => new (await import('@/platform/fake-phone')).FakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)

/** What the server was asked, and the targets that it has. */
let requests: string[]
let targets: string[]
/**
 * Runs after a write is logged and before `targets` changes: a pending promise holds the write on
 * its way, a rejection makes it fail without effect.
 */
let answerWrite: () => Promise<void> | void
/**
 * With OPPO not configured its phone falls through to fcm, while Honor's can be registered with
 * its maker.
 */
const health = { runtimeConfig: { oppoPush: { configured: false }, honorPush: { configured: true } } }

/**
 * `regId` is a function so that a test can pass `never`, which leaves register() hanging until its
 * time limit.
 */
const vendor = (regId: () => unknown = () => 'maker-token') => ({
  isAvailable: async () => ({ available: true }),
  register: async () => ({ regId: await regId() }),
  cancelPendingRegister: async () => undefined,
  unregister: async () => undefined,
})
const never = () => new Promise<never>(() => undefined)
const pushPlugin = {
  checkPermissions: async () => ({ receive: 'granted' }),
  requestPermissions: async () => ({ receive: 'granted' }),
  // The token comes as an event while register() is still running, so the listener must be there
  // before the call. The spaces around it check that it gets trimmed.
  register: async () => void phone.emit('PushNotifications', 'registration', { value: ' platform-token ' }),
  unregister: async () => undefined,
}

beforeEach(() => {
  // Without this, an earlier test's cached availability would decide which makers the next phone
  // has.
  vi.resetModules()
  vi.useFakeTimers()
  localStorage.clear()
  requests = []
  targets = []
  answerWrite = () => undefined
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    if (String(url).endsWith('/v1/health')) return Response.json(health)
    const { channel, target, deviceId, credentials } = JSON.parse(String(init?.body))
    // A removal by device ID is logged as `fcm:device`, so that no expectation has to know the ID.
    const named = `${channel}:${target ?? (deviceId ? 'device' : '')}`
    requests.push(`${init?.method} ${named}${credentials ? ` ${JSON.stringify(credentials)}` : ''}`)
    await answerWrite()
    // The old entry goes whatever the method is, so a repeated POST doesn't list a target twice.
    targets = targets.filter((known) => known !== named)
    if (init?.method === 'POST') targets.push(named)
    return Response.json({})
  })
  // Vitest calls the returned function after each test.
  return () => void vi.useRealTimers()
})

/**
 * The pattern picks the token keys and leaves out the device ID and the off switch, which stay
 * after switching off.
 */
const stored = () =>
  Object.entries(localStorage)
    .filter(([key]) => /(regId|token)$/i.test(key))
    .map(([key, value]) => `${key.replace('cw.nativePush.', '')}=${value}`)

// Each row gives the phone's makers, the writes expected in order, and the result. A Xiaomi
// without a token stops there, but a Vivo goes on to the next service.
test.each([
  ['a Xiaomi', { XiaomiPush: vendor(), VivoPush: vendor() }, ['POST xiaomi:maker-token'], true],
  ['a Xiaomi that gives no token', { XiaomiPush: vendor(never) }, [], false],
  [
    'a Vivo that gives none',
    { VivoPush: vendor(never), HonorPush: vendor() },
    ['POST honor:maker-token'],
    true,
  ],
  [
    'an OPPO that the server can’t reach',
    { OppoPush: vendor() },
    ['POST fcm:platform-token {"androidBadgeSummaryVersion":1}'],
    true,
  ],
  ['another phone', {}, ['POST fcm:platform-token {"androidBadgeSummaryVersion":1}'], true],
])('%s is reached by the service that it has', async (_, makers, sent, registered) => {
  phone.become('android', { PushNotifications: pushPlugin, ...makers })
  const { subscribeNativePush, hasNativePushSubscription } = await import('./native-push')
  // Not awaited yet: where the maker gives no token, the promise settles after the clock has moved
  // 30 seconds.
  const result = subscribeNativePush()
  await vi.advanceTimersByTimeAsync(30_000)
  expect(await result).toBe(registered)
  expect(requests).toEqual(sent)
  expect(await hasNativePushSubscription()).toBe(registered)
})

test.each([
  ['android', { XiaomiPush: vendor() }],
  ['ios', {}],
] as const)(
  'notifications that are switched off stay off on %s, whatever is on its way',
  async (platform, makers) => {
    phone.become(platform, { PushNotifications: pushPlugin, ...makers })
    const { subscribeNativePush, syncNativePushTargetForCurrentUser } = await import('./native-push')
    const { disableNotifications } = await import('./notification-status')
    let arrive!: () => void
    // Holds the registration at the server, so that switching off happens in the middle of it.
    answerWrite = () => new Promise((resolve) => (arrive = resolve))
    const subscribed = subscribeNativePush()
    // Lets the pending promises run until the POST waits in answerWrite. Later writes are answered
    // at once.
    await vi.advanceTimersByTimeAsync(0)
    answerWrite = () => undefined
    const disabled = disableNotifications()
    arrive()
    await subscribed
    expect(await disabled).toMatchObject({ ok: true, userMessage: '已关闭通知' })
    // The off switch is still stored, so this later sync mustn't register the phone again.
    await syncNativePushTargetForCurrentUser()
    expect([targets, stored()]).toEqual([[], []])
  },
)

test('a phone that the server won’t let go says that it is still reached', async () => {
  phone.become('android', { PushNotifications: pushPlugin, XiaomiPush: vendor() })
  const { subscribeNativePush } = await import('./native-push')
  const { disableNotifications, getNotificationStatus } = await import('./notification-status')
  await subscribeNativePush()
  // The DELETE fails before the token is forgotten, so the phone still counts as subscribed and a
  // second attempt has a target to name.
  answerWrite = () => Promise.reject(new TypeError('Failed to fetch'))
  expect(await disableNotifications()).toMatchObject({
    ok: false,
    userMessage: '通知暂时没有关闭成功，请稍后再试',
  })
  expect(await getNotificationStatus()).toMatchObject({ status: 'on' })
  answerWrite = () => undefined
  expect(await disableNotifications()).toMatchObject({ ok: true, snapshot: { status: 'off' } })
})

test('a phone without a token is taken off every list that it may be on', async () => {
  phone.become('android', { PushNotifications: pushPlugin })
  const { unsubscribeNativePush } = await import('./native-push')
  await unsubscribeNativePush()
  expect(requests).toEqual(
    ['fcm', 'vivo', 'xiaomi', 'oppo', 'honor', 'huawei'].map((channel) => `DELETE ${channel}:device`),
  )
})

test('of quick changes of the token only the last is written after the one under way', async () => {
  phone.become('android', { PushNotifications: pushPlugin })
  const { deliverPushToken } = await import('./deliver-token')
  // 'a' starts at once; 'b' and 'c' are replaced while they wait, and 'd' is written last.
  // Replaced writes resolve too, or Promise.all would hang.
  await Promise.all(['a', 'b', 'c', 'd'].map((token) => deliverPushToken('huawei', token)))
  expect([requests, stored()]).toEqual([['POST huawei:a', 'POST huawei:d'], ['huaweiToken=d']])
})

test('an iPhone tells why it can’t be reached; a browser has no such thing', async () => {
  const failing = {
    ...pushPlugin,
    register: async () => phone.emit('PushNotifications', 'registrationError'),
  }
  // On an iPhone the failed registration rejects as far as enableNotifications, which turns it
  // into the reason; Android's registration would return false instead.
  phone.become('ios', { PushNotifications: failing })
  const { enableNotifications } = await import('./notification-status')
  expect(await enableNotifications()).toMatchObject({
    ok: false,
    snapshot: { status: 'unavailable', reason: 'native_subscription_failed' },
  })
  phone.become('web')
  const { getNativePushPermission, subscribeNativePush } = await import('./native-push')
  expect([await getNativePushPermission(), await subscribeNativePush()]).toEqual(['unsupported', false])
  expect(requests).toEqual([])
})

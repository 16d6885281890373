/*
 * Runs enabling, disabling and status reading against a faked browser push API and a faked server.
 * The three variables permission, refuses and subscription are the whole state of that world: the
 * stubs read them at call time, so a test changes them between two steps to steer the next one.
 * They are reset before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { disableNotifications, enableNotifications, getNotificationStatus } from './notification-status'

vi.mock('@/platform/bridge', () => ({
  detectPlatformRuntime: () => ({ nativeShell: false, platform: 'web' }),
}))

/**
 * Holds both "-" and "_", which plain base64 lacks; the stubbed subscribe expects the bytes 4, 5,
 * 6, 251, 255 and fails if the key reaches it undecoded.
 */
const KEY = 'BAUG-_8'
let permission: string
let refuses: string[]
let subscription: object | null

beforeEach(() => {
  permission = 'granted'
  refuses = []
  subscription = null
  const made = {
    endpoint: 'https://push.example.com/1',
    toJSON: () => ({ keys: { p256dh: 'p', auth: 'a' } }),
    unsubscribe: async () => (subscription = null),
  }
  const pushManager = {
    getSubscription: async () => subscription,
    async subscribe({ applicationServerKey }: { applicationServerKey: Uint8Array }) {
      expect([...applicationServerKey]).toEqual([4, 5, 6, 251, 255])
      return (subscription = made)
    },
  }
  vi.stubGlobal('PushManager', class {})
  vi.stubGlobal('Notification', {
    get permission() {
      return permission
    },
    requestPermission: vi.fn(async () => permission),
  })
  Object.defineProperty(navigator, 'serviceWorker', {
    configurable: true,
    value: { getRegistration: async () => ({ active: {}, pushManager }) },
  })
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    // Builds a name such as "DELETE delivery-targets" from the method and the path after
    // /engagement/; a name listed in refuses gets a 503.
    const call = `${init?.method} ${String(url).split('/engagement/')[1]}`
    return refuses.includes(call) ? new Response('{}', { status: 503 }) : Response.json({ publicKey: KEY })
  })
  return () => {
    vi.unstubAllGlobals()
    Reflect.deleteProperty(navigator, 'serviceWorker')
  }
})

test('on and off again', async () => {
  expect(await enableNotifications()).toMatchObject({ ok: true, userMessage: '已开启通知' })
  refuses = ['DELETE delivery-targets']
  expect(await disableNotifications()).toMatchObject({ ok: false })
  // The server is told first, so its refusal leaves the browser's subscription in place and the
  // status stays on.
  expect(await getNotificationStatus()).toMatchObject({ status: 'on' })
  refuses = []
  expect(await disableNotifications()).toMatchObject({ ok: true, snapshot: { status: 'off' } })
})

test('a browser that the server doesn’t take is not subscribed either', async () => {
  refuses = ['POST delivery-targets']
  expect(await enableNotifications()).toMatchObject({
    ok: false,
    snapshot: { status: 'unavailable', reason: 'target_register_failed' },
  })
  // The subscription made during the failed attempt was given back.
  expect(await getNotificationStatus()).toMatchObject({ status: 'off' })
})

test('who says no is told where to say yes; a page in Safari asks for nothing', async () => {
  permission = 'denied'
  expect(await enableNotifications()).toMatchObject({ ok: false, userMessage: '请先在设置中允许通知' })
  // Drops calls counted so far, so that the last expectation covers the iPhone attempt alone.
  vi.mocked(Notification.requestPermission).mockClear()
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 (iPhone; CPU iPhone OS 18_0)')
  expect(await enableNotifications()).toMatchObject({
    snapshot: { status: 'needs_pwa' },
    userMessage: '请先添加到主屏幕后再开启',
  })
  expect(Notification.requestPermission).not.toHaveBeenCalled()
})

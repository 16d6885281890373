/*
 * Plays a browser, an iPhone and an Android phone through useHeartbeats and reads which engagement
 * requests go out through fetch. Lifecycle, route and phone are mocks that the tests change while
 * the composable runs. The mocked fetch turns a request into a short string in `sent`; after()
 * moves the fake clock and takes out what has gathered, so the next look starts empty.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, ref, type EffectScope } from 'vue'
import { setVoiceCallEngagementHold } from '@/voice/data/call-engagement'
import { useHeartbeats } from './use-heartbeats'

/**
 * vi.mock calls are lifted above the imports, so what their factories use has to be made in
 * vi.hoisted, which runs as early.
 */
const phone = await vi.hoisted(async () => new (await import('@/platform/fake-phone')).FakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)
const app = await vi.hoisted(async () => {
  const vue = await import('vue')
  return { phase: vue.ref('ready'), active: vue.ref(true), appId: vue.ref<string | null>(null) }
})
vi.mock('@/platform/frame-drawn', () => ({ frameDrawn: async () => undefined }))
vi.mock('../root/app-phase', () => ({ appPhase: app.phase }))
vi.mock('../root/app-activity', () => ({ appLifecycleActive: app.active }))
vi.mock('@/core/session/access', async () => ({
  sessionUserId: (await import('vue')).ref('anna'),
  getAccessToken: () => 'token',
}))
vi.mock('@/shell/navigation/route-stack', () => ({
  currentRoute: {
    // A getter reads the ref at each access, so a watcher on the route notices when a test changes
    // appId.
    get value() {
      return { appId: app.appId.value }
    },
  },
}))

let scope: EffectScope
let sent: string[]
const presented = ref(true)

/** What was sent since the last look, after the given time. */
async function after(ms: number): Promise<string[]> {
  await vi.advanceTimersByTimeAsync(ms)
  return sent.splice(0)
}

function start(): () => void {
  scope = effectScope()
  return scope.run(() => useHeartbeats(presented))!.onPause
}

beforeEach(() => {
  vi.useFakeTimers()
  app.phase.value = 'ready'
  app.active.value = true
  app.appId.value = null
  presented.value = true
  sent = []
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    const { appId, ttlSeconds } = JSON.parse(String(init?.body))
    const name = String(url).split('/engagement/')[1]
    // Absent parts drop out: name, app 'home' and ttl 35 give 'active-app home 35', while a
    // background notice is just 'ios-background keepalive'.
    sent.push([name, appId, ttlSeconds, init?.keepalive && 'keepalive'].filter(Boolean).join(' '))
    return Response.json({})
  })
  return () => {
    // The scope ends first, so that letting go of the hold, which is module state shared by the
    // tests, reaches no live heartbeat.
    scope.stop()
    setVoiceCallEngagementHold(false)
    vi.useRealTimers()
  }
})

test('a browser tells which app is open: at once, again every 25 s, and not while nobody looks', async () => {
  phone.become('web')
  presented.value = false
  start()
  expect(await after(25_000)).toEqual([])
  presented.value = true
  expect(await after(0)).toEqual(['active-app home 35'])
  app.appId.value = 'tarvo'
  // One comes from the change of app at 25 s, the other from the interval's tick at 50 s.
  expect(await after(25_000)).toEqual(['active-app tarvo 35', 'active-app tarvo 35'])
  app.active.value = false
  expect(await after(60_000)).toEqual([])
})

test('an iPhone that is put away says so once; in a call it goes on being there', async () => {
  phone.become('ios')
  const onPause = start()
  const putAway = () => {
    app.active.value = false
    onPause()
  }
  expect(await after(20_000)).toEqual(['ios-foreground 30', 'active-app home 35', 'ios-foreground 30'])
  putAway()
  expect(await after(60_000)).toEqual(['ios-background keepalive'])

  app.active.value = true
  setVoiceCallEngagementHold(true)
  await after(0)
  putAway()
  expect(await after(12_000)).toEqual([
    'ios-foreground 25 keepalive',
    'ios-foreground 25 keepalive',
    'ios-foreground 25 keepalive',
  ])
  setVoiceCallEngagementHold(false)
  expect(await after(60_000)).toEqual(['ios-background keepalive'])
})

test('an Android phone that lies locked on the table is not in use, though the app is in front', async () => {
  phone.become('android', { AndroidInteractionPresence: { getState: async () => ({ interactive: true }) } })
  start()
  expect(await after(0)).toContain('android-foreground 25')
  vi.setSystemTime(Date.now() - 5) // as when the first timer was late
  expect(await after(12_000)).toEqual(['android-foreground 25'])
  phone.emit('AndroidInteractionPresence', 'interactionStateChange', { interactive: false })
  // The filter drops active-app beats: the app is still in front, so these go on while the phone
  // itself counts as put down.
  expect((await after(30_000)).filter((each) => each.startsWith('android'))).toEqual([
    'android-background keepalive',
  ])
})

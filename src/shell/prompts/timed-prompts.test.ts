/*
 * Runs the four prompt schedulers together on a fake phone, a fake clock and a fake server, and
 * checks which prompts are on the screen after a given time. start loads the modules and sets up
 * the schedulers in one effect scope; shown moves the clock and lists the filled slots. The tests
 * steer through the answers, the disclosure and the lifecycle ref, which are put back before each
 * test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, ref, type EffectScope } from 'vue'

/**
 * vi.mock is hoisted above the imports, so its factories can only use what vi.hoisted has made by
 * then.
 */
const phone = await vi.hoisted(async () => new (await import('@/platform/fake-phone')).FakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)
const app = await vi.hoisted(async () => {
  const vue = await import('vue')
  return { phase: vue.ref('ready'), active: vue.ref(true) }
})
vi.mock('../root/app-phase', () => ({ appPhase: app.phase }))
vi.mock('../root/app-activity', () => ({ appLifecycleActive: app.active }))
vi.mock('@/platform/me-record', async () => ({ meUser: (await import('vue')).ref({ id: 'anna' }) }))
vi.mock('@/core/session/access', () => ({ getAccessToken: () => 'token', getSessionUserId: () => 'anna' }))

const texts = (title: string) => ({ title, body: 'body', buttonText: 'ok' })
const info = { nativeAppVersion: '1.10.8', nativeAppBuildNumber: '1', bundleIdentifier: 'a' }

/** What the server says; a missing answer is a failure. */
let answers: Record<string, unknown>
let scope: EffectScope
const disclosure = ref(false)
const awaited = vi.fn(async () => false)

async function start() {
  // Imported here and not at the top: after resetModules this yields fresh slots, config caches
  // and a fresh checked key for the release note.
  const { shownPrompts } = await import('./prompt-stage')
  const { useAppUsagePromptScheduler } = await import('./app-usage-prompt')
  const { useOpsTopNoticeScheduler } = await import('./ops-top-notice')
  const { useDailyChargingPromptScheduler } = await import('./daily-charging-prompt')
  const { useReleaseNote } = await import('./release-note')
  const stage = {
    isActivationLoading: () => false,
    isYouthDisclosureVisible: () => disclosure.value,
    isYouthDisclosureAwaited: awaited,
  }
  scope = effectScope()
  const prompts = scope.run(() => ({
    usage: useAppUsagePromptScheduler(stage),
    notice: useOpsTopNoticeScheduler(stage),
    charging: useDailyChargingPromptScheduler(stage),
    note: useReleaseNote(stage),
  }))!
  const shown = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms)
    // The names come in the order of the slots in shownPrompts, not in the order of appearance.
    return Object.entries(shownPrompts).flatMap(([name, slot]) => (slot.value ? [name] : []))
  }
  return { ...prompts, shown }
}

beforeEach(() => {
  vi.resetModules()
  // Noon UTC is 20:00 in Shanghai, so both zones are on the 22nd.
  vi.useFakeTimers({ now: new Date('2026-12-22T12:00:00Z') })
  vi.spyOn(console, 'info').mockReturnValue()
  localStorage.clear()
  phone.become('android', { NativeAppInfo: { getInfo: async () => ({ platform: 'android', ...info }) } })
  app.active.value = true
  disclosure.value = false
  answers = {}
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url) => {
    const { pathname } = new URL(String(url))
    return pathname in answers ? Response.json(answers[pathname]) : new Response('', { status: 503 })
  })
  return () => {
    scope.stop()
    vi.useRealTimers()
  }
})

const USAGE = {
  '/v1/app-usage-prompt/config': { config: { ...texts('usage'), enabled: true, intervalHours: 2 } },
  '/v1/app-usage-prompt/eligibility': { ...texts('two hours'), shouldShow: true },
}
const notice = (noticeId: string) => ({
  '/v1/ops-top-notice/config': { config: { ...texts('notice'), enabled: true, noticeId } },
})
const CHARGING = {
  '/v1/client-settings': { items: [{ settingId: 'daily-login-reward' }] },
  '/v1/marketing/daily-login-reward/me': {
    reward: { enabled: true },
    claimed: false,
    triggerDate: '2026-12-22',
  },
}
const NOTE = { '/v1/release-notes/current': { note: { id: 'n', title: 't', body: 'b' } } }

test('they take turns: the disclosure, the release note, then whoever comes first', async () => {
  answers = { ...USAGE, ...notice('a'), ...CHARGING, ...NOTE }
  // The check at 500 ms is told that the disclosure is still awaited and gives up, hence the call
  // by hand below.
  awaited.mockResolvedValueOnce(true)
  disclosure.value = true
  const { note, notice: opsNotice, shown } = await start()
  expect(await shown(10_000)).toEqual([])
  disclosure.value = false
  note.checkReleaseNote('anna')
  expect(await shown(10_000)).toEqual(['releaseNote'])
  note.close()
  // The notice's 1200 ms beat the reminder's 2000 and the charge's 2500.
  expect(await shown(1200)).toEqual(['opsNotice'])
  // A notice doesn't hold back the charge, but it does hold back the reminder; the charge goes on
  // doing so when the notice is gone.
  expect(await shown(10_000)).toEqual(['opsNotice', 'dailyCharging'])
  opsNotice.acknowledgeBanner()
  expect(await shown(10_000)).toEqual(['dailyCharging'])
})

test('a notice takes the place of the reminder; each is acknowledged in its own way', async () => {
  answers = USAGE
  const { usage, notice: opsNotice, shown } = await start()
  expect(await shown(2000)).toEqual(['usage'])
  await usage.acknowledgeBanner()
  // No answer is set for the acknowledgement, so it fails and the reminder stays.
  expect(await shown(0)).toEqual(['usage'])

  answers = { ...USAGE, ...notice('a') }
  const comeBack = () => {
    app.active.value = false
    // shown(0) lets the watchers see the false; set back at once, the ref would look unchanged to
    // them.
    return shown(0).then(() => (app.active.value = true))
  }
  await comeBack()
  // The failed notice config is less than a minute old, but the refresh on return asks again all
  // the same.
  expect(await shown(1200)).toEqual(['opsNotice'])
  opsNotice.acknowledgeBanner()
  // The reminder's last good config still holds, but its eligibility request now fails, so no
  // reminder comes.
  answers = notice('a')
  await comeBack()
  expect(await shown(5000)).toEqual([])
  answers = notice('b')
  await comeBack()
  expect(await shown(5000)).toEqual(['opsNotice'])
})

test('a charge that was put off comes back on the next day', async () => {
  answers = CHARGING
  const { charging, shown } = await start()
  expect(await shown(2500)).toEqual(['dailyCharging'])
  charging.dismissByBackdrop()
  expect(await shown(10_000)).toEqual([])
  // 16:30 UTC is 00:30 on the 23rd in Shanghai, so the stored 22nd is no longer today.
  vi.setSystemTime(new Date('2026-12-22T16:30:00Z'))
  const reward = { reward: { enabled: true }, triggerDate: '2026-12-23' }
  answers = { ...CHARGING, '/v1/marketing/daily-login-reward/me': reward }
  app.active.value = false
  await shown(0)
  app.active.value = true
  expect(await shown(2500)).toEqual(['dailyCharging'])
})

test('a full store keeps no prompt on the screen', async () => {
  answers = { ...notice('a'), ...CHARGING, ...NOTE }
  const { note, notice: opsNotice, charging, shown } = await start()
  const store = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('QuotaExceededError')
  })
  const close = (work: () => void) => {
    try {
      work()
    } catch {
      // told to the page's error handler
    }
  }
  expect(await shown(500)).toEqual(['releaseNote'])
  // close empties the slot before it writes, so the throw comes too late to keep the note up.
  close(note.close)
  expect(await shown(10_000)).toEqual(['opsNotice', 'dailyCharging'])
  close(opsNotice.acknowledgeBanner)
  close(charging.dismissByBackdrop)
  // The charge's day is also held in memory, so it stays away without the store.
  expect(await shown(10_000)).toEqual([])
  store.mockRestore()
})

test('a release note is shown to each user once', async () => {
  answers = NOTE
  const first = await start()
  expect(await first.shown(500)).toEqual(['releaseNote'])
  first.note.close()
  // localStorage outlives the scope and the modules, so the seen mark alone has to keep the note
  // away.
  scope.stop()
  vi.resetModules() // the next launch
  const again = await start()
  expect(await again.shown(5000)).toEqual([])
})

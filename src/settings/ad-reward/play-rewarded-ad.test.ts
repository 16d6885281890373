/*
 * Runs whole ad plays against a faked phone and a faked fetch, checking both the view returned and
 * the exact order of requests sent. beforeEach arranges a play that succeeds, and a case then
 * changes one answer or the plugin's outcome before calling runRewardedAd. The answer queues are
 * used up as a play goes on, so their length is part of the arrangement. The last tests call the
 * helpers for amounts, failures and version gates directly.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { setAuthSession } from '@/platform/auth-session'
import { FakePhone } from '@/platform/fake-phone'
import { adAmountText, resolveAdPlacement } from './ad-placement'
import { adFailureView } from './ad-reward-view'
import { runRewardedAd } from './play-rewarded-ad'
import { isAdRewardEntryVisible, isGatedVersion } from './store-review-gate'

/**
 * vi.mock is hoisted above ordinary variables, so its factory needs a hoisted holder. It stores
 * the phone here for the tests to drive.
 */
const phone = vi.hoisted(() => ({ current: null as FakePhone | null }))
vi.mock('@/platform/bridge', async () => {
  const fake = await import('@/platform/fake-phone')
  phone.current = new fake.FakePhone()
  return phone.current.bridge
})

/**
 * With `remainToday` at 2, one more ad is left after the first, which is why the successful play
 * offers 'again'.
 */
const PLACEMENT = {
  key: 'reward.chat_coin',
  placementId: 'p',
  rewardEnabled: true,
  rewardAmount: 3,
  rewardAsset: 'CHAT_COIN',
  remainToday: 2,
}
const CONFIG = { enabled: true, provider: 'ads', appId: 'app', placements: [PLACEMENT] }
const SESSION = { sessionId: 's1', rewardEnabled: true, rewardAmount: 3, rewardAsset: 'CHAT_COIN' }

/**
 * Queues of answers, keyed by the path below /v1/ad/. Each request takes the first one off its
 * queue.
 */
let answers: Record<string, (() => Response)[]>
/**
 * Only requests with a body are recorded, so fetching the configuration doesn't appear in the
 * expected paths.
 */
let sent: [path: string, body: Record<string, unknown>][]
const json = (answer: object, status?: number) => () => Response.json(answer, { status })
const paths = () => sent.map(([path]) => path.replace('/v1/ad/', ''))

/**
 * Makes the phone an Android shell whose plugin ends with the given outcome. An outcome that
 * returns a rejected promise plays the part of an ad that failed.
 */
function showAd(outcome: () => unknown) {
  phone.current?.become('android', {
    SystemBars: { setStyle: () => undefined },
    NativeAppInfo: { getInfo: () => Promise.resolve({ nativeAppBuildNumber: '19', nativeAppVersion: '1' }) },
    Ads: {
      initialize: () => Promise.resolve(),
      async showRewarded() {
        // Sent twice on purpose: the hook must run both times, while only one 'view' report may go
        // out.
        phone.current?.emit('Ads', 'rewardedVisible')
        phone.current?.emit('Ads', 'rewardedVisible')
        return outcome()
      },
    },
  })
}

beforeEach(() => {
  setAuthSession({ accessToken: 'token', userId: 'u1' })
  sent = []
  answers = {
    config: [json(CONFIG)],
    sessions: [json(SESSION)],
    'sessions/s1/grant': [json({ status: 'pending' }), json({ status: 'granted' })],
  }
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    const path = new URL(url).pathname
    if (body) sent.push([path, JSON.parse(String(body))])
    // A path with no answer left gets an empty object with status 200. That suffices for view
    // reports and play logs, and for a grant it means an answer without a status.
    return answers[path.replace('/v1/ad/', '')]?.shift()?.() ?? Response.json({})
  })
  showAd(() => ({ rewarded: true }))
})
afterEach(() => vi.unstubAllGlobals())

it('gives the reward of an ad that was watched, and offers another', async () => {
  const onVisible = vi.fn()
  const onGranting = vi.fn()
  const view = await runRewardedAd({ onVisible, onGranting })
  expect(view.sheet).toEqual({ eyebrow: '本次已到账', title: '3 个聊天电池', action: 'again' })
  expect([onVisible.mock.calls.length, onGranting.mock.calls.length]).toEqual([2, 1])
  // The first grant answer is 'pending', so a second request has to follow before the reward
  // counts as given.
  const grants = ['sessions/s1/grant', 'sessions/s1/grant']
  expect(paths()).toEqual(['sessions', 'sessions/s1/view', ...grants, 'play-logs'])
  expect(sent.at(-1)?.[1]).toMatchObject({ result: '看完', sessionId: 's1', platform: 'android' })
})

// Each row holds a name, a change, the expected toast and the requests in order. Two 'view'
// requests are the report that the ad appeared and the one that it wasn't completed; three grants
// are the full number of tries.
it.each<[string, () => void, string, string[]]>([
  ['ads are off', () => (answers.config = [json({ ...CONFIG, enabled: false })]), '广告没开', ['play-logs']],
  [
    'the day is used up',
    () => (answers.sessions = [json({ error: 'ad_daily_cap' }, 429)]),
    '今天次数用完了',
    ['sessions', 'play-logs'],
  ],
  [
    'it was closed early',
    () => showAd(() => ({ rewarded: false })),
    '没有观看完成',
    ['sessions', 'sessions/s1/view', 'sessions/s1/view', 'play-logs'],
  ],
  [
    'the phone has none',
    () => showAd(() => Promise.reject(new Error('ads_not_ready'))),
    '暂时无法观看广告',
    ['sessions', 'sessions/s1/view', 'sessions/s1/view', 'play-logs'],
  ],
  [
    'no grant comes',
    () => (answers['sessions/s1/grant'] = []),
    '奖励稍后到账',
    ['sessions', 'sessions/s1/view', ...Array<string>(3).fill('sessions/s1/grant'), 'play-logs'],
  ],
])('when %s', async (_case, arrange, toast, requests) => {
  // Comes after beforeEach, so a case replaces only what it needs of the successful arrangement.
  arrange()
  expect(await runRewardedAd()).toMatchObject({ toast, sheet: null })
  expect(paths()).toEqual(requests)
})

it('stops waiting for a grant after twelve seconds', async () => {
  vi.useFakeTimers()
  const quick = fetch
  // Grants hang until their signal aborts while other requests are answered at once, so only the
  // deadline can end the wait.
  vi.stubGlobal('fetch', (url: string, options: RequestInit) =>
    url.endsWith('/grant')
      ? new Promise((_, reject) => options.signal?.addEventListener('abort', () => reject(new Error())))
      : quick(url, options),
  )
  const ended = vi.fn()
  void runRewardedAd().then(ended)
  // Still waiting at 11.9 seconds and finished by 12.1 puts the limit of 12 between the two
  // checks. It also shows that no further try hangs after the abort.
  await vi.advanceTimersByTimeAsync(11_900)
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(200)
  expect(ended).toHaveBeenCalledWith(expect.objectContaining({ toast: '奖励稍后到账' }))
  vi.useRealTimers()
})

it('reads amounts, limits and failures', () => {
  const reward = { rewardEnabled: true, rewardAmount: 5, rewardAsset: 'CALL_DURATION', rewardLabel: '' }
  expect(adAmountText(reward)).toBe('5 秒')
  expect(adAmountText({ ...reward, rewardAsset: 'COIN', rewardLabel: ' 礼物 ' })).toBe('5 个礼物')
  const shortLived = { ...PLACEMENT, rewardAsset: 'REWARD_COIN', rewardExpireHours: 0 }
  expect(resolveAdPlacement({ ...CONFIG, placements: [shortLived] })?.rewardEnabled).toBe(false)
  // The newline and tab shrink to one space, so the text is 'no sound ' plus 300 letters, 309
  // characters, and is cut to 200.
  const failure = adFailureView(new Error(`ads_play_failed: no\n\tsound ${'x'.repeat(300)}`))
  expect([failure.toast, failure.detail?.slice(0, 8), failure.detail?.length]).toEqual([
    '没播成',
    'no sound',
    200,
  ])
})

// '1.100.0' fails because the minor part must stay below 100, and '1.11' because three parts are
// required.
it.each([
  ['1.10.8', true],
  ['1.11.0', true],
  ['1.10.7', false],
  ['1.100.0', false],
  ['1.11', false],
])('a store may review version %s: %s', (version, isGated) => expect(isGatedVersion(version)).toBe(isGated))

it('hides the entry while a store reviews this version, not when nobody knows', () => {
  // A gated version with no answer yet, which hides the entry. The checks below vary these facts;
  // the last shows that a native version that is too low outweighs a failed lookup.
  const facts = {
    isOffered: true,
    nativeVersion: '1.10.8',
    productVersion: '1.11.0',
    gate: null,
    lookupFailed: false,
  }
  const isVisible = (changes: object) => isAdRewardEntryVisible({ ...facts, ...changes })
  expect(isVisible({})).toBe(false)
  expect(isVisible({ lookupFailed: true })).toBe(true)
  expect(isVisible({ gate: { applies: true, open: false } })).toBe(false)
  expect(isVisible({ gate: { applies: false, open: false } })).toBe(true)
  expect(isVisible({ lookupFailed: true, nativeVersion: '1.10.6' })).toBe(false)
})

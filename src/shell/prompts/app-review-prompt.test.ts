/*
 * Runs the review prompt and its tally of read messages against a fake iPhone, a fake clock and
 * localStorage. The defaults just meet the conditions, three days and two messages, so a case
 * changes what it is about and sees whether that blocks. Modules are reset before a test and
 * imported inside it, so what they hold in memory does not carry over.
 */
import { beforeEach, expect, test, vi } from 'vitest'

const phone = await vi.hoisted(async () => new (await import('@/platform/fake-phone')).FakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)
const events = await vi.hoisted(async () => [] as string[])
vi.mock('@/platform/journey-events', () => ({
  trackJourneyEvent: (name: string) => events.push(name.replace('app_review_prompt.', '')),
}))

const DAY = 86_400_000
const config = { enabled: true, minFirstSeenDays: 3, minLoadedNpcMessages: 2, requestIntervalDays: 90 }
const messages = (count: number) => Array.from({ length: count }, (_, index) => ({ id: index, side: 'npc' }))
/**
 * Counts as two: the character's message in dm and 'said'. The user's own and the one not revealed
 * are left out.
 */
const context = {
  userId: 'anna',
  chatMessages: { dm: [...messages(1), { id: 'own', side: 'user' }] },
  meetMessages: [
    { messageId: 'said', side: 'character' },
    { messageId: 'hidden', side: 'character', revealed: false },
  ],
}
let version: string
let review: () => Promise<void>

const ask = async (given: object = {}) => {
  const { runAppReviewPrompt } = await import('./app-review-prompt')
  return runAppReviewPrompt({ ...context, ...given })
}
const record = (fields: Record<string, string | number>) => {
  for (const [field, value] of Object.entries(fields)) {
    localStorage.setItem(`cw.appReview:anna:${field}`, String(value))
  }
}

beforeEach(() => {
  vi.resetModules()
  // Day 1000, so a first sight on day 997 is exactly the three days asked for, and 997.5 falls
  // short.
  vi.useFakeTimers({ now: 1000 * DAY })
  localStorage.clear()
  events.length = 0
  version = '1.10.7'
  review = async () => undefined
  phone.become('ios', {
    AppReview: { requestReview: () => review() },
    NativeAppInfo: { getInfo: async () => ({ platform: 'ios', nativeAppVersion: version }) },
  })
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json({ config }))
  record({ firstSeenAt: 997 * DAY })
  return () => void vi.useRealTimers()
})

// The two rows with lastRequestedAt on day 1 are 999 days back, so it is the version that blocks,
// not the interval. With 1.10.6 the 90 days decide: day 910 is 90 days back and passes, 911 is 89
// and does not.
test.each([
  ['three days and two messages', {}, {}, 'requested'],
  ['a new user', { firstSeenAt: 997.5 * DAY }, {}, 'blocked'],
  ['someone who has read little', {}, { chatMessages: {} }, 'blocked'],
  ['a request in this version', { requestedVersion: '1.10.7', lastRequestedAt: DAY }, {}, 'blocked'],
  ['a request of an older kind', { requestedVersion: 'unknown', lastRequestedAt: DAY }, {}, 'blocked'],
  ['a request long ago', { requestedVersion: '1.10.6', lastRequestedAt: 910 * DAY }, {}, 'requested'],
  ['a request lately', { requestedVersion: '1.10.6', lastRequestedAt: 911 * DAY }, {}, 'blocked'],
])('%s', async (_, before, given, outcome) => {
  record(before)
  expect(await ask(given)).toBe(outcome)
})

test('a phone that fails is left alone for a day, and then asked once a version', async () => {
  review = () => Promise.reject(new Error('no store'))
  expect([await ask(), await ask()]).toEqual(['failed', 'blocked'])
  review = async () => undefined
  vi.advanceTimersByTime(DAY)
  expect([await ask(), await ask()]).toEqual(['requested', 'blocked'])
  // Asks that were blocked leave no event.
  expect(events).toEqual(['eligible', 'failed', 'eligible', 'requested'])
})

test('what is read again counts once, also after a restart', async () => {
  const { addAppReviewTallyIds, syncAppReviewTally } = await import('@/core/engagement/review-tally')
  const sync = (given = context) => syncAppReviewTally('anna', given.chatMessages, given.meetMessages)
  expect([sync(), sync()]).toEqual([2, 2])
  // 'said' was counted before and is taken out once it is no longer revealed, which leaves the
  // message from dm.
  expect(
    sync({ ...context, meetMessages: [{ messageId: 'said', side: 'character', revealed: false }] }),
  ).toBe(1)
  vi.advanceTimersByTime(300)
  // Drops what the module holds in memory, so the 2 below is the one id that was stored plus the
  // new one.
  vi.resetModules()
  const restarted = await import('@/core/engagement/review-tally')
  expect(restarted.addAppReviewTallyIds('anna', ['fcp:1'])).toBe(2)
  const many = messages(10_001).map(({ id }) => String(id))
  // One id over the limit: 10,001 different ones count as 10,000.
  expect(addAppReviewTallyIds('bea', many)).toBe(10_000)
})

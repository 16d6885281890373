/*
 * Runs the requester against a mocked manifest, a map as storage and a submitter with a fixed
 * answer, and counts what is submitted. The table at the end checks the period arithmetic by
 * itself.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import { characterRefreshBucket, CharacterRefreshRequester } from './character-refresh'

const DAILY = {
  key: 'moment',
  version: 2,
  triggers: ['rerazozivuriv.dm_idle'],
  schedule: { type: 'calendar_day', timeZone: 'Asia/Shanghai' },
}
const DAY_ONE = Date.parse('2026-12-22T10:00:00Z')

/**
 * The map lives as long as the requester, so receipts written by one call are seen by the next one
 * in the same test.
 */
function setUp(accepted: { key: string; version: number }[]) {
  const submit = vi.fn().mockResolvedValue({ characterRefreshAccepted: accepted })
  const stored = new Map<string, string>()
  const storage = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
  }
  const signal = { userId: 'u1', submit } as unknown as SignalSubmitter
  return { submit, requester: new CharacterRefreshRequester(signal, storage, 'https://api.test') }
}

const due = { triggerKey: 'rerazozivuriv.dm_idle', characterId: 'c1', now: DAY_ONE }

beforeEach(() => {
  // Builds a new response for each call, since a response's body can be read only once.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json({ capabilities: [DAILY] }))
})

test('a capability is asked for once a day and character', async () => {
  const { submit, requester } = setUp([{ key: 'moment', version: 2 }])
  expect(await requester.requestDue(due)).toEqual({ requested: ['moment'] })
  expect(await requester.requestDue(due)).toEqual({ requested: [] })
  // A day later the period is "2026-12-23", which no longer equals the stored receipt.
  expect(await requester.requestDue({ ...due, now: DAY_ONE + 86_400_000 })).toEqual({ requested: ['moment'] })
  expect(submit).toHaveBeenCalledTimes(2)
})

// No receipt is written here, so the capability stays due; it is the backoff that stops the second
// call.
test('a server that accepts nothing is left alone for a while', async () => {
  const { submit, requester } = setUp([])
  await requester.requestDue(due)
  await requester.requestDue(due)
  expect(submit).toHaveBeenCalledTimes(1)
})

// 17:00 UTC is already 01:00 of the next day in Shanghai. 150 seconds hold two full minutes, and a
// length of 0 counts as one second.
test.each([
  [{ type: 'calendar_day' as const, timeZone: 'Asia/Shanghai' }, '2026-12-22T17:00:00Z', '2026-12-23'],
  [{ seconds: 60 }, '1970-01-01T00:02:30Z', '2'],
  [{ seconds: 0 }, '1970-01-01T00:00:05Z', '5'],
])('%o at %s falls into the period %s', (schedule, now, bucket) => {
  expect(characterRefreshBucket(schedule, Date.parse(now))).toBe(bucket)
})

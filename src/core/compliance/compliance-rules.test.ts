/*
 * Checks the rules as plain functions of a user, gates and a storefront, and then the caching of
 * the gates against a mocked fetch. The gates for the rules pass through the real normalizer, so
 * each test names only the flags it needs and gets the defaults for the rest.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { normalizeComplianceGates, type ComplianceGates } from './compliance-gates'
import {
  batteryStoreComplianceBlock,
  canConfirmAdultInYouthDisclosure,
  shouldShowYouthDisclosure,
} from './compliance-rules'

const gates = (given: Partial<ComplianceGates> = {}) => normalizeComplianceGates(given) as ComplianceGates

test('a missing value takes its default, a null delay is no delay', () => {
  expect(gates()).toMatchObject({ youthDisclosureDelaySeconds: 2, youthDisclosureReshowOnColdStart: true })
  expect(normalizeComplianceGates({ youthDisclosureDelaySeconds: null })).toMatchObject({
    youthDisclosureDelaySeconds: 0,
  })
  expect(normalizeComplianceGates('on')).toBeNull()
})

// The first user is just as unverified as the second; only the gate decides whether that closes
// the store.
test.each([
  [{}, false, null],
  [{}, true, 'unverified'],
  [{ realNameVerified: true, realNameIsAdult: false }, true, 'minor'],
  [{ realNameVerified: true, realNameIsAdult: true }, true, null],
])('%o with compliance required %s: the store is closed for %s', (me, required, block) => {
  expect(batteryStoreComplianceBlock(me, gates({ batteryStoreRequiresCompliance: required }))).toBe(block)
})

test("a suspected minor sees the disclosure and can't wave it through", () => {
  const suspected = { suspectedMinorAt: '2026-01-01' }
  const forced = gates({ suspectedMinorForceRealName: true })
  expect(shouldShowYouthDisclosure(suspected, forced, null)).toBe(true)
  expect(canConfirmAdultInYouthDisclosure(suspected, forced)).toBe(false)
  // Without a mark the force flag does nothing, and the disclosure itself is off by default.
  expect(shouldShowYouthDisclosure({}, forced, null)).toBe(false)
})

test("another country's shop skips the disclosure", () => {
  const skipping = gates({ youthDisclosureEnabled: true, iosNonChinaStorefrontSkipYouthDisclosure: true })
  // The country code is compared without regard to case, and only "CHN" keeps the disclosure.
  expect(shouldShowYouthDisclosure({}, skipping, 'usa')).toBe(false)
  expect(shouldShowYouthDisclosure({}, skipping, 'chn')).toBe(true)
})

// The gates, their timestamps and the running request are module state. Resetting the modules and
// importing inside the test gives a copy that has never fetched.
beforeEach(() => vi.resetModules())

test('gates are asked for once a minute, also after a failure', async () => {
  const { fetchComplianceGates } = await import('./compliance-gates')
  const fetched = vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async () => Response.json({}, { status: 500 }))
  await fetchComplianceGates()
  // The first call failed, yet its time is remembered, so this one is answered from memory.
  await fetchComplianceGates()
  expect(fetched).toHaveBeenCalledTimes(1)
  fetched.mockImplementation(async () => Response.json({ gates: { youthDisclosureEnabled: true } }))
  // Both calls ask for a refresh and so pass over the remembered failure, but they share one
  // request: the total is two, not three.
  const [first, second] = await Promise.all([
    fetchComplianceGates({ refresh: true }),
    fetchComplianceGates({ refresh: true }),
  ])
  expect(first.youthDisclosureEnabled && second.youthDisclosureEnabled).toBe(true)
  expect(fetched).toHaveBeenCalledTimes(2)
})

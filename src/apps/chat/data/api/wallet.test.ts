/*
 * Tests the wallet calls against a stubbed `fetch` and a mocked session, so no network or real
 * login is involved. They cover how period keys are cleaned and sent, and which error code each
 * kind of bad answer produces.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { getFreshWalletAccount } from '../wallet-account-cache'
import {
  getWechatWalletAccount,
  getWechatWalletLedgerSummaries,
  getWechatWalletMessageDetail,
  listWechatWalletLedger,
} from './wallet'

/**
 * Vitest lifts `vi.mock` above the imports, so the object its factory uses must be hoisted too.
 * The token is read at each call, which lets a test sign out by changing it.
 */
const session = vi.hoisted(() => ({ token: 'secret' as string | null }))
vi.mock('@/core/session/access', () => ({
  getAccessToken: () => session.token,
  forgetOnUserChange: () => undefined,
}))
afterEach(() => vi.unstubAllGlobals())

function answering(body: unknown, status = 200) {
  const fetched = vi.fn(async (_url: string, _options?: RequestInit) => Response.json(body, { status }))
  vi.stubGlobal('fetch', fetched)
  // Returns a function, not a URL, because the request hasn't been made yet at this point.
  return () => new URL(fetched.mock.lastCall![0])
}

test('each distinct month is asked for once', async () => {
  const asked = answering({ items: [], currentPeriodKey: '2026-02-01' })
  // Trimming makes the first key equal to the last, and the empty one is dropped, which leaves two
  // keys in order of first appearance.
  await getWechatWalletLedgerSummaries('month', [' 2026-02-01 ', '', '2026-01-01', '2026-02-01'])
  expect(asked().searchParams.get('periodKeys')).toBe('2026-02-01,2026-01-01')
  await getWechatWalletLedgerSummaries('month')
  expect(asked().search).toBe('?granularity=month')
})

test('what an answer lacks is a failure with its own code, except in the ledger', async () => {
  answering({})
  expect(await listWechatWalletLedger()).toEqual({ items: [], nextOffset: null })
  await expect(getWechatWalletAccount()).rejects.toThrow('wechat_wallet_account_missing')
  expect(getFreshWalletAccount()).toBeNull()
  await expect(getWechatWalletLedgerSummaries('month')).rejects.toThrow(
    'wechat_wallet_ledger_summaries_missing',
  )
  // The body does hold a detail, so this shows that the failed status decides before the content
  // is looked at.
  answering({ detail: {} }, 500)
  await expect(getWechatWalletMessageDetail('a/b', 'me')).rejects.toThrow(
    'wechat_wallet_message_detail_failed',
  )
  // Comes last because nothing sets the token back.
  session.token = null
  await expect(listWechatWalletLedger()).rejects.toThrow('not_logged_in')
})

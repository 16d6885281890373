/*
 * Calls the wallet service for the account, the ledger, its period summaries and the detail of a
 * single message. Every request goes through `call`, which refuses without a login and turns a
 * failed status into an error with the caller's own code. Codes ending in `_failed` mean that the
 * request failed; those ending in `_missing` mean that it succeeded without the expected content.
 * Reading the account and opening the card both refresh the shared account cache.
 */
import { getAccessToken } from '@/core/session/access'
import { callApi, type ApiCall } from '@/platform/call-api'
import { isDictionary, type Dictionary } from '@/platform/read-values'
import type { WalletLedgerRow } from '../rules/wallet-ledger-rows'
import type { WalletPeriodKind } from '../rules/wallet-periods'
import { cacheWalletAccount, type WalletAccount } from '../wallet-account-cache'
import type { WalletMessageSnapshot } from '../wallet-notice-cache'

export interface WalletLedgerPage {
  items: WalletLedgerRow[]
  /** None on the last page. */
  nextOffset: number | null
}

export interface WalletPeriodSummary {
  /** First day of the period. */
  periodKey: string
  expense: number
  income: number
}

export interface WalletLedgerSummaries {
  items: WalletPeriodSummary[]
  currentPeriodKey: string
}

const PATH = '/v1/wechat-wallet'

async function call(path: string, code: string, options?: ApiCall): Promise<Dictionary> {
  // Checked before callApi, so nothing is sent while signed out.
  if (!getAccessToken()) throw new Error('not_logged_in')
  const { ok, status, fields } = await callApi(PATH + path, options)
  if (ok) return fields
  // The code is the error's message, and the HTTP status is attached for callers that need to tell
  // failures apart.
  throw Object.assign(new Error(code), { status })
}

function accountFrom({ account }: Dictionary): WalletAccount {
  if (!isDictionary(account)) throw new Error('wechat_wallet_account_missing')
  // The cast checks nothing beyond this being an object; the account's own fields are taken as
  // sent.
  const known = account as unknown as WalletAccount
  // Runs only after the check above, so an answer without an account leaves the cache as it was.
  cacheWalletAccount(known)
  return known
}

export async function getWechatWalletAccount(): Promise<WalletAccount> {
  return accountFrom(await call('/account', 'wechat_wallet_account_failed'))
}

export async function openWechatWalletCard(): Promise<WalletAccount> {
  return accountFrom(await call('/open-card', 'wechat_wallet_open_card_failed', { method: 'POST' }))
}

export async function getWechatWalletLedgerSummaries(
  granularity: WalletPeriodKind,
  periodKeys: readonly string[] = [],
): Promise<WalletLedgerSummaries> {
  // Trimming must come before the Set, or ' 2026-02-01 ' and '2026-02-01' would count as two keys.
  // The filter then drops what was blank.
  const keys = [...new Set(periodKeys.map((key) => key.trim()))].filter(Boolean)
  // With no keys left, the length 0 spreads nothing and the parameter is absent, not empty.
  const query = new URLSearchParams({ granularity, ...(keys.length && { periodKeys: keys.join(',') }) })
  const body = await call(`/ledger/summaries?${query}`, 'wechat_wallet_ledger_summaries_failed')
  // Only the list and the current key are checked; the rows inside are passed on as they came.
  if (!Array.isArray(body.items) || typeof body.currentPeriodKey !== 'string') {
    throw new Error('wechat_wallet_ledger_summaries_missing')
  }
  return body as unknown as WalletLedgerSummaries
}

export async function listWechatWalletLedger({
  limit = 50,
  offset = 0,
  periodGranularity,
}: {
  limit?: number
  offset?: number
  periodGranularity?: WalletPeriodKind
} = {}): Promise<WalletLedgerPage> {
  const query = new URLSearchParams({
    limit: String(limit),
    offset: String(offset),
    ...(periodGranularity && { periodGranularity }),
  })
  const { items, nextOffset } = await call(`/ledger?${query}`, 'wechat_wallet_ledger_failed')
  // Unlike the summaries, a ledger answer without rows isn't an error: `{}` reads as an empty last
  // page.
  return {
    items: Array.isArray(items) ? (items as WalletLedgerRow[]) : [],
    nextOffset: typeof nextOffset === 'number' ? nextOffset : null,
  }
}

/** One red packet or transfer, as the given account sees it. */
export async function getWechatWalletMessageDetail(
  messageId: string,
  forVirtualAccountId: string,
  { signal }: { signal?: AbortSignal } = {},
): Promise<WalletMessageSnapshot> {
  const query = new URLSearchParams({ forVirtualAccountId })
  // The id is encoded to stay one path segment; a slash in it would otherwise change the route.
  const path = `/messages/${encodeURIComponent(messageId)}?${query}`
  const { detail } = await call(path, 'wechat_wallet_message_detail_failed', { signal })
  if (!isDictionary(detail)) throw new Error('wechat_wallet_message_detail_missing')
  return detail as unknown as WalletMessageSnapshot
}

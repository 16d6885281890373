/*
 * Keeps a single wallet account in module memory with the time it was fetched, so that it can be
 * read at any age or only while under ten seconds old.
 */
import { forgetOnUserChange } from '@/core/session/access'

export interface WalletAccount {
  userId: string
  /** Cents. */
  balance?: number
  /** Sixteen digits. */
  cardNumber?: string
  /** None until the card is opened. */
  openedAt?: string | null
}

const FRESH_MS = 10_000

let cached: { account: WalletAccount; fetchedAt: number } | null = null

export function cacheWalletAccount(account: WalletAccount, fetchedAt = Date.now()): void {
  cached = { account, fetchedAt }
}

export function getCachedWalletAccount(userId?: string): WalletAccount | null {
  // Another user's id gives null; without an id, or with an empty one, whatever account is held is
  // returned.
  return cached && (!userId || cached.account.userId === userId) ? cached.account : null
}

/** Young enough to spare a request. */
export function getFreshWalletAccount(userId?: string, now = Date.now()): WalletAccount | null {
  return cached && now - cached.fetchedAt < FRESH_MS ? getCachedWalletAccount(userId) : null
}

export function clearWalletAccountCache(): void {
  cached = null
}
forgetOnUserChange(clearWalletAccountCache)

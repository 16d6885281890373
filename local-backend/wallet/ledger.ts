/*
 * Keeps a balance, a card and a list of movements for a user in the backend's 'wallet' state
 * slice. Accounts and row lists are created on first access, and the functions hand out the stored
 * objects themselves, so a change made on them is a change of the state. The card has to be opened
 * before money can move; moveMoney checks that, then writes balance and row and reports the
 * change.
 */
import { randomInt, randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { ApiFailure } from '../http'

/** What opening the card gives, in cents like every amount here. */
const OPENING_BONUS = 52_100

export interface WalletAccount {
  userId: string
  balance: number
  cardNumber: string
  openedAt: string | null
}

export interface LedgerRow {
  id: string
  title: string
  direction: 'debit' | 'credit'
  amount: number
  occurredAt: string
  sourceType: string
  sourceIconType: string
  messageId?: string
  conversationLocalId?: string
  counterpartyDisplayName?: string
  counterpartyAvatarUrl?: string
}

export type Movement = Omit<LedgerRow, 'id' | 'occurredAt'>

interface Ledger {
  accounts: Record<string, WalletAccount>
  /** Oldest first, by user. */
  rows: Record<string, LedgerRow[]>
}

const ledgerIn = (backend: Backend) =>
  backend.state.slice<Ledger>('wallet', () => ({ accounts: {}, rows: {} }))

export function walletAccountOf(backend: Backend, userId: string): WalletAccount {
  // The new account is stored at once, so the card number drawn here stays the same on later
  // calls.
  return (ledgerIn(backend).accounts[userId] ??= {
    userId,
    balance: 0,
    cardNumber: Array.from({ length: 16 }, () => randomInt(10)).join(''),
    openedAt: null,
  })
}

export function ledgerRowsOf(backend: Backend, userId: string): LedgerRow[] {
  return (ledgerIn(backend).rows[userId] ??= [])
}

export function closeWallet(backend: Backend, userId: string): void {
  // The next access starts over with an unopened card, a new number and a balance of 0.
  const { accounts, rows } = ledgerIn(backend)
  delete accounts[userId]
  delete rows[userId]
  backend.state.changed()
}

/** Once; a second call changes nothing. */
export function openCard(backend: Backend, userId: string): WalletAccount {
  const account = walletAccountOf(backend, userId)
  if (account.openedAt) return account
  // Must come before moveMoney, which refuses an account without openedAt. Its state.changed()
  // then covers this field too.
  account.openedAt = new Date().toISOString()
  moveMoney(backend, userId, {
    title: '开卡奖励',
    direction: 'credit',
    amount: OPENING_BONUS,
    sourceType: 'card_opening',
    sourceIconType: 'velmora',
  })
  return account
}

export function requireOpenCard(backend: Backend, userId: string): WalletAccount {
  const account = walletAccountOf(backend, userId)
  if (!account.openedAt) throw new ApiFailure(409, 'wechat_wallet_card_not_opened')
  return account
}

/** Balance and ledger change together and without a pause in between, or not at all. */
export function moveMoney(backend: Backend, userId: string, movement: Movement): void {
  const account = requireOpenCard(backend, userId)
  // The amount carries no sign; direction gives it. With a balance of 500, a debit of 500 leaves 0
  // and passes, while one of 700 gives -200 and is refused before anything is written.
  const balance = account.balance + (movement.direction === 'credit' ? movement.amount : -movement.amount)
  if (balance < 0) throw new ApiFailure(409, 'wechat_wallet_insufficient_balance')
  account.balance = balance
  ledgerRowsOf(backend, userId).push({
    id: randomUUID(),
    occurredAt: new Date().toISOString(),
    ...movement,
  })
  backend.state.changed()
}

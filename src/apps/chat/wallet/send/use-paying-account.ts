/*
 * Reads the account that pays and decides whether it covers an amount. Accounts from the cache and
 * from the server both pass through apply, so walletBalance follows the latest one. canPay may say
 * yes from a cached account, but asks the server once more before it refuses for lack of balance.
 * A refusal is logged, told to the user and returned as false.
 */
import { ref } from 'vue'
import { getSessionUserId } from '@/core/session/access'
import { useDialog } from '@/ui/dialog/use-dialog'
import { getWechatWalletAccount } from '../../data/api/wallet'
import type { WalletKind } from '../../data/rules/wallet-cards'
import {
  ORVIL_BALANCE_INSUFFICIENT_TEXT,
  ORVIL_CARD_REQUIRED_TEXT,
  ORVIL_CARD_STATUS_UNREADABLE_TEXT,
} from '../../data/rules/wallet-texts'
import { getFreshWalletAccount, type WalletAccount } from '../../data/wallet-account-cache'
import { loggedError, logWalletSend } from './wallet-send-log'

const FAILURES = {
  account_unavailable: ORVIL_CARD_STATUS_UNREADABLE_TEXT,
  card_not_opened: ORVIL_CARD_REQUIRED_TEXT,
  insufficient_balance: ORVIL_BALANCE_INSUFFICIENT_TEXT,
}

/** The card that pays, and whether it can. */
export function usePayingAccount(kind: WalletKind, conversationLocalId: string) {
  const { alert } = useDialog()
  const walletBalance = ref<number | null>(null)

  function apply(account: WalletAccount): WalletAccount {
    walletBalance.value = Number(account.balance) || 0
    return account
  }

  // A failure is logged and becomes null, so callers need no catch.
  async function readAccount(): Promise<WalletAccount | null> {
    logWalletSend('wallet_account_fetch_start', { kind, conversationLocalId })
    try {
      const account = apply(await getWechatWalletAccount())
      const { openedAt, balance } = account
      logWalletSend('wallet_account_fetch_success', { kind, openedAt: Boolean(openedAt), balance })
      return account
    } catch (error) {
      logWalletSend('wallet_account_fetch_failed', { kind, error: loggedError(error, '读取钱包失败') })
      return null
    }
  }

  function freshAccount(): WalletAccount | null {
    const account = getFreshWalletAccount(getSessionUserId())
    // Null when nothing fresh is cached, and walletBalance then keeps its value.
    return account && apply(account)
  }

  async function refuse(reason: keyof typeof FAILURES, amountCents: number): Promise<false> {
    // Spreading false adds no field, so the balance is logged only when it was the reason.
    const balance = reason === 'insufficient_balance' && { balance: walletBalance.value }
    logWalletSend('wallet_check_failed', { kind, reason, amountCents, ...balance })
    await alert(FAILURES[reason])
    return false
  }

  /** Tells the user when it can't pay. */
  async function canPay(amountCents: number): Promise<boolean> {
    const cached = freshAccount()
    logWalletSend('wallet_check_start', { kind, amountCents, hasCachedAccount: cached !== null })
    // The server is asked here only when the cache has nothing.
    const account = cached ?? (await readAccount())
    if (!account) return refuse('account_unavailable', amountCents)
    if (!account.openedAt) return refuse('card_not_opened', amountCents)
    // Both sides are in cents; an account without a balance counts as 0.
    const covers = (balance = 0) => amountCents <= balance
    let { balance } = account
    // With 500 held and 520 wanted the account is read again. If it now says 1000, the payment may
    // go on.
    const refreshed = !covers(balance)
    if (refreshed) {
      logWalletSend('wallet_check_refresh_for_balance', { kind, amountCents, balance })
      const renewed = await readAccount()
      // When the second read fails the old balance stays, and the refusal is still for lack of
      // balance.
      if (renewed?.openedAt) balance = renewed.balance
      if (!covers(balance)) return refuse('insufficient_balance', amountCents)
    }
    logWalletSend('wallet_check_success', { kind, amountCents, balance, refreshed })
    return true
  }

  return { walletBalance, freshAccount, readAccount, canPay }
}

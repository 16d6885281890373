/*
 * Prepares a row of the wallet's ledger for display: signed amount, style class, avatar letter,
 * icon and whether its chat message can be opened. The kind of a row is derived from its source
 * fields in one place, and a row without a known kind can't be opened.
 */
import { formatOrvilAmountCompact } from './orvil-amounts'
import type { WalletKind } from './wallet-cards'

export interface WalletLedgerRow {
  id: string
  title: string
  displayTitle?: string
  direction: 'debit' | 'credit' | 'neutral'
  /** Cents; the direction gives the sign. */
  amount: number
  /** ISO time. */
  occurredAt: string
  /** First day of its period, YYYY-MM-DD. */
  periodKey: string
  sourceType: string
  sourceIconType: string
  /** The chat message behind it. */
  messageId?: string
  conversationLocalId?: string
  counterpartyDisplayName?: string
  counterpartyAvatarUrl?: string
}

const SIGNS = { debit: '-', credit: '+', neutral: '' }
const KINDS = ['red_packet', 'transfer'] as const

export function walletSignedAmountText(direction: WalletLedgerRow['direction'], cents: number): string {
  // A direction outside the three adds no sign instead of the word undefined.
  return `${SIGNS[direction] ?? ''}${formatOrvilAmountCompact(cents)}`
}

export function walletAmountClass(direction: WalletLedgerRow['direction']): string {
  // Income has no class of its own; a debit gives wallet-row-amount--debit.
  return direction === 'credit' ? '' : `wallet-row-amount--${direction}`
}

export function walletAvatarInitial(name: string | null | undefined): string {
  // Spreading splits by code point, so an emoji at the start isn't cut in half as it would be by
  // name[0]. A missing or blank name gives 微.
  return [...(name ?? '').trim()][0] ?? '微'
}

export function walletLedgerSourceKind({
  sourceIconType,
  sourceType,
}: Pick<WalletLedgerRow, 'sourceIconType' | 'sourceType'>): WalletKind | null {
  // The icon type must match exactly and goes first; the source type need only contain the kind,
  // so a value like transfer_refund would give transfer.
  return (
    KINDS.find((kind) => sourceIconType === kind) ?? KINDS.find((kind) => sourceType?.includes(kind)) ?? null
  )
}

export function canOpenWalletLedgerMessage(row: WalletLedgerRow): boolean {
  return Boolean(row.messageId && row.conversationLocalId && walletLedgerSourceKind(row))
}

export function walletKindIconClass(kind: WalletKind | null): string {
  if (kind === 'red_packet') return 'ph-fill ph-envelope'
  return kind === 'transfer' ? 'ph-fill ph-currency-circle-dollar' : 'ph-fill ph-wallet'
}

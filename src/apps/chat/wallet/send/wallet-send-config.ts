/*
 * Holds the texts, limits and small functions in which the two kinds of wallet card differ, as one
 * record for each kind. walletSendConfigOf picks the record, and its plain values can be shown as
 * they are. The functions in it are called later, with the typed note, the balance or the name and
 * amount to confirm. Amounts and balances are in cents.
 */
import { RED_PACKET_MAX_CENTS } from '../../data/rules/orvil-input'
import { RED_PACKET_DEFAULT_NOTE, type WalletKind } from '../../data/rules/wallet-cards'
import {
  RED_PACKET_SUBMIT_TEXT,
  redPacketConfirmMessage,
  redPacketLimitText,
  redPacketSendFootnote,
  TRANSFER_NOTE_PLACEHOLDER,
  TRANSFER_SUBMIT_TEXT,
  transferConfirmMessage,
  transferSendFootnote,
} from '../../data/rules/wallet-texts'

/** What sets the two ways of sending money apart. */
export interface WalletSendConfig {
  navTitle: string
  submitLabel: string
  /**
   * Left undefined for a red packet, so only a transfer changes the look of the page.
   */
  pageModifier?: 'transfer'
  /** `sticky`: the keypad comes back after the note. */
  keyboardMode: 'sticky' | 'toggle'
  /** In a sheet of its own, or in a field on the page. */
  noteMode: 'dock' | 'inline'
  noteMaxLength: number
  notePlaceholder: string
  amountRowLabel: string
  /** Else only the balance sets a limit. */
  maxAmountCents?: number
  /**
   * Goes with maxAmountCents: a red packet sets both, a transfer neither.
   */
  limitNoticeMessage?: string
  confirmDialog: {
    title: string
    message: (peerName: string, amountCents: number) => string
    confirmText: string
  }
  resolveNote: (typed: string) => string
  /**
   * The balance may be null, so a formatter has to cope with having no number to show.
   */
  formatFootnote: (balanceCents: number | null) => string
}

/**
 * Serves both as the limit in the record and as the cut in resolveNote, so the two can't drift
 * apart.
 */
const TRANSFER_NOTE_LENGTH = 60

/**
 * Record asks for an entry for every WalletKind, so the lookup below needs no fallback.
 */
export const WALLET_SEND_CONFIGS: Readonly<Record<WalletKind, WalletSendConfig>> = {
  transfer: {
    navTitle: '转账',
    pageModifier: 'transfer',
    submitLabel: TRANSFER_SUBMIT_TEXT,
    keyboardMode: 'sticky',
    noteMode: 'dock',
    noteMaxLength: TRANSFER_NOTE_LENGTH,
    notePlaceholder: TRANSFER_NOTE_PLACEHOLDER,
    amountRowLabel: '转账额度',
    confirmDialog: {
      title: '确认转账？',
      message: transferConfirmMessage,
      confirmText: TRANSFER_SUBMIT_TEXT,
    },
    // Trimming comes first, so blanks in front don't use up the 60. The spread splits by code
    // point, which keeps an emoji made of two UTF-16 units from being cut in half.
    resolveNote: (typed) => [...typed.trim()].slice(0, TRANSFER_NOTE_LENGTH).join(''),
    formatFootnote: transferSendFootnote,
  },
  red_packet: {
    navTitle: '发红包',
    submitLabel: RED_PACKET_SUBMIT_TEXT,
    keyboardMode: 'toggle',
    noteMode: 'inline',
    noteMaxLength: 80,
    notePlaceholder: RED_PACKET_DEFAULT_NOTE,
    amountRowLabel: '金额',
    maxAmountCents: RED_PACKET_MAX_CENTS,
    limitNoticeMessage: redPacketLimitText,
    confirmDialog: {
      title: '确认发红包？',
      message: redPacketConfirmMessage,
      confirmText: RED_PACKET_SUBMIT_TEXT,
    },
    // A note of nothing but blanks trims to an empty string, which is falsy, so the default is
    // sent: the same words the placeholder showed.
    resolveNote: (typed) => typed.trim() || RED_PACKET_DEFAULT_NOTE,
    formatFootnote: redPacketSendFootnote,
  },
}

export function walletSendConfigOf(kind: WalletKind): WalletSendConfig {
  return WALLET_SEND_CONFIGS[kind]
}

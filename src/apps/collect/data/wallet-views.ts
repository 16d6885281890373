/*
 * Prepares a collected red packet or transfer for display as a card with detail rows. An entry
 * first has to prove that it holds such a payment; its snapshot then supplies the headline, the
 * notes and the rows. Both the card and the rows take their notes from the same two helpers, so
 * they agree on which text is shown and when a Chinese version is worth adding.
 */
import { formatOrvilAmountSpaced } from '@/apps/chat/data/rules/orvil-amounts'
import { RED_PACKET_DEFAULT_NOTE } from '@/apps/chat/data/rules/wallet-cards'
import type { CollectItem, WalletSnapshot } from './collect-records'

export interface WalletDetailRow {
  key: 'note' | 'amount' | 'acceptedAt' | 'refundedAt'
  label: string
  value: string
  secondary?: string
}

export interface WalletCardView {
  kind: WalletSnapshot['kind']
  kindLabel: string
  amountText: string
  statusText: string
  /** The headline. */
  note: string
  /**
   * Empty when there is no note or when it would only repeat the shown one.
   */
  noteZh: string
  detailRows: WalletDetailRow[]
}

const KIND_OF_TITLE: Record<string, WalletSnapshot['kind']> = { 红包: 'red_packet', 转账: 'transfer' }
const KIND_LABELS = { red_packet: '红包', transfer: '转账' }

/** The money of an entry that was collected from a chat. */
export function walletSnapshotOf(item: CollectItem): WalletSnapshot | null {
  const { sourceAppId, sourceKind, title, walletSnapshot } = item
  const isMessage = sourceAppId === 'rerazozivuriv' && sourceKind === 'message'
  // The own-key test keeps titles such as 'toString' from matching inherited properties.
  const kind = Object.hasOwn(KIND_OF_TITLE, title ?? '') ? KIND_OF_TITLE[title ?? ''] : undefined
  // The title and the snapshot must name the same kind; a transfer's snapshot under a red packet's
  // title gives null.
  return isMessage && kind !== undefined && walletSnapshot?.kind === kind ? walletSnapshot : null
}

/**
 * A transfer has its amount as the headline, a red packet its note.
 */
export function walletCardView(snapshot: WalletSnapshot): WalletCardView {
  const { kind, amount, statusText } = snapshot
  const amountText = formatOrvilAmountSpaced(amount)
  return {
    kind,
    kindLabel: KIND_LABELS[kind],
    amountText,
    statusText,
    note: kind === 'red_packet' ? shownNote(snapshot) : amountText,
    noteZh: chineseNote(snapshot),
    detailRows: walletDetailRows(snapshot),
  }
}

export function walletDetailRows(snapshot: WalletSnapshot): WalletDetailRow[] {
  const { kind, amount, note, acceptedAt, refundedAt } = snapshot
  const label = KIND_LABELS[kind]
  const secondary = chineseNote(snapshot)
  // This asks for the real note, so a red packet with only the default text gets no note row.
  const rows: WalletDetailRow[] = note
    ? [{ key: 'note', label: `${label}说明`, value: shownNote(snapshot), ...(secondary && { secondary }) }]
    : []
  // A red packet ends here with its amount and lists no times. A transfer lists the times it has
  // instead.
  if (kind === 'red_packet') {
    return [...rows, { key: 'amount', label: '红包金额', value: formatOrvilAmountSpaced(amount) }]
  }
  if (acceptedAt) rows.push({ key: 'acceptedAt', label: '收款时间', value: formatWalletTime(acceptedAt) })
  if (refundedAt) rows.push({ key: 'refundedAt', label: '退还时间', value: formatWalletTime(refundedAt) })
  return rows
}

const WALLET_TIME = new Intl.DateTimeFormat('zh-CN', {
  timeZone: 'Asia/Shanghai',
  year: 'numeric',
  month: '2-digit',
  day: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
  second: '2-digit',
  hourCycle: 'h23',
})

/** The same all over the world, as on a receipt. */
export function formatWalletTime(iso: string | null | undefined): string {
  // new Date(null) would be the start of 1970; NaN makes a missing time invalid, and the result
  // empty.
  const date = new Date(iso || NaN)
  if (Number.isNaN(date.getTime())) return ''
  // The separators all land under the one key 'literal' and are not used. For example,
  // 2026-01-01T19:04:05.000Z becomes 2026年01月02日 03:04:05, eight hours on in Shanghai.
  const parts = Object.fromEntries(WALLET_TIME.formatToParts(date).map(({ type, value }) => [type, value]))
  const { year, month, day, hour, minute, second } = parts
  return `${year}年${month}月${day}日 ${hour}:${minute}:${second}`
}

function shownNote({ kind, note, noteDisplayText }: WalletSnapshot): string {
  if (!note) return kind === 'red_packet' ? RED_PACKET_DEFAULT_NOTE : ''
  // The display text replaces the note only when there is a note at all.
  return noteDisplayText ?? note
}

function chineseNote(snapshot: WalletSnapshot): string {
  const { note, noteZh = '' } = snapshot
  return note && noteZh !== shownNote(snapshot) ? noteZh : ''
}

/*
 * Holds the Chinese wording for the Orvil card, red packets and transfers, with functions that
 * fill in names, balances and amounts. Amounts pass through the shared formatters, and the bonus
 * and limit texts are built from their constants, so wording and numbers can't drift apart. Names
 * go through one helper that stands in 对方 for a missing one. The status functions choose a
 * sentence by status and by which side the viewer is on.
 */
import {
  formatOrvilAmount,
  formatOrvilAmountCompact,
  formatOrvilAmountWithUnit,
  ORVIL_UNIT,
} from './orvil-amounts'
import { RED_PACKET_MAX_CENTS } from './orvil-input'

/** What opening the card gives. */
const OPEN_BONUS_CENTS = 52_100

export const ORVIL_CARD_REQUIRED_TEXT = '请先到设置-Orvil卡，开通Orvil卡'
export const ORVIL_CARD_STATUS_UNREADABLE_TEXT = '无法读取Orvil卡状态'
export const ORVIL_BALANCE_INSUFFICIENT_TEXT = 'Orvil余额不足'
/**
 * 52,100 cents come out as 521. The text is built once at load and must stand above the action
 * text that includes it.
 */
export const ORVIL_OPEN_BONUS_TEXT = formatOrvilAmountCompact(OPEN_BONUS_CENTS)
export const ORVIL_CARD_OPEN_HINT = '开通后可发红包、转账，余额可在【设置】-【我的Orvil卡】查看'
export const ORVIL_CARD_USAGE_TEXT = '可用于红包与转账'
export const ORVIL_DISCLAIMER_TEXT = 'Orvil仅为娱乐，与真实货币无关'
export const ORVIL_CARD_OPEN_ACTION_TEXT = `开通并领取${ORVIL_OPEN_BONUS_TEXT}${ORVIL_UNIT}`
export const ORVIL_CARD_OPEN_TITLE = '开通Orvil卡'
/**
 * The line break puts the disclaimer on a line of its own below the hint.
 */
export const ORVIL_CARD_OPEN_MESSAGE = `${ORVIL_CARD_OPEN_HINT}\n${ORVIL_DISCLAIMER_TEXT}`
export const ORVIL_CARD_OPEN_CANCEL_TEXT = '暂不开通'

export const WALLET_DIRECT_ONLY_TEXT = '红包和转账暂时只支持单聊'
export const WALLET_LEDGER_EMPTY_TEXT = '暂无记录'

export const RED_PACKET_SUBMIT_TEXT = '塞入红包'
export const RED_PACKET_CLAIM_ACTION_TEXT = '领取红包'
export const RED_PACKET_PENDING_STATUS_TEXT = '待领取'
export const RED_PACKET_PENDING_NOTE = '未领取将自动退还。'

export const TRANSFER_SUBMIT_TEXT = '转账'
export const TRANSFER_NOTE_PLACEHOLDER = '添加转账说明'
export const TRANSFER_NOTE_LABEL = '转账说明'
export const TRANSFER_TIME_LABEL = '转账时间'
export const TRANSFER_RECEIVED_TIME_LABEL = '收款时间'
export const TRANSFER_REFUNDED_TIME_LABEL = '退还时间'
export const TRANSFER_RECEIVE_ACTION_TEXT = '收款'
export const TRANSFER_RECEIVER_PENDING_FOOTNOTE = '未确认将自动退还。'
export const TRANSFER_SENDER_PENDING_NOTE = '对方未收款将自动退还。'
export const WALLET_REFUND_ACTION_TEXT = '退还'

const PEER = '对方'
/**
 * A name of spaces counts as missing, and a real one is trimmed.
 */
const peerOr = (name: string | null) => name?.trim() || PEER
/**
 * Null means that the balance isn't known and shows as --, while a balance of 0 shows as 0.00.
 */
const balanceText = (cents: number | null) => (cents === null ? '--' : formatOrvilAmount(cents))

/**
 * Follows the limit that the input rules use, so raising it there changes this sentence too.
 */
export const redPacketLimitText = `单个红包金额不可超过 ${formatOrvilAmountCompact(RED_PACKET_MAX_CENTS)} ${ORVIL_UNIT}`

export function redPacketConfirmMessage(peerName: string): string {
  return `发给${peerOr(peerName)}。${RED_PACKET_PENDING_NOTE}`
}

export function transferConfirmMessage(peerName: string, cents: number): string {
  return `向${peerOr(peerName)}转账${formatOrvilAmountWithUnit(cents)}？`
}

export function redPacketSendFootnote(balance: number | null): string {
  return `余额${balanceText(balance)}，将从余额扣除，未领取将自动退还`
}

export function transferSendFootnote(balance: number | null): string {
  return `目前余额${balanceText(balance)}，将从余额扣除，未收款将自动退还`
}

export function redPacketSenderTitle(name: string | null): string {
  return `${peerOr(name)}发出的红包`
}

export function redPacketPendingAmountText(cents: number): string {
  return `红包金额${formatOrvilAmountWithUnit(cents)}，等待对方领取`
}

export function redPacketSummaryText(cents: number): string {
  return `1个红包共${formatOrvilAmountWithUnit(cents)}`
}

export function walletRefundStatusText(status: string): string {
  // Statuses other than the two refunds give an empty text, so a caller can tell that there is
  // nothing to show.
  if (status === 'expired_refunded') return '已超时退还'
  return status === 'refunded' ? '已退还' : ''
}

/** The line above a message's detail. */
export function walletStatusLine({
  status,
  sentByCurrentViewer,
  counterpartyName,
  fallbackLine,
}: {
  status: string
  sentByCurrentViewer: boolean
  counterpartyName: string | null
  fallbackLine: string
}): string {
  // Names the receiving side, the one who accepts or returns the money: the other person when the
  // viewer sent it, otherwise 你. A sender whose counterparty is Ann reads Ann已收款 and Ann herself
  // reads 你已收款.
  const who = sentByCurrentViewer ? peerOr(counterpartyName) : '你'
  if (status === 'received') return `${who}已收款`
  if (status === 'refunded') return `${who}已退还`
  // Nobody acted when the time ran out, so this line names no one.
  if (status === 'expired_refunded') return walletRefundStatusText(status)
  // An unknown status shows the caller's line, or a dash when that is blank.
  return status === 'pending' ? `待${who}收款` : fallbackLine.trim() || '—'
}

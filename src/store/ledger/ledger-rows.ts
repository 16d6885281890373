/*
 * Brings ledger entries and orders into the same LedgerRow shape. ledgerRow treats call durations
 * apart, with a fixed title and minutes and seconds, while other entries keep their own title and
 * unit; signed then puts the direction before either. sceneBillLockNo decides separately whether
 * an entry has a bill to look up.
 */
import type { BatteryOrder } from '../data/orders'
import type { BatteryLedgerEntry, BatterySceneBill } from '../data/ledger'
import { callDurationText } from '../data/wallet-texts'
import { moneyText } from '../checkout/order-texts'

export const LEDGER_FILTERS = [
  { key: 'all', text: '全部' },
  { key: 'purchase', text: '购买' },
  { key: 'reward', text: '奖励' },
  { key: 'compensation', text: '补偿' },
  { key: 'consume', text: '消耗' },
  { key: 'expire', text: '过期' },
] as const

/** One line of either list. */
export interface LedgerRow {
  title: string
  detail: string
  amount: string
  status: string
  time: string
}

const STATUSES: Readonly<Record<string, string>> = {
  success: '成功',
  released: '已释放',
  failed: '待对账',
  pending: '待处理',
}
const ORDER_STATUSES: Readonly<Record<string, string>> = { PAID: '已支付', CANCELLED: '已取消' }
const TIME = new Intl.DateTimeFormat('zh-CN', {
  month: '2-digit',
  day: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
  hour12: false,
})

function rowTime(value: string | null | undefined): string {
  // new Date(null) would be the start of 1970, so null becomes '' and thus an invalid date.
  // Formatting an invalid date would throw, hence the check below.
  const time = new Date(value ?? '')
  return Number.isNaN(time.getTime()) ? '' : TIME.format(time)
}

export const isCallDurationEntry = ({ meta }: BatteryLedgerEntry): boolean =>
  meta?.assetType?.trim().toUpperCase() === 'CALL_DURATION'

export function ledgerRow(entry: BatteryLedgerEntry): LedgerRow {
  const row = { status: STATUSES[entry.status] ?? '处理中', time: rowTime(entry.occurredAt) }
  if (!isCallDurationEntry(entry)) {
    // `||` rather than `??`, so that a unit of mere spaces falls back as well.
    const unit = entry.meta?.unitName?.trim() || '电池'
    // An entry that took nothing names just the unit, as in 未扣聊天电池, without the amount.
    const amount = signed(entry.direction, `${entry.amount} ${unit}`, unit)
    return { ...row, title: entry.title, detail: entry.description ?? '', amount }
  }
  // An amount that can't be read gives '', which would leave a bare sign.
  const duration = callDurationText(entry.amount) || '0秒'
  const details: Readonly<Record<string, string>> = { credit: '已加入资产', debit: '已使用' }
  return {
    ...row,
    title: '通话时长',
    detail: details[entry.direction] ?? '发生变动',
    amount: signed(entry.direction, duration, duration),
  }
}

function signed(direction: string, moved: string, spared: string): string {
  if (direction === 'credit') return `+${moved}`
  // Any direction besides credit and debit reads as nothing deducted.
  return direction === 'debit' ? `-${moved}` : `未扣${spared}`
}

/** Under which the server knows what an answer was paid with; null for every other entry. */
export function sceneBillLockNo({ direction, meta }: BatteryLedgerEntry): string | null {
  const { paymentSourceType, paymentSourceId, assetType, sceneKey } = meta ?? {}
  if (direction !== 'debit' || paymentSourceType !== 'CONSUME') return null
  // Either mark is enough: the chat asset itself, or another asset spent in the chat.reply scene.
  if (assetType !== 'CHAT_COIN' && sceneKey !== 'chat.reply') return null
  // The type is checked first because startsWith exists only on strings.
  return typeof paymentSourceId === 'string' && paymentSourceId.startsWith('SCN') ? paymentSourceId : null
}

export function formatSceneBill({ total, chatCoin, rewardCoin, generalCoin }: BatterySceneBill): string {
  return `总计 ${total} 小电池 · 聊天 ${chatCoin} · 限时 ${rewardCoin} · 通用 ${generalCoin}`
}

/**
 * The time of payment goes first; an order without one shows when it was created. A missing status
 * looks up '' and reads 支付处理中.
 */
export function orderRow(order: BatteryOrder): LedgerRow {
  return {
    title: '小电池充值',
    detail: `订单号 ${order.orderNo}`,
    amount: moneyText(order.totalAmount, order.currency || 'CNY'),
    status: ORDER_STATUSES[order.status ?? ''] ?? '支付处理中',
    time: rowTime(order.paidTime || order.createTime),
  }
}

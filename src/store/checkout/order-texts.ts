/*
 * Turns an order's status, amount, time and payer into texts for display; a missing value ends in
 * a fallback text or in ''.
 */
import { displayText } from '@/platform/display/display-text'
import { BRAND_NAME } from '@/platform/operator-info'

export const ORDER_PRODUCT_NAME = `${BRAND_NAME} 电池包（AI互动次数）`

const STATUS_TEXTS: Readonly<Record<string, string>> = { PAID: '已支付', CANCELLED: '已取消' }

/**
 * A status without an entry, such as CREATED, reads 待付款, as a missing one does.
 */
export const orderStatusText = (status: string | undefined): string => STATUS_TEXTS[status ?? ''] ?? '待付款'

/** From hundredths of a currency; '' without a number. */
export function moneyText(amount: unknown, currency = 'CNY'): string {
  if (typeof amount !== 'number' || !Number.isFinite(amount)) return ''
  // 1234 becomes 12.34 here.
  return new Intl.NumberFormat('zh-CN', { style: 'currency', currency }).format(amount / 100)
}

const TIME = new Intl.DateTimeFormat('zh-CN', {
  year: 'numeric',
  month: '2-digit',
  day: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
  hour12: false,
})

export function orderTimeText(value: string | null | undefined): string {
  // A missing value becomes '', which gives an invalid date just as unreadable text does;
  // formatting one would throw.
  const time = new Date(value ?? '')
  return Number.isNaN(time.getTime()) ? '' : TIME.format(time)
}

/** Who pays, as the order's pages name them. */
export function accountName(user: { displayName?: string | null; username?: string | null } | null): string {
  // With `||` a name of mere blanks gives way to the next; `??` would keep it.
  return user?.displayName?.trim() || user?.username?.trim() || displayText('用户')
}

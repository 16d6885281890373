/**
 * Gives the texts for a coupon's status and times, with separate wording for a time that is
 * missing and one that can't be read.
 */
const STATUSES: Readonly<Record<string, string>> = {
  NOT_YET_ACTIVE: '尚未生效',
  AVAILABLE: '可使用',
  RESERVED: '订单已占用',
  USED: '已使用',
  EXPIRED: '已过期',
  VOIDED: '已作废',
  REFUND_HELD: '退款处理中',
}

export const couponStatusText = (status: string): string => STATUSES[status] ?? '状态待核实'

/**
 * With h23 the hour after midnight prints as 00.
 */
const TIME = new Intl.DateTimeFormat('zh-CN', {
  year: 'numeric',
  month: '2-digit',
  day: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
  hourCycle: 'h23',
})

export function formatCouponTime(value: string | null | undefined): string {
  if (!value) return '以使用规则为准'
  const time = new Date(value)
  return Number.isNaN(time.getTime()) ? '时间待确认' : TIME.format(time)
}

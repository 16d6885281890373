/**
 * Turns the source and the creation time of a notice into the short labels of the inbox, with the
 * product name for a source that isn't in the map.
 */
const SOURCE_LABELS = new Map([
  ['wechat', '聊天'],
  ['veridezi', '论坛'],
  ['character_moment', '此刻'],
  ['friendcircle', '朋友圈'],
  ['post_link_reward', '发帖奖励'],
  ['feedback', '反馈'],
])
const PRODUCT_NAME = 'Velmora'

const clock = new Intl.DateTimeFormat('zh-CN', { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' })
const day = new Intl.DateTimeFormat('zh-CN', { month: 'short', day: 'numeric' })

export function inboxSourceLabel(source: string): string {
  return SOURCE_LABELS.get(source) ?? PRODUCT_NAME
}

/** The time of today's notices, the day of older ones. */
export function inboxTimeLabel(createdAt: string, now = new Date()): string {
  const at = new Date(createdAt)
  // `format` throws a RangeError for an invalid date, so such a notice gets an empty label.
  if (Number.isNaN(at.getTime())) return ''
  // Local calendar days are compared, not hours: at 00:01 a notice from 23:59 already shows its
  // day.
  return (at.toDateString() === now.toDateString() ? clock : day).format(at)
}

import { createBackendEvent } from '../backend-event'
import { unreadMessagesOf } from '../chat/unread'
import type { Backend } from '../context'
import { noticesOf } from './notices'

/** A domain whose app or settings entry shows a number says here which, by scope ("shell.app.tarvo"). */
const badgesAsked = createBackendEvent<[userId: string], Record<string, number>>()
export const onBadgesAsked = badgesAsked.on

/** Unread counts of the phone's icons, as true as the data behind them. */
export function summaryOf(backend: Backend, userId: string) {
  const updatedAt = new Date().toISOString()
  const counts = Object.assign(
    { 'shell.app.wechat': unreadMessagesOf(backend, userId) },
    ...badgesAsked.emit(backend, userId),
  ) as Record<string, number>
  return {
    unreadCount: noticesOf(backend, userId).filter(({ readAt }) => !readAt).length,
    badges: Object.entries(counts).map(([scope, value]) => ({ scope, value, updatedAt })),
    iosHomeBadgeCount: Object.values(counts).reduce((sum, value) => sum + value, 0),
  }
}

export function announceSummary(backend: Backend, userId: string): void {
  backend.hub.push(userId, { type: 'engagement.summary', ...summaryOf(backend, userId) })
}

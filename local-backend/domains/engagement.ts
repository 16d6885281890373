import type { Backend, CreateDomain } from '../context'
import { unreadMessagesOf } from '../chat/unread'

/** Unread counts of the phone's icons, as true as the data behind them. */
export function summaryOf(backend: Backend, userId: string) {
  const updatedAt = new Date().toISOString()
  const chat = unreadMessagesOf(backend, userId)
  return {
    unreadCount: 0,
    badges: [{ scope: 'shell.app.wechat', value: chat, updatedAt }],
    iosHomeBadgeCount: chat,
  }
}

export function announceSummary(backend: Backend, userId: string): void {
  backend.hub.push(userId, { type: 'engagement.summary', ...summaryOf(backend, userId) })
}

export const engagement: CreateDomain = (backend) => ({
  routes(app) {
    app.get('/v1/engagement/summary', (context) =>
      context.json(summaryOf(backend, context.get('session').userId)),
    )
  },
  connected: (userId) => announceSummary(backend, userId),
})

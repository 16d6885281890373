import { randomUUID } from 'node:crypto'
import { inboxOf } from '../chat/records'
import type { Backend } from '../context'

export interface NewNotice {
  /** The app that has the news, by the name that the client knows. */
  source: string
  category: string
  title: string
  body: string
  imageUrl?: string | null
  /** The page that it leads to. */
  target: string
  params?: Record<string, unknown>
  data?: Record<string, unknown>
  /** Later news of the same thread take the place of unread ones. */
  thread?: string
  /** The chat that it is about; read with it. */
  chat?: { account: string; conversationLocalId: string }
}

export interface Notice extends NewNotice {
  id: string
  /** Rising; the newest notice has the highest. */
  order: number
  createdAt: string
  readAt: string | null
}

const LIMIT = 500

const noticesIn = (backend: Backend) =>
  backend.state.slice<{ lastOrder: number; byUser: Record<string, Notice[]> }>('notices', () => ({
    lastOrder: 0,
    byUser: {},
  }))

/** Newest first. */
export function noticesOf(backend: Backend, userId: string): Notice[] {
  const notices = (noticesIn(backend).byUser[userId] ??= [])
  for (const notice of notices) {
    const { readAt, chat } = notice
    if (!readAt && chat && !inboxOf(backend, chat.account, chat.conversationLocalId).unread) markRead(notice)
  }
  return notices
}

export function markRead(notice: Notice): void {
  notice.readAt ??= new Date().toISOString()
}

export function keepNotices(backend: Backend, userId: string, keeps: (notice: Notice) => boolean): void {
  noticesIn(backend).byUser[userId] = noticesOf(backend, userId).filter(keeps)
  backend.state.changed()
}

export function forgetNotices(backend: Backend, userId: string): void {
  delete noticesIn(backend).byUser[userId]
  backend.state.changed()
}

export function addNotice(backend: Backend, userId: string, given: NewNotice): Notice {
  const slice = noticesIn(backend)
  const kept = noticesOf(backend, userId)
  const former = given.thread
    ? kept.find(({ thread, readAt }) => thread === given.thread && !readAt)
    : undefined
  const notice: Notice = {
    ...given,
    // A phone may still show the former one, which then leads to the newest news.
    id: former?.id ?? randomUUID(),
    order: ++slice.lastOrder,
    createdAt: new Date().toISOString(),
    readAt: null,
  }
  slice.byUser[userId] = [notice, ...kept.filter((each) => each !== former)].slice(0, LIMIT)
  backend.state.changed()
  return notice
}

/** As the client reads it. */
export function noticeRecord(notice: Notice): Record<string, unknown> {
  const {
    id,
    source,
    category,
    title,
    body,
    imageUrl = null,
    target,
    params = {},
    createdAt,
    readAt,
  } = notice
  const action = { type: 'corvane.navigate', target, params }
  return { id, source, category, title, body, imageUrl, createdAt, readAt, action }
}

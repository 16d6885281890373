/*
 * Fetches and changes the user's notices through engagementRequest, so a refused request rejects
 * the promise that the caller holds. Lists come page by page: the nextCursor of one answer is the
 * cursor for the following call. Notices are rebuilt field by field, which drops whatever the type
 * doesn't name.
 */
import { textOf } from '@/platform/read-values'
import { engagementRequest } from './engagement-request'
import type { NotificationAction } from './notification-action'

/** A notice that the server keeps for the user. */
export interface EngagementNotification {
  id: string
  source: string
  category: string
  title: string
  body: string
  imageUrl: string | null
  iconUrl: string | null
  /** Null while unread. */
  readAt: string | null
  createdAt: string
  action: NotificationAction | null
}

export interface NotificationPage {
  items: EngagementNotification[]
  /**
   * Null when the answer names no further page.
   */
  nextCursor: string | null
}

interface NotificationQuery {
  cursor?: string | null
  limit?: number
  unreadOnly?: boolean
  category?: string
}

function readNotification(value: unknown): EngagementNotification {
  // Object() makes an empty object of a null entry, so reading its fields doesn't throw; its id
  // then becomes ''.
  const raw = Object(value) as Record<keyof EngagementNotification, unknown>
  // typeof says 'object' for null too, so a null action passes through as it is, while an absent
  // or textual one is turned into null.
  const { action } = raw
  return {
    id: String(raw.id ?? ''),
    source: textOf(raw.source),
    category: textOf(raw.category),
    title: textOf(raw.title),
    body: textOf(raw.body),
    imageUrl: textOf(raw.imageUrl) || null,
    iconUrl: textOf(raw.iconUrl) || null,
    readAt: textOf(raw.readAt) || null,
    createdAt: textOf(raw.createdAt),
    action: typeof action === 'object' ? action : null,
  }
}

export async function fetchNotifications({
  cursor,
  limit = 20,
  unreadOnly = false,
  category,
}: NotificationQuery = {}): Promise<NotificationPage> {
  // With no arguments the query is just limit=20. An empty cursor or category is left out like a
  // missing one, and unreadOnly is sent only when it is true.
  const query = new URLSearchParams()
  if (cursor) query.set('cursor', cursor)
  query.set('limit', String(limit))
  if (unreadOnly) query.set('unreadOnly', 'true')
  if (category) query.set('category', category)
  const page = await engagementRequest<{ items?: unknown; nextCursor?: unknown }>(
    'GET',
    `notifications?${query}`,
  )
  // An answer without a list counts as an empty page, not as a failure.
  return {
    items: Array.isArray(page.items) ? page.items.map(readNotification) : [],
    nextCursor: textOf(page.nextCursor) || null,
  }
}

/**
 * The encoding keeps an id within one segment of the path: a/b becomes notifications/a%2Fb.
 */
const pathOf = (id: string): string => `notifications/${encodeURIComponent(id)}`

export async function fetchNotification(id: string): Promise<EngagementNotification> {
  return readNotification(await engagementRequest('GET', pathOf(id)))
}

export async function markRead(id: string): Promise<void> {
  await engagementRequest('PATCH', `${pathOf(id)}/read`)
}

export async function deleteNotification(id: string): Promise<void> {
  await engagementRequest('DELETE', pathOf(id))
}

export async function clearRead(): Promise<void> {
  await engagementRequest('POST', 'notifications/clear-read')
}

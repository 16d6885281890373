import { isDictionary } from '@/platform/read-values'
import { LocalStorageAdapter } from '@/platform/storage'
import { isOlderRevision, unreadFrom } from './conversation-unread'
import { cachedConversationRow } from './rules/cached-conversation-row'
import type { ConversationSummary } from './rules/conversation-summary'
import { digitText } from './rules/digit-text'

const VERSION = 6
const MAX_ROWS = 50
const MAX_AGE_MS = 86_400_000

interface ConfirmedUnread {
  revision: string
  unread: number
}

const storage = new LocalStorageAdapter()

/** What the chat room has read, by list and conversation: a list loaded before that must not undo it. */
const confirmedReads = new Map<string, Map<string, ConfirmedUnread>>()

/** The first rows of the last visit, so that the list is there before the server answers. */
export function readConversationListCache(userId: string, virtualAccountId: string): ConversationSummary[] {
  const key = cacheKey(userId, virtualAccountId)
  if (!key) return []
  try {
    const record = storage.getItem(key)
    if (!record) return []
    const rows = rowsFrom(record)
    if (!rows) storage.removeItem(key)
    return rows ?? []
  } catch {
    // Without storage the list starts empty.
    return []
  }
}

export function writeConversationListCache(
  userId: string,
  virtualAccountId: string,
  rows: readonly ConversationSummary[],
): void {
  const key = cacheKey(userId, virtualAccountId)
  if (!key) return
  const reads = confirmedReads.get(key)
  const items = rows.slice(0, MAX_ROWS).flatMap((row) => {
    const read = reads?.get(row.conversationLocalId)
    const isCovered = read && !isOlderRevision(read.revision, row.inboxRevision)
    return cachedConversationRow(isCovered ? { ...row, unreadCount: read.unread } : row) ?? []
  })
  try {
    storage.setItem(key, JSON.stringify({ version: VERSION, createdAt: Date.now(), items }))
  } catch {
    // A full store: the next visit waits for the server.
  }
}

/** Takes over what the chat room has read since the list was cached. */
export function updateCachedConversationUnread(
  userId: string,
  virtualAccountId: string,
  conversationLocalId: string,
  unreadCount: number,
  inboxRevision: string,
): void {
  const key = cacheKey(userId, virtualAccountId)
  const id = conversationLocalId.trim()
  const revision = digitText(inboxRevision)
  if (!key || !id || revision === null) return
  const rows = readConversationListCache(userId, virtualAccountId)
  const cached = rows.find((row) => row.conversationLocalId === id)
  const reads = confirmedReads.get(key) ?? new Map<string, ConfirmedUnread>()
  if (
    isOlderRevision(revision, cached?.inboxRevision) ||
    isOlderRevision(revision, reads.get(id)?.revision)
  ) {
    return
  }
  const unread = unreadFrom(unreadCount)
  confirmedReads.set(key, reads.set(id, { revision, unread }))
  if (!cached) return
  const updated = { ...cached, unreadCount: unread, inboxRevision: revision }
  writeConversationListCache(
    userId,
    virtualAccountId,
    rows.map((row) => (row === cached ? updated : row)),
  )
}

function cacheKey(userId: string, virtualAccountId: string): string | null {
  const [user, account] = [userId.trim(), virtualAccountId.trim()]
  return user && account ? `cw:wechat:conv-list-cache:${user}:${account}` : null
}

/** Null for a record that is of no use any more. */
function rowsFrom(record: string): ConversationSummary[] | null {
  const cache = parsed(record)
  if (!isDictionary(cache) || cache.version !== VERSION || !Array.isArray(cache.items)) return null
  if (typeof cache.createdAt !== 'number' || Date.now() - cache.createdAt > MAX_AGE_MS) return null
  return cache.items.flatMap((item) => cachedConversationRow(item) ?? [])
}

function parsed(json: string): unknown {
  try {
    return JSON.parse(json)
  } catch {
    return null
  }
}

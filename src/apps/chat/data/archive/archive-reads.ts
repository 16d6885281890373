/*
 * Reads conversations back out of the key-value store, where a conversation has one tail record
 * with its last messages, one page-info record and one row per message. A snapshot combines the
 * tail with the page info, while the full listing goes over the rows. Stored values come back as
 * unknown, so their shape is tested before they count as messages. Snapshots also tell the scope
 * which objects came from the archive, so that the writer can pass over them.
 */
import { isDictionary } from '@/platform/read-values'
import type { ChatMessagePageInfo } from '../api/message-pages'
import type { ChatMessage } from '../rules/chat-message'
import { compareChatMessages } from '../rules/message-order'
import { oldestPosition } from '../stored-messages'
import { noteFromArchive, withoutTombstoned } from './archive-marks'
import { archivable, archiveScope, type ArchiveScope } from './archive-scope'
import { getChatArchiveStore } from './kv-database'
import type { ArchiveRecord } from './kv-store'

export interface ArchivedSnapshot {
  messages: ChatMessage[]
  pageInfo: ChatMessagePageInfo
}

export async function hasArchivedPage(
  userId: string,
  vaId: string,
  conversationLocalId: string,
): Promise<boolean> {
  const scope = archiveScope(userId, vaId, conversationLocalId)
  if (!scope) return false
  return (await (await getChatArchiveStore()).get(scope.pageInfoKey)) !== undefined
}

/** The last messages of a conversation, as they were when it was last seen. */
export async function readArchivedSnapshot(
  userId: string,
  vaId: string,
  conversationLocalId: string,
): Promise<ArchivedSnapshot | null> {
  const scope = archiveScope(userId, vaId, conversationLocalId)
  if (!scope || scope.clearing) return null
  const store = await getChatArchiveStore()
  const [messages, info] = await Promise.all([readTail(scope), store.get(scope.pageInfoKey)])
  // Asked again because a clear can begin during the reads, and what they return then dates from
  // before it.
  if (!messages || scope.clearing) return null
  // Marks these very objects, so showing them again causes no write; a changed copy is another
  // object and is written.
  noteFromArchive(scope, messages)
  return {
    messages,
    pageInfo: {
      hasMoreOlder: isDictionary(info) && info.hasMoreOlder === true,
      oldestCursor: oldestPosition(messages),
    },
  }
}

export async function readArchivedTail(
  userId: string,
  vaId: string,
  conversationLocalId: string,
): Promise<ChatMessage[] | null> {
  const scope = archiveScope(userId, vaId, conversationLocalId)
  return scope && readTail(scope)
}

/** Every message of the conversation that is archived. */
export async function listArchivedMessages(
  userId: string,
  vaId: string,
  conversationLocalId: string,
): Promise<ChatMessage[]> {
  const scope = archiveScope(userId, vaId, conversationLocalId)
  if (!scope) return []
  return messagesOf(await (await getChatArchiveStore()).listPrefix(scope.rowPrefix))
}

/** Sorted; null when no newest page was ever committed. */
export async function readTail(scope: ArchiveScope): Promise<ChatMessage[] | null> {
  const tail = await (await getChatArchiveStore()).get(scope.tailKey)
  // A stored empty list passes and gives [], which callers must tell apart from null: persist lets
  // messages join an empty tail but leaves a missing one alone.
  if (!isDictionary(tail) || !Array.isArray(tail.messages)) return null
  return withoutTombstoned(archivable(tail.messages.filter(isMessage))).sort(compareChatMessages)
}

export function messagesOf(records: readonly ArchiveRecord[]): ChatMessage[] {
  return records
    .map(({ value }) => value)
    .filter(isMessage)
    .sort(compareChatMessages)
}

function isMessage(value: unknown): value is ChatMessage {
  // Only the id is tested; the other fields are taken as they were stored.
  return isDictionary(value) && typeof value.id === 'string'
}

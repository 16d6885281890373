/*
 * Maintains the two records that a conversation opens from: its tail and its page info. Committing
 * a newest page reads the stored rows from the page's first message on, sorts them into kept and
 * deleted ones, and writes the deletions together with the new tail in one change. The page's own
 * messages get no rows here; those come from the writer. Queued writes compare the scope's
 * generation with the one they began under, so a clear in between stops them.
 */
import type { ChatMessagePageInfo } from '../api/message-pages'
import type { ChatMessage } from '../rules/chat-message'
import { compareChatMessages } from '../rules/message-order'
import { arrivedAfter, archiveWriteMark, queueArchiveWrite, withoutTombstoned } from './archive-marks'
import { messagesOf } from './archive-reads'
import { archivable, archiveScope, rowKey, type ArchiveScope } from './archive-scope'
import { getChatArchiveStore } from './kv-database'
import type { ArchiveChange, ArchiveRecord } from './kv-store'

const TAIL_LENGTH = 100

/** The record that lets a conversation open at once: its last messages. */
export function tailRecord(scope: ArchiveScope, messages: readonly ChatMessage[]): ArchiveRecord {
  return { key: scope.tailKey, value: { messages: lastMessages(messages) } }
}

/**
 * Sorting has to come before the cut, as the slice takes the newest from the end: of messages 1 to
 * 150 it leaves 51 to 150.
 */
function lastMessages(messages: readonly ChatMessage[]): ChatMessage[] {
  return withoutTombstoned(archivable(messages)).sort(compareChatMessages).slice(-TAIL_LENGTH)
}

export async function writeArchivedTail(
  userId: string,
  vaId: string,
  conversationLocalId: string,
  messages: readonly ChatMessage[],
): Promise<void> {
  const scope = archiveScope(userId, vaId, conversationLocalId)
  if (scope) await (await getChatArchiveStore()).change([tailRecord(scope, messages)])
}

export async function saveArchivedPageInfo(
  userId: string,
  vaId: string,
  conversationLocalId: string,
  { hasMoreOlder, oldestCursor }: ChatMessagePageInfo,
): Promise<void> {
  const scope = archiveScope(userId, vaId, conversationLocalId)
  if (!scope) return
  // Read before queuing, so a clear that comes while this write waits its turn is noticed.
  const { generation } = scope
  await queueArchiveWrite(async () => {
    const store = await getChatArchiveStore()
    if (scope.generation === generation) await store.put(scope.pageInfoKey, { hasMoreOlder, oldestCursor })
  })
}

/**
 * Makes a newest page of the server the conversation's tail. Rows from its span on that it lacks go, unless
 * they arrived after the mark, while it was being fetched.
 */
export async function commitArchivedTail(
  userId: string,
  vaId: string,
  conversationLocalId: string,
  pageMessages: readonly ChatMessage[],
  mark: number = archiveWriteMark(),
): Promise<void> {
  const scope = archiveScope(userId, vaId, conversationLocalId)
  if (!scope) return
  const { generation } = scope
  // The span of the page starts at the first message left after the cut to 100, so older rows stay
  // untouched even if the page was longer.
  const page = lastMessages(pageMessages)
  await queueArchiveWrite(async () => {
    const store = await getChatArchiveStore()
    if (scope.generation !== generation) return
    const rows = await rowsFrom(scope, page[0])
    // Reading the rows took time too. Settling them after a clear would put deletion marks into
    // the fresh set.
    if (scope.generation !== generation) return

    const { kept, deletions } = settleRows(scope, rows, page, mark)
    await store.change([...deletions, tailRecord(scope, [...page, ...kept])])
    // A committed page, even an empty one, makes the conversation readable again, unless a clear
    // began during the write.
    if (scope.generation === generation) scope.clearing = false
  })
}

async function rowsFrom(scope: ArchiveScope, first: ChatMessage | undefined): Promise<ChatMessage[]> {
  const store = await getChatArchiveStore()
  const { rowPrefix, conversationLocalId } = scope
  // With an empty page, or a first message without a time, there is no start to search from, so
  // all rows are compared.
  if (!first?.createdAt) return messagesOf(await store.listPrefix(rowPrefix))
  const rows = messagesOf(await store.listSince(rowPrefix, conversationLocalId, first.createdAt))
  // The store may return slightly older rows; without this filter they would be deleted as lacking
  // from the page.
  return rows.filter((row) => compareChatMessages(row, first) >= 0)
}

function settleRows(
  scope: ArchiveScope,
  rows: readonly ChatMessage[],
  page: readonly ChatMessage[],
  mark: number,
): { kept: ChatMessage[]; deletions: ArchiveChange[] } {
  const inPage = new Set(page.map(({ id }) => id))
  // The server has these messages again, so an earlier mark must not keep them from being written.
  for (const id of inPage) scope.deletionMarks.delete(id)
  const kept: ChatMessage[] = []
  const deletions: ArchiveChange[] = []
  for (const row of rows) {
    if (inPage.has(row.id)) continue
    // For a page of 3 and 5 over rows 3 to 7, where only 7 came after the mark, 4 and 6 are
    // deleted and 7 is kept for the tail.
    if (arrivedAfter(scope, row.id, mark)) {
      scope.deletionMarks.delete(row.id)
      kept.push(row)
    } else {
      // The mark outlasts the deletion: a list still holding this message can't write its row
      // again.
      scope.deletionMarks.add(row.id)
      deletions.push({ key: rowKey(scope, row.id) })
    }
  }
  return { kept, deletions }
}

import { buryMessages, queueArchiveWrite } from './archive-marks'
import { readTail } from './archive-reads'
import { archiveScope, rowKey, scopesOf, userPrefixes } from './archive-scope'
import { tailRecord } from './archive-tail'
import { cancelPersist, getArchiveOwner } from './archive-writer'
import { getChatArchiveStore } from './kv-database'

/** Nothing of the conversation can be read from now on, until a newest page has been committed again. */
export async function clearConversationArchive(
  userId: string,
  vaId: string,
  conversationLocalId: string,
): Promise<void> {
  const scope = archiveScope(userId, vaId, conversationLocalId)
  if (!scope) return
  cancelPersist(scope)
  scope.clearing = true
  scope.generation += 1
  scope.deletionMarks = new Set()
  scope.arrivals = new Map()
  scope.archived = new WeakSet()
  await queueArchiveWrite(async () => {
    const store = await getChatArchiveStore()
    // The tail first: it is what the next start of the app would show.
    await store.change([{ key: scope.tailKey }, { key: scope.pageInfoKey }])
    await store.deletePrefix(scope.rowPrefix)
  })
}

/** For a user who is gone: all chats of all their personas. */
export async function eraseArchiveOf(userId: string): Promise<void> {
  for (const scope of scopesOf(userId)) {
    cancelPersist(scope)
    scope.clearing = true
    scope.generation += 1
  }
  await queueArchiveWrite(async () => {
    const store = await getChatArchiveStore()
    for (const prefix of userPrefixes(userId)) await store.deletePrefix(prefix)
  })
}

export async function clearConversationArchiveForOwner(conversationLocalId: string): Promise<void> {
  const owner = getArchiveOwner()
  if (owner) await clearConversationArchive(owner.userId, owner.vaId, conversationLocalId)
}

/** Removes messages of this owner, or of the current one; they aren't written again in this run, whoever still has them. */
export async function removeArchivedMessages(
  conversationLocalId: string,
  messageIds: readonly string[],
  owner = getArchiveOwner(),
): Promise<void> {
  const scope = owner && archiveScope(owner.userId, owner.vaId, conversationLocalId)
  const ids = messageIds.filter(Boolean)
  if (!scope || !ids.length) return
  buryMessages(ids)
  for (const id of ids) scope.arrivals.delete(id)
  await queueArchiveWrite(async () => {
    const store = await getChatArchiveStore()
    for (const id of ids) scope.deletionMarks.delete(id)
    const tail = await readTail(scope)
    await store.change([
      ...ids.map((id) => ({ key: rowKey(scope, id) })),
      ...(tail ? [tailRecord(scope, tail)] : []),
    ])
  })
}

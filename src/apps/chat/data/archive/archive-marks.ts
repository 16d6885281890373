import type { ChatMessage } from '../rules/chat-message'
import { archivable, archiveScope, type ArchiveScope } from './archive-scope'

const tombstones = new Set<string>()
let arrivals = 0
let tailFetches = 0
let chain: Promise<unknown> = Promise.resolve()

/** Writes that read first run one after the other; a failure reaches only its own caller. */
export function queueArchiveWrite<T>(write: () => Promise<T>): Promise<T> {
  const run = chain.then(write, write)
  chain = run
  return run
}

/** Taken when a fetch of the newest page begins, for `isArchivedAfterMark`. */
export function archiveWriteMark(): number {
  return arrivals
}

/**
 * Whether the message first came in after the mark, while that fetch was under way. It counts from its
 * arrival in the store, not from the write that follows, or a page in between would take it away.
 */
export function isArchivedAfterMark(
  userId: string,
  vaId: string,
  conversationLocalId: string,
  messageId: string,
  mark: number,
): boolean {
  const scope = archiveScope(userId, vaId, conversationLocalId)
  return scope !== null && arrivedAfter(scope, messageId, mark)
}

export function arrivedAfter(scope: ArchiveScope, messageId: string, mark: number): boolean {
  return (scope.arrivals.get(messageId) ?? 0) > mark
}

export function noteArrivals(scope: ArchiveScope, messages: readonly ChatMessage[]): void {
  for (const { id } of archivable(messages)) {
    if (!scope.arrivals.has(id)) scope.arrivals.set(id, ++arrivals)
  }
}

/** What comes out of the archive needs no writing and didn't arrive just now. */
export function noteFromArchive(scope: ArchiveScope, messages: readonly ChatMessage[]): void {
  for (const message of messages) {
    scope.archived.add(message)
    if (!scope.arrivals.has(message.id)) scope.arrivals.set(message.id, 0)
  }
}

/** Orders the fetches of newest pages: 1, 2, 3 ... */
export function nextTailFetchSerial(): number {
  return ++tailFetches
}

export function buryMessages(messageIds: readonly string[]): void {
  for (const id of messageIds) tombstones.add(id)
}

/** Without the messages that were removed in this run. */
export function withoutTombstoned(messages: readonly ChatMessage[]): ChatMessage[] {
  return messages.filter(({ id }) => !tombstones.has(id))
}

/** Messages that may be written: neither removed nor missing from a newer page. */
export function withoutRemoved(scope: ArchiveScope, messages: readonly ChatMessage[]): ChatMessage[] {
  return withoutTombstoned(messages).filter(({ id }) => !scope.deletionMarks.has(id))
}

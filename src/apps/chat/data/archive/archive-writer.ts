/*
 * Follows the chat store and saves changed message lists after a short delay. Each change notes
 * arrivals at once and restarts the timer of its conversation, so a burst of changes ends in one
 * write of the latest list. That write goes through the shared archive queue, skips objects
 * already archived, and adds rows and, where it applies, an updated tail in one change. It deletes
 * nothing: a message missing from a list keeps its row.
 */
import type { ArchiveOwner } from '../archive-owner'
import type { ChatState, ChatStore } from '../chat-state'
import type { ChatMessage } from '../rules/chat-message'
import { compareChatMessages } from '../rules/message-order'
import { noteArrivals, queueArchiveWrite, withoutRemoved } from './archive-marks'
import { readTail } from './archive-reads'
import { archivable, archiveScope, rowKey, type ArchiveScope } from './archive-scope'
import { tailRecord } from './archive-tail'
import { getChatArchiveStore } from './kv-database'

const PERSIST_DELAY_MS = 40

let findOwner: () => ArchiveOwner | null = () => null
/**
 * Counts nested pauses; writing goes on only at exactly 0.
 */
let pauses = 0
const pendingPersists = new Map<ArchiveScope, ReturnType<typeof setTimeout>>()

export function setArchiveOwnerProvider(provider: () => ArchiveOwner | null): void {
  findOwner = provider
}

export function getArchiveOwner(): ArchiveOwner | null {
  return findOwner()
}

/** What changes in the store until the matching resume isn't written. */
export function pauseArchiveWrites(): void {
  pauses += 1
}

export function resumeArchiveWrites(): void {
  // Stops at 0, since a surplus resume would otherwise leave -1, which counts as paused.
  pauses = Math.max(0, pauses - 1)
}

/** Writes every conversation behind the store; a changed one is known by its new list object. */
export function bindArchiveWriter(store: Pick<ChatStore, 'subscribe'>): void {
  let known: ChatState['messages'] = {}
  store.subscribe(({ messages }) => {
    const former = known
    // Updated during a pause as well, so a list changed then isn't taken for a new change after
    // the resume.
    known = messages
    const changed = Object.entries(messages).filter(([id, list]) => list !== former[id])
    const owner = changed.length && !pauses ? findOwner() : null
    if (!owner) return
    for (const [conversationLocalId, list] of changed) {
      const scope = archiveScope(owner.userId, owner.vaId, conversationLocalId)
      if (scope) schedulePersist(scope, list)
    }
  })
}

export function cancelPersist(scope: ArchiveScope): void {
  clearTimeout(pendingPersists.get(scope))
  pendingPersists.delete(scope)
}

function schedulePersist(scope: ArchiveScope, messages: readonly ChatMessage[]): void {
  cancelPersist(scope)
  // Must happen before the delay: a fetch that began earlier has to see these messages as newer
  // than its mark although no row exists yet.
  noteArrivals(scope, messages)
  const { generation } = scope
  const timer = setTimeout(() => {
    pendingPersists.delete(scope)
    queueArchiveWrite(() => persist(scope, messages, generation)).catch((error: unknown) =>
      console.warn('[chat-archive] messages not saved:', error),
    )
  }, PERSIST_DELAY_MS)
  pendingPersists.set(scope, timer)
}

/** A clear that comes in between has its own purge queued behind this, so it's enough to stop. */
async function persist(
  scope: ArchiveScope,
  messages: readonly ChatMessage[],
  generation: number,
): Promise<void> {
  // Held from the start because a clear swaps in a new set. Copies marked after that land in the
  // old one, and so don't pass for archived once the purge has taken their rows.
  const { archived } = scope
  const changed = archivable(messages).filter((message) => !archived.has(message))
  if (!changed.length || scope.generation !== generation) return
  const store = await getChatArchiveStore()
  // During a clearing only rows are written; the tail has to come from a committed page.
  const tail = scope.clearing ? null : await readTail(scope)
  if (scope.generation !== generation) return

  const rows = withoutRemoved(scope, changed)
  // Older messages, such as those of an earlier page, get a row but don't enter the tail, which
  // would otherwise no longer be an unbroken run of the newest.
  const additions = tail ? rows.filter((message) => belongsToTail(tail, message)) : []
  await store.change([
    ...rows.map((message) => ({ key: rowKey(scope, message.id), value: message })),
    ...(tail && additions.length ? [tailRecord(scope, withCopies(tail, additions))] : []),
  ])
  // Only after the change succeeded, so messages of a failed write are tried again with the next
  // list.
  for (const message of rows) archived.add(message)
}

/** It is in there already, or newer than everything that is. */
function belongsToTail(tail: readonly ChatMessage[], message: ChatMessage): boolean {
  const last = tail.at(-1)
  return !last || compareChatMessages(message, last) > 0 || tail.some(({ id }) => id === message.id)
}

function withCopies(tail: readonly ChatMessage[], copies: readonly ChatMessage[]): ChatMessage[] {
  // A later copy replaces the earlier one under the same id; tailRecord puts the result in order.
  return [...new Map([...tail, ...copies].map((message) => [message.id, message])).values()]
}

/*
 * Sends read marks with at most one request under way per account and conversation. A call either
 * joins the pending read or starts a loop, which repeats the request until the cursor it sent is
 * still the furthest one seen; the answer then becomes a confirmed count and a patched row.
 * Pending reads, confirmed orders, confirmed counts and unsent reads live on the chat, under one
 * key made from account and conversation. Message orders tell which cursor is further, inbox
 * revisions which count is newer.
 */
import { callOutcome } from '@/platform/call-outcome'
import type { ConversationReadResult } from '../api/reads-and-deletes'
import { conversationRow, patchConversationRow } from '../conversation-rows'
import { conversationReadKey, isOlderRevision, unreadFrom } from '../conversation-unread'
import { digitText } from '../rules/digit-text'
import { compareMessageOrder } from '../rules/message-order'
import type {
  ChatContext,
  ConfirmedConversationRead,
  Deferred,
  PendingConversationRead,
  ReadCursor,
} from './context'
import { refreshConversations } from './conversation-list'

type Cursor = Partial<ReadCursor> | null | undefined

/** Tells the server how far the open conversation has been seen. */
export function markCurrentConversationAsRead(
  chat: ChatContext,
  cursor?: Cursor,
): Promise<ConfirmedConversationRead | null> {
  return markConversationRead(chat, chat.store.getState().activeConversationId ?? '', cursor)
}

/**
 * One request at a time: what has been seen meanwhile goes into the next, and everyone waits for the last.
 * Null when there was nothing to send or nothing came of it.
 */
export function markConversationRead(
  chat: ChatContext,
  conversationLocalId: string,
  cursor?: Cursor,
): Promise<ConfirmedConversationRead | null> {
  const id = conversationLocalId.trim()
  // Taken once here and passed along, so a read stays with its account even if the list switches
  // while it is under way.
  const owner = chat.store.getState().conversationsVirtualAccountId?.trim()
  if (!id || !owner) return Promise.resolve(null)
  return sendRead(chat, owner, id, {
    messageId: cursor?.messageId?.trim() ?? '',
    at: cursor?.at ?? '',
    order: digitText(cursor?.order?.trim()) ?? '',
  })
}

/** The line is back: the server hears of what was read without one, also in chats that have been left since. */
export function resendReads(chat: ChatContext): void {
  const unsent = [...chat.unsentReads.values()]
  // Cleared before sending; a read that fails without an answer again is entered anew by the loop.
  chat.unsentReads.clear()
  for (const { userId, virtualAccountId, conversationLocalId, cursor } of unsent) {
    // Reads kept for a different user are dropped here, since the map is already empty.
    if (userId === chat.signal.userId)
      sendRead(chat, virtualAccountId, conversationLocalId, cursor).catch(() => undefined)
  }
}

function sendRead(
  chat: ChatContext,
  owner: string,
  id: string,
  next: ReadCursor,
): Promise<ConfirmedConversationRead | null> {
  const key = conversationReadKey(owner, id)
  const pending = chat.pendingConversationReads.get(key)
  if (pending) {
    // Replacing the object is what tells the running loop that its request is outdated. A cursor
    // that is not further just shares the promise.
    if (isFurther(next, pending.latest)) pending.latest = next
    return pending.promise
  }
  const confirmedOrder = chat.confirmedReadOrders.get(key)
  // Only two known orders can hold a read back: with 12 confirmed, 9 and 12 give null and 13 is
  // sent. A cursor without an order always goes out.
  if (next.order && confirmedOrder && compareMessageOrder(next.order, confirmedOrder) <= 0) {
    return Promise.resolve(null)
  }
  const read = { ...deferred<ConfirmedConversationRead | null>(), latest: next, settled: false }
  // Must be in the map before the loop starts: if the request threw at once, the loop would delete
  // the entry first, and a settled read would then stay behind for later calls to join.
  chat.pendingConversationReads.set(key, read)
  void pumpReads(chat, owner, id, read)
  return read.promise
}

export function clearActiveConversation({ store }: ChatContext): void {
  if (store.getState().activeConversationId !== null) store.update({ activeConversationId: null })
}

/**
 * With 10 as the latest, 12 is further; with 12 as the latest, 11 is not. A cursor without a
 * message or an order never replaces another, while one with both replaces a latest that has no
 * order.
 */
function isFurther(next: ReadCursor, latest: ReadCursor): boolean {
  if (!next.messageId || next.messageId === latest.messageId || !next.order) return false
  return !latest.order || compareMessageOrder(next.order, latest.order) > 0
}

async function pumpReads(
  chat: ChatContext,
  owner: string,
  conversationLocalId: string,
  read: PendingConversationRead,
): Promise<void> {
  const { api, signal, pendingConversationReads } = chat
  const key = conversationReadKey(owner, conversationLocalId)
  // The entry goes before the promise settles, so whoever reacts to the result by marking again
  // starts a new read instead of joining a finished one.
  const finish = (settle: () => void) => {
    read.settled = true
    pendingConversationReads.delete(key)
    settle()
  }
  while (!read.settled) {
    const sent = read.latest
    const isOutdated = () => read.latest !== sent
    try {
      const answer = await api.markConversationNotificationsRead(
        signal.userId,
        conversationLocalId,
        owner,
        sent.messageId || undefined,
      )
      // The further cursor still has to be sent, so this answer is dropped without touching the
      // row.
      if (isOutdated()) continue
      const result = applyRead(chat, owner, conversationLocalId, answer)
      // Confirmed only when the answer was accepted; otherwise the same cursor could not be sent
      // again.
      if (result && sent.order) confirmOrder(chat, key, sent.order)
      finish(() => read.resolve(result))
    } catch (error) {
      // A failure counts only for the latest cursor. An outdated one is passed over and the next
      // round tries the newer cursor.
      if (isOutdated()) continue
      // Without a message it would take in what nobody has seen.
      if (sent.messageId && callOutcome(error) === 'unanswered') {
        const { userId } = signal
        chat.unsentReads.set(key, { userId, virtualAccountId: owner, conversationLocalId, cursor: sent })
      }
      finish(() => read.reject(error))
      // The list says what the server holds now; without it the count stays as it was.
      refreshConversations(chat, owner).catch(() => undefined)
    }
  }
}

function confirmOrder({ confirmedReadOrders }: ChatContext, key: string, order: string): void {
  // The mark only moves forward, so a lower order leaves it as it is.
  if (compareMessageOrder(order, confirmedReadOrders.get(key)) > 0) confirmedReadOrders.set(key, order)
}

/** Null when the list has heard of something newer already. */
function applyRead(
  chat: ChatContext,
  virtualAccountId: string,
  conversationLocalId: string,
  answer: ConversationReadResult,
): ConfirmedConversationRead | null {
  const { store, confirmedConversationReads } = chat
  const inboxRevision = digitText(answer.inboxRevision)
  // Without a usable revision the answer cannot be placed before or after the row.
  if (inboxRevision === null) return null
  // The same conversation may not be in the list of another account, so the row is looked up only
  // while the list still belongs to this one.
  const isOwner = store.getState().conversationsVirtualAccountId?.trim() === virtualAccountId
  const row = isOwner ? conversationRow(store, conversationLocalId) : undefined
  if (isOlderRevision(inboxRevision, row?.inboxRevision)) return null

  const unreadCount = unreadFrom(answer.unreadCount)
  const key = conversationReadKey(virtualAccountId, conversationLocalId)
  const confirmed = confirmedConversationReads.get(key)
  // Kept apart from the row, and also when there is no row. Only a higher revision replaces it: 42
  // replaces 41, not the other way round.
  if (!confirmed || isOlderRevision(confirmed.revision, inboxRevision)) {
    confirmedConversationReads.set(key, { revision: inboxRevision, unread: unreadCount })
  }
  if (row) patchConversationRow(store, conversationLocalId, { unreadCount, inboxRevision })
  return { unreadCount, inboxRevision, virtualAccountId }
}

function deferred<T>(): Deferred<T> {
  let resolve!: Deferred<T>['resolve']
  let reject!: Deferred<T>['reject']
  // A promise runs its executor at once, so both functions are assigned before the return.
  const promise = new Promise<T>((...settle) => ([resolve, reject] = settle))
  return { promise, resolve, reject }
}

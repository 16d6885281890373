/*
 * Holds stretches of old messages, each fetched around one message and kept in `oldPlaces` under
 * that message's id, apart from the conversation's newest messages. A place is opened, then
 * extended in either direction, with its own page state and loading flags. Once it shares a
 * message with an up-to-date newest stretch, it is merged into the stored messages and removed.
 * Each load starts a staleness watch before its request and drops the answer if the watch has
 * tripped.
 */
import { withoutTombstoned } from '../archive/archive-marks'
import { markPageLoadedIds } from '../page-loaded-ids'
import type { ChatMessage } from '../rules/chat-message'
import { mergeConversationMessages } from '../rules/merge-messages'
import type { MessagePageState } from '../rules/message-page-state'
import type { OldPlace } from '../rules/old-place'
import { watchStaleness } from '../staleness'
import { oldestPosition, storedMessages, writeMessages } from '../stored-messages'
import type { ChatContext } from './context'
import { refreshMessages } from './message-loading'
import { requireConversationOwnerVirtualAccountId } from './owner'

/** One can go back to so many; a chat that comes back later fetches its place anew. */
const KEPT = 4
/**
 * Upper limit for one step towards the newest messages.
 */
const NEWER_LIMIT = 40

/**
 * Fetches what surrounds an old message, for a chat that opens there. It stays apart from the conversation's
 * newest messages until the two touch.
 */
export async function loadMessagesAround(
  chat: ChatContext,
  conversationLocalId: string,
  messageId: string,
): Promise<void> {
  const isStale = watchStaleness(chat, conversationLocalId)
  const items = await fetchAround(chat, conversationLocalId, messageId)
  if (isStale()) return
  const messages = shownOf(chat, [], items)
  // The answer says nothing about what lies before it, so more is assumed until the first older
  // page tells.
  const page: MessagePageState = {
    hasMoreOlder: true,
    oldestCursor: oldestPosition(messages),
    loadingOlder: false,
    initialLoaded: true,
    loadingInitial: false,
    serverTailGeneration: 0,
  }
  const { [messageId]: _former, ...others } = chat.store.getState().oldPlaces
  // With four kept, this is `slice(-3)`: from a, b, c and d it leaves b, c and d, and the new
  // place comes last. The former entry of the same id was taken out first, so a place opened again
  // moves to the end.
  const kept = Object.entries(others).slice(1 - KEPT)
  const place: OldPlace = { conversationLocalId, messages, page, loadingNewer: false }
  chat.store.update({ oldPlaces: { ...Object.fromEntries(kept), [messageId]: place } })
  // The stretch may already reach the newest messages, in which case the place is gone again right
  // away.
  joinNewest(chat, messageId)
}

export async function loadOlderAtPlace(chat: ChatContext, placeId: string): Promise<void> {
  const { page, conversationLocalId } = placeOf(chat, placeId) ?? {}
  if (!conversationLocalId || !page?.hasMoreOlder || !page.oldestCursor || page.loadingOlder) return
  const { createdAt: beforeCreatedAt, messageOrder: beforeMessageOrder } = page.oldestCursor
  const isStale = watchStaleness(chat, conversationLocalId)
  // Set before the first await, so a second call finds it and returns.
  patchPage(chat, placeId, { loadingOlder: true })
  try {
    const { items, pageInfo } = await chat.api.fetchMessagePage(
      chat.signal.userId,
      conversationLocalId,
      requireConversationOwnerVirtualAccountId(chat),
      { beforeCreatedAt, beforeMessageOrder },
    )
    // The `finally` still runs on this return, so the loading flag doesn't stay on.
    if (isStale()) return
    extend(chat, placeId, items)
    // When the page brings no cursor, the one just used is kept.
    patchPage(chat, placeId, {
      hasMoreOlder: pageInfo.hasMoreOlder,
      oldestCursor: pageInfo.oldestCursor ?? page.oldestCursor,
    })
  } finally {
    // Does nothing if the place has been joined or pushed out in the meantime.
    patchPage(chat, placeId, { loadingOlder: false })
  }
}

/** Goes on towards the newest messages, and ends with them. */
export async function loadNewerAtPlace(chat: ChatContext, placeId: string): Promise<void> {
  const place = placeOf(chat, placeId)
  const last = place?.messages.at(-1)
  if (!place || !last || place.loadingNewer) return
  const { conversationLocalId } = place
  const isStale = watchStaleness(chat, conversationLocalId)
  patchPlace(chat, placeId, { loadingNewer: true })
  try {
    // Centred on the last known message with at most one before it, so nearly the whole answer
    // lies ahead.
    const items = await fetchAround(chat, conversationLocalId, last.id, {
      beforeLimit: 1,
      afterLimit: NEWER_LIMIT,
    })
    if (isStale()) return
    extend(chat, placeId, items)
    // The last message is unchanged after the merge, so the server had nothing newer to add.
    const isEnd = placeOf(chat, placeId)?.messages.at(-1)?.id === last.id
    if (joinNewest(chat, placeId) || !isEnd) return
    // The place ends where the conversation does, yet the stored newest messages are outdated or
    // don't touch it. They are fetched again and the join gets a second try.
    await refreshMessages(chat, conversationLocalId)
    joinNewest(chat, placeId)
  } finally {
    patchPlace(chat, placeId, { loadingNewer: false })
  }
}

/** The chat is about to show this conversation, though not yet its newest messages. */
export function enterConversation({ store }: ChatContext, conversationLocalId: string): void {
  store.update({ activeConversationId: conversationLocalId })
}

/** True when the place has become part of the newest messages. */
function joinNewest(chat: ChatContext, placeId: string): boolean {
  const { store, looseEnds } = chat
  const place = placeOf(chat, placeId)
  if (!place) return false
  const { conversationLocalId, messages, page } = place
  const newest = storedMessages(store, conversationLocalId)
  const ids = new Set(messages.map(({ id }) => id))
  // Stored messages count as the newest stretch only when their page state has a nonzero tail
  // generation and the conversation has no loose end.
  const isCurrent =
    Boolean(store.getState().messagePages[conversationLocalId]?.serverTailGeneration) &&
    !looseEnds.has(conversationLocalId)
  // Without a shared message there may be a gap between the two, and merging would show them as if
  // they followed on each other.
  if (!isCurrent || !newest.some(({ id }) => ids.has(id))) return false

  const { hasMoreOlder, oldestCursor } = page
  // Tells which of the two reaches further back. If newest is m50 to m80 and the place m30 to m52,
  // m50 is in the place and the place's older cursor takes over. A place from m55 to m60 lacks
  // m50, so no page fields are passed. `newest` can't be empty here, since a shared id was found.
  const isInFront = ids.has(newest[0]!.id)
  writeMessages(
    store,
    conversationLocalId,
    shownOf(chat, newest, messages),
    isInFront ? { hasMoreOlder, oldestCursor } : undefined,
  )
  const { [placeId]: _joined, ...oldPlaces } = store.getState().oldPlaces
  store.update({ oldPlaces })
  return true
}

async function fetchAround(
  chat: ChatContext,
  conversationLocalId: string,
  messageId: string,
  limits?: { beforeLimit: number; afterLimit: number },
): Promise<ChatMessage[]> {
  const owner = requireConversationOwnerVirtualAccountId(chat)
  const items = await chat.api.fetchMessagesAround(
    chat.signal.userId,
    conversationLocalId,
    messageId,
    owner,
    limits,
  )
  markPageLoadedIds(conversationLocalId, items)
  return items
}

function shownOf(
  { store }: ChatContext,
  stored: readonly ChatMessage[],
  items: readonly ChatMessage[],
): ChatMessage[] {
  // Tombstoned messages are taken out of the fetched items only; `stored` goes in as it is.
  return mergeConversationMessages(store.getState(), stored, withoutTombstoned(items))
}

const placeOf = ({ store }: ChatContext, placeId: string): OldPlace | undefined =>
  store.getState().oldPlaces[placeId]

function patchPlace(chat: ChatContext, placeId: string, fields: Partial<OldPlace>): void {
  const place = placeOf(chat, placeId)
  // A late answer must not bring back a place that has been joined or dropped.
  if (!place) return
  const { oldPlaces } = chat.store.getState()
  chat.store.update({ oldPlaces: { ...oldPlaces, [placeId]: { ...place, ...fields } } })
}

function patchPage(chat: ChatContext, placeId: string, fields: Partial<MessagePageState>): void {
  const place = placeOf(chat, placeId)
  if (place) patchPlace(chat, placeId, { page: { ...place.page, ...fields } })
}

function extend(chat: ChatContext, placeId: string, items: readonly ChatMessage[]): void {
  const place = placeOf(chat, placeId)
  // Merges into the messages of this moment, not those from before the request, so older and newer
  // loads running side by side keep each other's results.
  if (place) patchPlace(chat, placeId, { messages: shownOf(chat, place.messages, items) })
}

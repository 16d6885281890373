/*
 * Brings a conversation's messages into the store: the saved tail and newest page on opening, the
 * newest page on a refresh, and older pages in front. Answers can come late or out of order, so
 * each read starts a staleness watch before its request and checks it before writing. Newest pages
 * also carry a serial, by which one asked for earlier can't replace one asked for later. The
 * chat's maps hold what calls share: the count of openings, the saved tail's promise and the
 * running refreshes. Messages shown in the active conversation are also passed on for their
 * images.
 */
import { applyNewestPage, pageStateAfterNewestPage } from '../apply-newest-page'
import { archiveWriteMark, nextTailFetchSerial, withoutTombstoned } from '../archive/archive-marks'
import { clearConversationArchiveForOwner } from '../archive/archive-removal'
import { fetchNewestPage, isHistoryOnly } from '../fetch-newest-page'
import { markPageLoadedIds } from '../page-loaded-ids'
import type { ChatMessage } from '../rules/chat-message'
import { mergeConversationMessages } from '../rules/merge-messages'
import { showSavedTail } from '../show-saved-tail'
import { watchStaleness } from '../staleness'
import { oldestPosition, storedMessages, writeMessagePage, writeMessages } from '../stored-messages'
import type { ChatContext } from './context'
import { fetchInitialMessagePage } from './initial-page-jobs'
import { markMessagesLoadingInitial, noteAppliedTailFetch } from './newest-page'
import { noteEnteredGeneratingNpcImages } from './npc-images'
import { requireConversationOwnerVirtualAccountId } from './owner'

/**
 * In milliseconds, counted from the start of the last best-effort refresh, not from its end.
 */
const REFRESH_MESSAGES_DEDUPE_MS = 1200

/**
 * Opens a conversation: its saved tail at once, then the newest page. False when the page came too late to
 * be shown.
 */
export async function loadMessages(chat: ChatContext, conversationLocalId: string): Promise<boolean> {
  const { store, contextRevision, loadMessagesGeneration } = chat
  // Counts the openings of this conversation, so that only the latest one may switch the loading
  // mark off at the end.
  const generation = (loadMessagesGeneration.get(conversationLocalId) ?? 0) + 1
  loadMessagesGeneration.set(conversationLocalId, generation)
  markMessagesLoadingInitial(chat, conversationLocalId, true)
  store.update({ activeConversationId: conversationLocalId })

  const isStale = watchStaleness(chat, conversationLocalId)
  const historyOnly = isHistoryOnly(chat, conversationLocalId)
  // The request goes out before the saved tail is read, so neither waits for the other to begin.
  const job = fetchInitialMessagePage(chat, conversationLocalId, historyOnly, 'interactive')
  const tailShown = enterSavedTail(chat, conversationLocalId, isStale)
  // Set before the first `await`, so whoever calls `whenEnterTailReady` right after `loadMessages`
  // gets the promise of this opening.
  chat.enterTailReady.set(
    conversationLocalId,
    tailShown.then(() => undefined),
  )
  try {
    // The saved tail goes first even when the server is quicker, so that the page is applied on
    // top of it and not the other way round.
    await tailShown
    if (chat.contextRevision !== contextRevision) return false
    const page = await job.promise
    // Staleness is checked first: a page that won't be shown must not be noted as applied, or it
    // could shut out one that still counts.
    if (isStale() || !noteAppliedTailFetch(chat, conversationLocalId, job.fetchSerial)) return false
    const pageState = pageStateAfterNewestPage(chat, conversationLocalId, page)
    const merged = applyNewestPage(chat, conversationLocalId, page, job.writtenAfter, (applied) => ({
      ...pageState(applied),
      loadingOlder: false,
      loadingInitial: false,
    }))
    followImages(chat, conversationLocalId, merged)
    return true
  } catch (error) {
    // After a persona switch the failure concerns chats that are no longer shown, so it is
    // reported as a late page and not thrown.
    if (chat.contextRevision !== contextRevision) return false
    if (!(error instanceof Error && error.message === 'wechat_conversation_not_found')) {
      // Any other failure leaves the messages in place and tries the saved tail once more.
      await enterSavedTail(chat, conversationLocalId, isStale)
    } else if (await tailShown) {
      // Runs only when this opening itself put the saved tail on an empty screen; messages that
      // were there before are not taken away here.
      writeMessages(store, conversationLocalId, [], { hasMoreOlder: false, oldestCursor: null })
    }
    throw error
  } finally {
    // With openings 4 and 5 running, the end of 4 finds 5 in the map and leaves the mark on for
    // it.
    const isLatest = loadMessagesGeneration.get(conversationLocalId) === generation
    if (isLatest && chat.contextRevision === contextRevision) {
      markMessagesLoadingInitial(chat, conversationLocalId, false)
    }
  }
}

/** True when the saved tail is now on a screen that was empty. */
async function enterSavedTail(
  chat: ChatContext,
  conversationLocalId: string,
  isStale: () => boolean,
): Promise<boolean> {
  const messages = await showSavedTail(chat, conversationLocalId, isStale)
  if (messages) followImages(chat, conversationLocalId, messages)
  return messages !== null
}

/** Resolves once the latest opening has shown what was saved, or found nothing. */
export function whenEnterTailReady(chat: ChatContext, conversationLocalId: string): Promise<void> {
  return chat.enterTailReady.get(conversationLocalId) ?? Promise.resolve()
}

/** Reads the newest page again. */
export async function refreshMessages(chat: ChatContext, conversationLocalId: string): Promise<void> {
  const isStale = watchStaleness(chat, conversationLocalId)
  // The mark and the serial are both taken before the request: one helps tell what was written
  // while it ran, the other records the order of asking, not of answering.
  const writtenAfter = archiveWriteMark()
  const serial = nextTailFetchSerial()
  const page = await fetchNewestPage(chat, conversationLocalId, isHistoryOnly(chat, conversationLocalId))
  if (isStale() || !noteAppliedTailFetch(chat, conversationLocalId, serial)) return
  const pageState = pageStateAfterNewestPage(chat, conversationLocalId, page)
  const merged = applyNewestPage(chat, conversationLocalId, page, writtenAfter, pageState)
  followImages(chat, conversationLocalId, merged)
}

/** The same without an answer, and not for everyone who asks within a moment, unless it is forced. */
export function refreshMessagesBestEffort(
  chat: ChatContext,
  conversationLocalId: string,
  { force = false }: { force?: boolean } = {},
): void {
  const id = conversationLocalId.trim()
  const { refreshMessagesInflight, refreshMessagesLastAt } = chat
  const running = refreshMessagesInflight.get(id)
  // An id that was never refreshed counts as infinitely long ago, so its first call goes through.
  const isRecent = Date.now() - (refreshMessagesLastAt.get(id) ?? -Infinity) < REFRESH_MESSAGES_DEDUPE_MS
  // An empty id is turned away even when the refresh is forced.
  if (!id || (!force && (running || isRecent))) return

  refreshMessagesLastAt.set(id, Date.now())
  const refresh = () => refreshMessages(chat, id)
  // A stored entry has its failure caught, so a forced refresh behind it runs either way. A
  // further forced one queues behind the last, as the map holds the newest entry.
  const entry = (running ? running.then(refresh) : refresh())
    // The next refresh or the next opening shows what this one missed.
    .catch(() => undefined)
    .finally(() => {
      // An earlier refresh that ends must not remove the forced one that has taken its place in
      // the map.
      if (refreshMessagesInflight.get(id) === entry) refreshMessagesInflight.delete(id)
    })
  refreshMessagesInflight.set(id, entry)
}

export async function loadOlderMessages(chat: ChatContext, conversationLocalId: string): Promise<void> {
  const { store, api, signal, contextRevision } = chat
  const page = store.getState().messagePages[conversationLocalId]
  // `loadingOlder` serves as the lock. It is set below before anything is awaited, so a second
  // call can't slip in between.
  if (!page?.hasMoreOlder || !page.oldestCursor || page.loadingOlder) return
  const { createdAt: beforeCreatedAt, messageOrder: beforeMessageOrder } = page.oldestCursor
  const owner = requireConversationOwnerVirtualAccountId(chat)
  const isStale = watchStaleness(chat, conversationLocalId)
  const front = storedMessages(store, conversationLocalId)[0]?.id
  writeMessagePage(store, conversationLocalId, { loadingOlder: true })
  try {
    const { items, pageInfo } = await api.fetchMessagePage(signal.userId, conversationLocalId, owner, {
      beforeCreatedAt,
      beforeMessageOrder,
      historyOnly: isHistoryOnly(chat, conversationLocalId),
    })
    // With another message in front, after a newer page, this one would no longer adjoin the list.
    if (isStale() || storedMessages(store, conversationLocalId)[0]?.id !== front) return
    // Read again after the wait, since messages may have joined at the end while the front stayed
    // the same.
    const stored = storedMessages(store, conversationLocalId)
    const merged = mergeConversationMessages(store.getState(), stored, withoutTombstoned(items))
    markPageLoadedIds(conversationLocalId, items)
    // The cursor follows the oldest message in the merged list; the server's own cursor serves
    // only when there is none.
    writeMessages(store, conversationLocalId, merged, {
      hasMoreOlder: pageInfo.hasMoreOlder,
      oldestCursor: oldestPosition(merged) ?? pageInfo.oldestCursor,
      loadingOlder: false,
      initialLoaded: true,
    })
  } finally {
    // Also reached when the page was dropped or failed. The revision check keeps it from writing
    // into the state of another persona.
    if (
      chat.contextRevision === contextRevision &&
      store.getState().messagePages[conversationLocalId]?.loadingOlder
    ) {
      writeMessagePage(store, conversationLocalId, { loadingOlder: false })
    }
  }
}

/** Stores exactly these messages, except for suppressed ones. */
export function replaceMessagesForConversation(
  chat: ChatContext,
  conversationLocalId: string,
  messages: readonly ChatMessage[],
): void {
  const { store } = chat
  // Merged with an empty list, so what was stored before is not carried over.
  const shown = mergeConversationMessages(store.getState(), [], messages)
  writeMessages(store, conversationLocalId, shown, {
    oldestCursor: oldestPosition(shown),
    loadingOlder: false,
    initialLoaded: true,
  })
}

/** Leaves the conversation loaded and empty, here and in the archive. */
export function clearConversationMessagesLocalState(chat: ChatContext, conversationLocalId: string): void {
  const { store, looseEnds } = chat
  // Not awaited: the store is emptied at once, and a failure in the archive is only logged.
  clearConversationArchiveForOwner(conversationLocalId).catch((error: unknown) =>
    console.warn('[chat-archive] history not cleared:', error),
  )
  looseEnds.delete(conversationLocalId)
  const { [conversationLocalId]: _stopped, ...typing } = store.getState().typing
  // Old places are keyed by a message's id, so those of this conversation have to be found by the
  // field inside them.
  const others = Object.entries(store.getState().oldPlaces).filter(
    ([, place]) => place.conversationLocalId !== conversationLocalId,
  )
  store.update({ typing, oldPlaces: Object.fromEntries(others) })
  // Without a cursor and with `hasMoreOlder` false, `loadOlderMessages` returns at once and
  // doesn't fetch the cleared history back.
  writeMessages(store, conversationLocalId, [], {
    hasMoreOlder: false,
    oldestCursor: null,
    loadingOlder: false,
    initialLoaded: true,
    loadingInitial: false,
    serverTailGeneration: 0,
  })
}

function followImages(
  chat: ChatContext,
  conversationLocalId: string,
  messages: readonly ChatMessage[],
): void {
  // A refresh may end for a conversation that isn't open; its images are then left alone.
  if (chat.store.getState().activeConversationId === conversationLocalId) {
    noteEnteredGeneratingNpcImages(chat, conversationLocalId, messages)
  }
}

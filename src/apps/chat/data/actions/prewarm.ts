/*
 * Fetches a conversation's newest page into the store before it is needed. A page has to pass
 * three gates: the early return before the request, the check for staleness and give-up when it
 * arrives, and the look at the store right before writing. With a give-up time the caller waits
 * for the page or the timer, whichever comes first.
 */
import type { ChatMessagePage } from '../api/message-pages'
import { applyNewestPage } from '../apply-newest-page'
import { isHistoryOnly } from '../fetch-newest-page'
import { watchStaleness } from '../staleness'
import { storedMessages, writeMessages } from '../stored-messages'
import type { ChatContext, InitialMessagePageJob } from './context'
import { armSentencePullGiveUp, fetchInitialMessagePage } from './initial-page-jobs'
import { noteAppliedTailFetch, pageStateFromInfo } from './newest-page'

/**
 * Fetches the conversation's newest page ahead of the user. With a give-up time the promise always resolves,
 * at the latest when that time is over.
 */
export async function prewarmMessages(
  chat: ChatContext,
  conversationLocalId: string,
  force = false,
  { giveUpMs }: { giveUpMs?: number } = {},
): Promise<void> {
  const id = conversationLocalId.trim()
  const { messages, activeConversationId } = chat.store.getState()
  // Without force, any stored list is enough to skip the fetch, even an empty one. With force,
  // only the open conversation is skipped, and only if it has a list.
  if (!id || (messages[id] && (!force || activeConversationId === id))) return
  // Taken before the request starts, so that changes during the request count.
  const isStale = watchStaleness(chat, id)
  const job = fetchInitialMessagePage(chat, id, isHistoryOnly(chat, id), 'prewarm')
  const apply = (page: ChatMessagePage) => {
    if (!isStale() && !chat.sentencePullsGivenUp.has(job)) applyPrewarmedPage(chat, job, page, force)
  }
  if (giveUpMs === undefined) return apply(await job.promise)
  if (!chat.sentencePullsGivenUp.has(job)) await applyOrGiveUp(chat, job, apply, giveUpMs)
}

function applyPrewarmedPage(
  chat: ChatContext,
  job: InitialMessagePageJob,
  page: ChatMessagePage,
  force: boolean,
): void {
  const { conversationLocalId, fetchSerial, writtenAfter } = job
  const { activeConversationId, messagePages } = chat.store.getState()
  const hasStored = storedMessages(chat.store, conversationLocalId).length > 0
  // Looked at again, because messages may have come in or the chat may have been opened during the
  // fetch.
  if (hasStored && (!force || activeConversationId === conversationLocalId)) return
  if (!noteAppliedTailFetch(chat, conversationLocalId, fetchSerial)) return
  const pageState = pageStateFromInfo(chat, page.pageInfo, messagePages[conversationLocalId])
  if (page.items.length) {
    applyNewestPage(chat, conversationLocalId, page, writtenAfter, () => pageState)
  } else if (!hasStored) {
    // An empty page is written only where nothing is stored, so a forced prewarm cannot empty a
    // chat.
    writeMessages(chat.store, conversationLocalId, [], pageState)
  }
}

function applyOrGiveUp(
  chat: ChatContext,
  job: InitialMessagePageJob,
  apply: (page: ChatMessagePage) => void,
  giveUpMs: number,
): Promise<void> {
  armSentencePullGiveUp(chat, job, giveUpMs)
  return new Promise((resolve) => {
    // Added to the listeners already there, so that others waiting on the same job are still told.
    job.giveUpListeners = [...(job.giveUpListeners ?? []), resolve]
    const finish = (settle: () => void) => {
      clearTimeout(job.giveUpTimer)
      // The page is applied before the promise resolves, so the caller finds it in the store.
      settle()
      resolve()
    }
    job.promise.then(
      (page) => finish(() => apply(page)),
      () => finish(() => undefined),
    )
  })
}

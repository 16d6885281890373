import type { ChatContext } from './actions/context'
import { sentenceMessages } from './actions/list-sentences'
import {
  applyFetchedPage,
  commitArchiveTail,
  rememberArchivePage,
  screenExtendsBefore,
} from './actions/newest-page'
import type { ChatMessagePage } from './api/message-pages'
import { markPageLoadedIds } from './page-loaded-ids'
import type { ChatMessage } from './rules/chat-message'
import { joinedMessages } from './rules/joined-messages'
import type { MessagePageState } from './rules/message-page-state'
import { oldestPosition, storedMessages, writeMessages } from './stored-messages'

/** What the new page state is made from. */
export interface AppliedNewestPage {
  merged: readonly ChatMessage[]
  /** Messages older than the page stay in front of it. */
  extendsBefore: boolean
}

/** Puts a newest page into the store, the archive and the conversation's row of the list. */
export function applyNewestPage(
  chat: ChatContext,
  conversationLocalId: string,
  page: ChatMessagePage,
  writtenAfter: number,
  pageState: (applied: AppliedNewestPage) => Partial<MessagePageState>,
): readonly ChatMessage[] {
  const { store, looseEnds } = chat
  const { items, pageInfo } = page
  const stored = joinedMessages(
    storedMessages(store, conversationLocalId),
    page,
    looseEnds.get(conversationLocalId),
  )
  looseEnds.delete(conversationLocalId)
  const extendsBefore = screenExtendsBefore(chat, stored, items)
  const merged = applyFetchedPage(chat, conversationLocalId, stored, items, writtenAfter)
  rememberArchivePage(chat, conversationLocalId, pageInfo)
  commitArchiveTail(chat, conversationLocalId, items, writtenAfter)
  markPageLoadedIds(conversationLocalId, items)
  writeMessages(store, conversationLocalId, merged, pageState({ merged, extendsBefore }))
  sentenceMessages(chat, conversationLocalId, merged)
  return merged
}

/** The page state after a newest page that the screen itself asked for. */
export function pageStateAfterNewestPage(
  { store }: ChatContext,
  conversationLocalId: string,
  { pageInfo }: ChatMessagePage,
): (applied: AppliedNewestPage) => Partial<MessagePageState> {
  const current = store.getState().messagePages[conversationLocalId]
  return ({ merged, extendsBefore }) => ({
    hasMoreOlder: extendsBefore ? (current?.hasMoreOlder ?? pageInfo.hasMoreOlder) : pageInfo.hasMoreOlder,
    oldestCursor: oldestPosition(merged) ?? pageInfo.oldestCursor,
    initialLoaded: true,
    serverTailGeneration: (current?.serverTailGeneration ?? 0) + 1,
  })
}

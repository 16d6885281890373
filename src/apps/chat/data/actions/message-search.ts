/*
 * Passes searches and lookups by page or by day in one conversation's history on to the api. Each
 * call first reads the owning account from the store, so without one the returned promise rejects
 * before a request goes out. The answer goes straight back to the caller and nothing is written to
 * the store.
 */
import type { BrowseOptions, DayWindow, MessageBrowsePage, MessageSearchPage } from '../api/message-search'
import type { ChatContext } from './context'
import { requireConversationOwnerVirtualAccountId } from './owner'

/** Newest hits first; the next page begins at the last answer's `nextOffset`. */
export async function searchMessages(
  chat: ChatContext,
  conversationLocalId: string,
  query: string,
  options: { limit?: number; offset?: number } = {},
): Promise<MessageSearchPage> {
  const owner = requireConversationOwnerVirtualAccountId(chat)
  const { api, signal } = chat
  // `q` comes after the spread, so the query argument wins even over an options object that
  // carries a `q` of its own; limit and offset pass through as given.
  return api.searchMessages(signal.userId, conversationLocalId, owner, { ...options, q: query })
}

export async function browseMessages(
  chat: ChatContext,
  conversationLocalId: string,
  options: BrowseOptions,
): Promise<MessageBrowsePage> {
  const owner = requireConversationOwnerVirtualAccountId(chat)
  return chat.api.browseMessages(chat.signal.userId, conversationLocalId, owner, options)
}

/** The window must lie in one offset from UTC. */
export async function browseMessageDays(
  chat: ChatContext,
  conversationLocalId: string,
  options: DayWindow & { utcOffsetMinutes: number },
): Promise<{ days: string[] }> {
  const owner = requireConversationOwnerVirtualAccountId(chat)
  return chat.api.browseMessageDays(chat.signal.userId, conversationLocalId, owner, options)
}

export async function browseDayFirstMessage(
  chat: ChatContext,
  conversationLocalId: string,
  options: DayWindow,
): Promise<{ messageId: string | null }> {
  const owner = requireConversationOwnerVirtualAccountId(chat)
  return chat.api.browseDayFirstMessage(chat.signal.userId, conversationLocalId, owner, options)
}

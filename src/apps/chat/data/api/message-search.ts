/*
 * Finds messages within one conversation by text, by kind of content or by day. Text search pages
 * by a numeric offset, while browsing pages by a cursor of time and message order. Missing numbers
 * get fallbacks and malformed days are skipped, but a malformed cursor throws, because paging on
 * from it could skip or repeat messages. The browse calls accept an abort signal, which is kept
 * apart from the query.
 */
import { isDictionary, trimmedText } from '@/platform/read-values'
import type { ChatMessage } from '../rules/chat-message'
import type { MessagePosition } from '../rules/message-order'
import { CHAT_PATH, ChatApiError, callChat, listFrom, messagesFrom, type ChatHttp } from './chat-http'

export interface MessageSearchPage {
  items: ChatMessage[]
  limit: number
  offset: number
  /** Null when there are no more hits. */
  nextOffset: number | null
}

/** The server repeats it digit by digit, so its form is checked strictly. */
export type BrowseCursor = MessagePosition

export interface MessageBrowsePage {
  items: ChatMessage[]
  limit: number
  nextCursor: BrowseCursor | null
}

export interface BrowseOptions {
  bucket: 'date' | 'image' | 'voice' | 'trade'
  kind?: string
  limit?: number
  beforeCreatedAt?: string
  beforeMessageOrder?: string
  signal?: AbortSignal
}

export interface DayWindow {
  from: string
  to: string
  signal?: AbortSignal
}

const PAGE_SIZE = 30
/**
 * Requires exactly six fraction digits and a final Z: `2026-02-01T10:00:00.123456Z` passes, the
 * same time with `.123Z` doesn't. A JavaScript Date holds only milliseconds, so passing the cursor
 * through one would lose the last three digits.
 */
const CURSOR_TIME = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{6}Z$/
/**
 * Checks the shape only; a month of 13 would pass.
 */
const DAY = /^\d{4}-\d\d-\d\d$/

export async function searchMessages(
  http: ChatHttp,
  _userId: string,
  conversationLocalId: string,
  forVirtualAccountId: string,
  { q, limit, offset }: { q: string; limit?: number; offset?: number },
): Promise<MessageSearchPage> {
  const request = {
    path: `${CHAT_PATH}/messages/search`,
    query: { conversationLocalId, forVirtualAccountId, q, limit, offset },
  }
  const body = await callChat(http, request, ['message', 'error'])
  // The server's numbers win, then the caller's, then the defaults. `??` keeps a 0 from either. A
  // missing `nextOffset` becomes null, which ends the paging.
  return {
    items: messagesFrom(body.items, conversationLocalId),
    limit: numberFrom(body.limit) ?? limit ?? PAGE_SIZE,
    offset: numberFrom(body.offset) ?? offset ?? 0,
    nextOffset: numberFrom(body.nextOffset) ?? null,
  }
}

export async function browseMessages(
  http: ChatHttp,
  _userId: string,
  conversationLocalId: string,
  forVirtualAccountId: string,
  { signal, ...options }: BrowseOptions,
): Promise<MessageBrowsePage> {
  // The signal was split from the options above; left among them, it would be spread into the
  // query.
  const request = {
    path: `${CHAT_PATH}/messages/browse`,
    query: { conversationLocalId, forVirtualAccountId, ...options },
    signal,
  }
  const body = await callChat(http, request, ['error', 'message'])
  return {
    items: messagesFrom(body.items, conversationLocalId),
    limit: numberFrom(body.limit) ?? options.limit ?? PAGE_SIZE,
    nextCursor: cursorFrom(body.nextCursor),
  }
}

function cursorFrom(raw: unknown): BrowseCursor | null {
  // Null or undefined is the regular end of the list. Anything else must be a valid cursor, so a
  // broken one isn't taken for the last page.
  if (raw == null) return null
  // A value that isn't an object leaves both fields undefined, and they then fail the checks
  // below.
  const { createdAt, messageOrder } = isDictionary(raw) ? raw : {}
  const valid =
    typeof createdAt === 'string' &&
    CURSOR_TIME.test(createdAt) &&
    typeof messageOrder === 'string' &&
    /^\d+$/.test(messageOrder)
  if (!valid) throw new ChatApiError('invalid_browse_cursor')
  return { createdAt, messageOrder }
}

/** The local days of the window that hold messages. */
export async function browseMessageDays(
  http: ChatHttp,
  _userId: string,
  conversationLocalId: string,
  forVirtualAccountId: string,
  { from, to, utcOffsetMinutes, signal }: DayWindow & { utcOffsetMinutes: number },
): Promise<{ days: string[] }> {
  const request = {
    path: `${CHAT_PATH}/messages/browse-days`,
    query: { conversationLocalId, forVirtualAccountId, from, to, utcOffsetMinutes },
    signal,
  }
  const { days } = await callChat(http, request, ['error', 'message'])
  // Entries that aren't days in the expected form are left out without failing the call, and a
  // missing list gives no days.
  return { days: listFrom(days).filter((day) => typeof day === 'string' && DAY.test(day)) as string[] }
}

export async function browseDayFirstMessage(
  http: ChatHttp,
  _userId: string,
  conversationLocalId: string,
  forVirtualAccountId: string,
  { from, to, signal }: DayWindow,
): Promise<{ messageId: string | null }> {
  const request = {
    path: `${CHAT_PATH}/messages/browse-day`,
    query: { conversationLocalId, forVirtualAccountId, from, to },
    signal,
  }
  const { messageId } = await callChat(http, request, ['error', 'message'])
  // A blank or missing id becomes null, so callers have one value to test for no message.
  return { messageId: trimmedText(messageId) || null }
}

function numberFrom(value: unknown): number | undefined {
  // Numeric text isn't converted: '30' gives undefined, and the caller's fallback applies.
  return typeof value === 'number' ? value : undefined
}

import type { ChatMessagePageInfo } from '../api/message-pages'
import { archiveOwnerOf, type ArchiveOwner } from '../archive-owner'
import { isArchivedAfterMark, withoutTombstoned } from '../archive/archive-marks'
import { commitArchivedTail, saveArchivedPageInfo } from '../archive/archive-tail'
import type { ChatMessage } from '../rules/chat-message'
import { mergeFetchedWindow } from '../rules/merge-messages'
import { compareChatMessages } from '../rules/message-order'
import { mergeMessagePage, type MessagePageState } from '../rules/message-page-state'
import { currentArchiveGeneration } from '../staleness'
import { writeMessagePage } from '../stored-messages'
import type { ChatContext } from './context'

export function archiveOwner({ signal, store }: ChatContext): ArchiveOwner | null {
  return archiveOwnerOf(signal, store)
}

export function archiveGenerationNow(chat: ChatContext, conversationLocalId: string): number {
  return currentArchiveGeneration(chat, conversationLocalId)
}

/**
 * The stored messages with a newest page in them. The page decides for its own span of time, except for
 * messages that arrived while it was being fetched.
 */
export function applyFetchedPage(
  chat: ChatContext,
  conversationLocalId: string,
  stored: readonly ChatMessage[],
  items: readonly ChatMessage[],
  writtenAfter: number,
): ChatMessage[] {
  const owner = archiveOwner(chat)
  const arrivedMeanwhile = ({ id }: ChatMessage) =>
    owner !== null &&
    Boolean(id) &&
    isArchivedAfterMark(owner.userId, owner.vaId, conversationLocalId, id, writtenAfter)
  return mergeFetchedWindow(chat.store.getState(), stored, withoutTombstoned(items), arrivedMeanwhile)
}

/** Then what the page says about older messages is not about the screen. */
export function screenExtendsBefore(
  _chat: ChatContext,
  stored: readonly ChatMessage[],
  items: readonly ChatMessage[],
): boolean {
  const [oldest] = [...items].sort(compareChatMessages)
  return oldest !== undefined && stored.some((message) => compareChatMessages(message, oldest) < 0)
}

/** False when the answer of a later fetch has been applied already. */
export function noteAppliedTailFetch(
  { latestAppliedTailFetch }: ChatContext,
  conversationLocalId: string,
  serial: number,
): boolean {
  if ((latestAppliedTailFetch.get(conversationLocalId) ?? 0) > serial) return false
  latestAppliedTailFetch.set(conversationLocalId, serial)
  return true
}

export function rememberArchivePage(
  chat: ChatContext,
  conversationLocalId: string,
  pageInfo: ChatMessagePageInfo,
): void {
  const owner = archiveOwner(chat)
  if (!owner) return
  saveArchivedPageInfo(owner.userId, owner.vaId, conversationLocalId, pageInfo).catch(reportUnsaved)
}

export function commitArchiveTail(
  chat: ChatContext,
  conversationLocalId: string,
  items: readonly ChatMessage[],
  writtenAfter: number,
): void {
  const owner = archiveOwner(chat)
  if (!owner) return
  commitArchivedTail(owner.userId, owner.vaId, conversationLocalId, items, writtenAfter).catch(reportUnsaved)
}

/** The chat works without its archive; only the next opening is slower. */
function reportUnsaved(error: unknown): void {
  console.warn('[chat-archive] page not saved:', error)
}

export function markMessagesLoadingInitial(
  { store }: ChatContext,
  conversationLocalId: string,
  loadingInitial: boolean,
): void {
  writeMessagePage(store, conversationLocalId, { loadingInitial })
}

/** The page state after a page that was fetched ahead; an older page under way keeps its cursor. */
export function pageStateFromInfo(
  _chat: ChatContext,
  { hasMoreOlder, oldestCursor }: ChatMessagePageInfo,
  current: MessagePageState | undefined,
): MessagePageState {
  const shown = { initialLoaded: true, loadingInitial: false }
  return mergeMessagePage(current, current?.loadingOlder ? shown : { ...shown, hasMoreOlder, oldestCursor })
}

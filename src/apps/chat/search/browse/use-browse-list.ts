/*
 * Loads one kind of message from a conversation in pages and exposes the result as month sections.
 * The first load starts at once; loadMore then continues from the cursor the last page left
 * behind. Both go through fetchPage, which merges into the shared items, while separate flags keep
 * a failed first load apart from a failed further page. Leaving the scope aborts what is under
 * way.
 */
import { computed, onScopeDispose, readonly, ref, shallowRef } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import type { BrowseCursor } from '../../data/api/message-search'
import type { ChatMessage } from '../../data/rules/chat-message'
import type { BrowseBucket } from './browse-buckets'
import { browseSections, isOlderCursor, mergeBrowseItems } from './browse-items'

const PAGE_SIZE = 30

/** A conversation's messages of one kind, newest first and page by page. */
export function useBrowseList(conversationLocalId: string, bucket: Exclude<BrowseBucket, 'date'>) {
  const { browseMessages } = useWechat()
  // Shallow is enough because each merge puts a new array in place.
  const items = shallowRef<ChatMessage[]>([])
  const cursor = shallowRef<BrowseCursor | null>(null)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const isLoadingMore = ref(false)
  const hasMoreFailed = ref(false)
  const leaving = new AbortController()
  onScopeDispose(() => leaving.abort())

  async function fetchPage(after: BrowseCursor | null): Promise<void> {
    const { signal } = leaving
    // Without a cursor this is null, and spreading null adds no fields, so the request carries no
    // position.
    const position = after && { beforeCreatedAt: after.createdAt, beforeMessageOrder: after.messageOrder }
    const options = { bucket, limit: PAGE_SIZE, ...position, signal }
    const page = await browseMessages(conversationLocalId, options)
    // Checked before anything is stored: a refused page leaves items and cursor as they were, and
    // another loadMore repeats the same request.
    if (after && page.nextCursor && !isOlderCursor(page.nextCursor, after)) {
      throw new Error('browse_cursor_not_progressing')
    }
    items.value = mergeBrowseItems(items.value, page.items)
    cursor.value = page.nextCursor
  }

  async function load(): Promise<void> {
    if (isLoading.value) return
    isLoading.value = true
    hasFailed.value = false
    // The failure is turned into a flag here, so the line that ends the loading state is still
    // reached.
    await fetchPage(null).catch(() => (hasFailed.value = true))
    isLoading.value = false
  }

  async function loadMore(): Promise<void> {
    // Waits for a running load too, since both write the cursor.
    if (!cursor.value || isLoading.value || isLoadingMore.value) return
    isLoadingMore.value = true
    hasMoreFailed.value = false
    await fetchPage(cursor.value).catch(() => (hasMoreFailed.value = true))
    isLoadingMore.value = false
  }

  void load()
  return {
    sections: computed(() => browseSections(items.value)),
    hasMore: computed(() => cursor.value !== null),
    isLoading: readonly(isLoading),
    hasFailed: readonly(hasFailed),
    isLoadingMore: readonly(isLoadingMore),
    hasMoreFailed: readonly(hasMoreFailed),
    load,
    loadMore,
  }
}

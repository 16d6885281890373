import { nextTick, watch, type Ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import type { RoomConversation, TailScroll } from '../contracts'
import {
  BOTTOM_THRESHOLD_PX,
  shouldBackfillShortChat,
  shouldLoadOlderOnScroll,
  snapshotOf,
  TOP_THRESHOLD_PX,
} from './scroll-rules'

const BACKFILL_PAGES = 3

/** Brings older messages when the reader comes to the first one, or when there are too few to fill the screen. */
export function useOlderMessages(
  room: RoomConversation,
  listRef: Readonly<Ref<HTMLElement | null>>,
  tail: TailScroll,
  hasAnchor: boolean,
) {
  const wechat = useWechat()
  const { conversationId, messages } = room
  const { followingTail } = tail
  const page = () => wechat.messagePageFor(conversationId.value)
  let backfilled = ''

  async function loadOlderAtTop(): Promise<void> {
    const id = conversationId.value
    const list = listRef.value
    const { hasMoreOlder, oldestCursor, loadingOlder } = page() ?? {}
    if (!id || !list || !hasMoreOlder || !oldestCursor || loadingOlder || !messages.value.length) return
    const isAtTop = shouldLoadOlderOnScroll({
      ...snapshotOf(list),
      followingTail: followingTail.value,
      topThreshold: TOP_THRESHOLD_PX,
      bottomThreshold: BOTTOM_THRESHOLD_PX,
    })
    if (!isAtTop) return
    followingTail.value = false
    try {
      await wechat.loadOlderMessages(id)
    } catch {
      // The next scroll to the top asks again.
      return
    }
    await nextTick()
    // A page may hold nothing that is shown.
    const hasComeFurther = page()?.oldestCursor?.messageOrder !== oldestCursor.messageOrder
    if (conversationId.value === id && hasComeFurther) void loadOlderAtTop()
  }

  async function backfillShortChat(id: string): Promise<void> {
    for (let pagesLoaded = 0; pagesLoaded < BACKFILL_PAGES; pagesLoaded += 1) {
      await nextTick()
      const list = listRef.value
      if (!list || conversationId.value !== id) return
      const isShort = shouldBackfillShortChat({
        ...snapshotOf(list),
        anchored: hasAnchor,
        messageCount: messages.value.length,
        hasMoreOlder: page()?.hasMoreOlder ?? false,
        loadingOlder: page()?.loadingOlder ?? false,
        bottomThreshold: BOTTOM_THRESHOLD_PX,
        pagesLoaded,
        maxPages: BACKFILL_PAGES,
      })
      if (!isShort) return
      try {
        await wechat.loadOlderMessages(id)
      } catch {
        return
      }
    }
  }

  function backfillOnce(): void {
    const id = conversationId.value
    const { initialLoaded, loadingInitial, loadingOlder } = page() ?? {}
    if (!id || hasAnchor || backfilled === id) return
    if (!listRef.value?.clientHeight || !messages.value.length) return
    if (!initialLoaded || loadingInitial || loadingOlder) return
    backfilled = id
    void backfillShortChat(id)
  }

  watch(
    () => {
      const { initialLoaded, loadingInitial, loadingOlder } = page() ?? {}
      return [conversationId.value, initialLoaded, loadingInitial, loadingOlder].join()
    },
    backfillOnce,
    { flush: 'post' },
  )

  return { loadOlderAtTop, backfillOnce }
}

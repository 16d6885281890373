/*
 * Brings further pages of a chat as the reader nears either end of what is loaded, and fills a
 * chat that is too short for the screen. loadOlderAtTop and the backfill share loadOlder, which
 * turns a thrown error into false and sets the failure flag. The watch at the end starts the
 * backfill when the page state changes. Work that goes on after a page first compares the
 * conversation id, since the refs may show another chat by then.
 */
import { nextTick, readonly, ref, watch, type Ref } from 'vue'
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
  { followingTail }: TailScroll,
  hasAnchor: boolean,
) {
  const wechat = useWechat()
  const { conversationId, messages, messagePage, oldPlaceId } = room
  const hasFailed = ref(false)
  // The conversation that was filled last. It stops a second run for the same id, but holds one id
  // only: once B has been filled, A may be filled again.
  let backfilled = ''
  // A failure belongs to the place where it happened, so moving to another one clears it.
  watch([conversationId, oldPlaceId], () => (hasFailed.value = false))

  async function loadOlder(): Promise<boolean> {
    hasFailed.value = false
    try {
      if (oldPlaceId.value) await wechat.loadOlderAtPlace(oldPlaceId.value)
      else await wechat.loadOlderMessages(conversationId.value)
      return true
    } catch {
      hasFailed.value = true
      return false
    }
  }

  async function loadOlderAtTop(): Promise<void> {
    const id = conversationId.value
    const list = listRef.value
    const { hasMoreOlder, oldestCursor, loadingOlder } = messagePage.value ?? {}
    // A page that is loading already ends the call here, so quick scroll events don't ask for the
    // same page twice.
    if (!id || !list || !hasMoreOlder || !oldestCursor || loadingOlder || !messages.value.length) return
    const isAtTop = shouldLoadOlderOnScroll({
      ...snapshotOf(list),
      followingTail: followingTail.value,
      topThreshold: TOP_THRESHOLD_PX,
      bottomThreshold: BOTTOM_THRESHOLD_PX,
    })
    // A failed page ends the chain too; otherwise a broken connection would be asked again and
    // again without a pause.
    if (!isAtTop || !(await loadOlder())) return
    await nextTick()
    // A page may hold nothing that is shown.
    const hasComeFurther = messagePage.value?.oldestCursor?.messageOrder !== oldestCursor.messageOrder
    // The next call measures the list anew and stops once it is no longer at the top. A cursor
    // that hasn't moved also stops it, as the same request would repeat without end.
    if (conversationId.value === id && hasComeFurther) void loadOlderAtTop()
  }

  /** An old place goes on below, until it has reached the newest messages. */
  async function loadNewerAtBottom(): Promise<void> {
    const list = listRef.value
    const placeId = oldPlaceId.value
    if (!list || !placeId) return
    const { scrollTop, scrollHeight, clientHeight } = list
    // Loads once no more than one screen is left below. With a height of 3000 and a view of 600,
    // scrollTop 1700 leaves 700 and returns, while 1800 leaves 600 and loads.
    if (scrollHeight - scrollTop - clientHeight > clientHeight) return
    // The next scroll asks again, and the way to the newest message is always there.
    await wechat.loadNewerAtPlace(placeId).catch(() => undefined)
  }

  async function backfillShortChat(id: string): Promise<void> {
    for (let pagesLoaded = 0; pagesLoaded < BACKFILL_PAGES; pagesLoaded += 1) {
      // The rows of the page before must be in the DOM, or the list would be measured too short
      // and one page too many be loaded.
      await nextTick()
      const list = listRef.value
      if (!list || conversationId.value !== id) return
      const isShort = shouldBackfillShortChat({
        ...snapshotOf(list),
        anchored: hasAnchor,
        messageCount: messages.value.length,
        hasMoreOlder: messagePage.value?.hasMoreOlder ?? false,
        loadingOlder: messagePage.value?.loadingOlder ?? false,
        bottomThreshold: BOTTOM_THRESHOLD_PX,
        pagesLoaded,
        maxPages: BACKFILL_PAGES,
      })
      if (!isShort || !(await loadOlder())) return
    }
  }

  function backfillOnce(): void {
    const id = conversationId.value
    const { initialLoaded, loadingInitial, loadingOlder } = messagePage.value ?? {}
    if (!id || hasAnchor || backfilled === id) return
    // A list without height can't be measured. Returning before the id is noted leaves the
    // backfill open for a later call.
    if (!listRef.value?.clientHeight || !messages.value.length) return
    if (!initialLoaded || loadingInitial || loadingOlder) return
    // Noted before the first page is asked for, because loading changes the watched state and
    // would start a second run beside this one.
    backfilled = id
    void backfillShortChat(id)
  }

  watch(
    () => {
      // Joined into one string, the values are compared by content; a new array would count as a
      // change at every run. The post flush lets the callback measure the updated DOM.
      const { initialLoaded, loadingInitial, loadingOlder } = messagePage.value ?? {}
      return [conversationId.value, initialLoaded, loadingInitial, loadingOlder].join()
    },
    backfillOnce,
    { flush: 'post' },
  )

  return {
    loadOlderAtTop,
    loadNewerAtBottom,
    backfillOnce,
    /** The page before the first message couldn't be had. */
    hasFailed: readonly(hasFailed),
    retry: () => void loadOlder(),
  }
}

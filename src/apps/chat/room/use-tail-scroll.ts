/*
 * Scrolls a message list to its end and remembers whether the reader is staying there.
 * followingTail is the shared switch: scrollToTail turns it on, and the requests that are not
 * forced do nothing while it is off. Delayed requests end in scrollToTail, which needs both a list
 * and its newest part.
 */
import { computed, nextTick, onScopeDispose, ref, type Ref } from 'vue'
import type { TailScroll } from './contracts'
import { isAtBottom } from './scroll/scroll-rules'

/** A keyboard or panel has come to rest by then. */
const SETTLED_MS = 360

export interface TailScrollOptions {
  listRef: Readonly<Ref<HTMLElement | null>>
  /** False while the list ends before the conversation does. */
  hasNewest: Readonly<Ref<boolean>>
  /** The list ends where the composer begins. */
  measureComposer(): void
}

/** Keeps the newest message in view for as long as the reader stays there. */
export function useTailScroll({ listRef, hasNewest, measureComposer }: TailScrollOptions): TailScroll {
  const isFollowing = ref(hasNewest.value)
  // If the newest part goes away this reads false, but isFollowing keeps its value and counts
  // again when that part returns.
  const followingTail = computed({
    get: () => isFollowing.value && hasNewest.value,
    set: (isOn) => (isFollowing.value = isOn && hasNewest.value),
  })
  let frame = 0
  let settleTimer: ReturnType<typeof setTimeout> | undefined

  function scrollToTail(_reason: string): void {
    const list = listRef.value
    if (!list || !hasNewest.value) return
    followingTail.value = true
    // The browser limits this to the largest possible offset, so the full height always means the
    // end.
    list.scrollTop = list.scrollHeight
  }

  function scrollToTailNextFrame(reason: string): void {
    void nextTick(() => requestAnimationFrame(() => scrollToTail(reason)))
  }

  function requestTailScroll(reason: string, force = false): void {
    if (!force && !followingTail.value) return
    cancelAnimationFrame(frame)
    void nextTick(() => {
      // Two requests in one tick both get this far; the second cancels the first one's frame,
      // leaving a single scroll.
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() => {
        frame = requestAnimationFrame(() => {
          // Asked again because the reader may have scrolled away during the two frames.
          if (!force && !followingTail.value) return
          // Measured first, since the composer's size decides where the list ends.
          measureComposer()
          scrollToTail(reason)
        })
      })
    })
  }

  function requestTailScrollSettled(reason: string): void {
    if (!followingTail.value) return
    requestTailScroll(reason)
    clearTimeout(settleTimer)
    // Repeated calls restart the wait. The second scroll isn't forced, so a reader who has left is
    // not pulled back.
    settleTimer = setTimeout(() => requestTailScroll(`${reason}:settled`), SETTLED_MS)
  }

  onScopeDispose(() => {
    cancelAnimationFrame(frame)
    clearTimeout(settleTimer)
  })

  return {
    followingTail,
    scrollToTail,
    scrollToTailNextFrame,
    scrollToTailIfFollowing(reason) {
      if (followingTail.value) scrollToTailNextFrame(reason)
    },
    requestTailScroll,
    requestTailScrollSettled,
    isNearBottom: () => !listRef.value || isAtBottom(listRef.value),
    // Escaping keeps quotes or backslashes in an id from breaking the selector.
    findMessageElement: (messageId) =>
      listRef.value?.querySelector<HTMLElement>(`[data-message-id="${CSS.escape(messageId)}"]`) ?? null,
    scrollChatBy(delta) {
      if (listRef.value && Number.isFinite(delta) && delta !== 0) listRef.value.scrollTop += delta
    },
  }
}

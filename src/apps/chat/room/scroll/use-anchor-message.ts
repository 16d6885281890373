/*
 * Opens a chat on a given message: leaves the tail, has the block around the message rendered,
 * then scrolls it to the middle and highlights it briefly. It tries again as messages arrive until
 * it has succeeded once for that id, and a change of conversation allows it anew.
 */
import { nextTick, onScopeDispose, readonly, ref, watch, type Ref } from 'vue'
import type { RoomConversation, TailScroll } from '../contracts'
import type { BlockWindowView } from './use-block-window'
import type { ReadingPlace } from './use-reading-place'

const HIGHLIGHT_MS = 1200

/** For a chat that is opened on one of its messages: begins with that one in the middle. */
export function useAnchorMessage(
  room: Pick<RoomConversation, 'conversationId' | 'messages'>,
  anchorMessageId: () => string | undefined,
  listRef: Readonly<Ref<HTMLElement | null>>,
  tail: TailScroll,
  blocks: BlockWindowView,
  place: ReadingPlace,
) {
  const highlightId = ref('')
  // Set only after a successful centring, so later messages don't pull the reader back.
  let centredId = ''
  let isCentring = false
  let highlightTimer: ReturnType<typeof setTimeout> | undefined

  function highlight(id: string): void {
    highlightId.value = id
    clearTimeout(highlightTimer)
    highlightTimer = setTimeout(() => (highlightId.value = ''), HIGHLIGHT_MS)
  }

  function scrollTo(list: HTMLElement, top: number): void {
    // While this is set, the chat's scroll handler neither changes followingTail nor loads more
    // messages.
    isCentring = true
    list.scrollTop = Math.max(0, Math.min(top, list.scrollHeight - list.clientHeight))
    // The browser tells of it before the next frame.
    requestAnimationFrame(() => (isCentring = false))
  }

  function centre(id: string): boolean {
    const list = listRef.value
    const message = tail.findMessageElement(id)
    if (!list || !message) return false
    const [view, row] = [list.getBoundingClientRect(), message.getBoundingClientRect()]
    // With scrollTop 500, the view at 100, the row at 700, and heights of 600 and 100, this gives
    // 500 + 600 - 250 = 850, which leaves 250 px above and below the row.
    scrollTo(list, list.scrollTop + row.top - view.top - (list.clientHeight - row.height) / 2)
    place.holdAt(message)
    highlight(id)
    centredId = id
    return true
  }

  /** A message far from what is shown must be rendered first. */
  async function showAnchorMessage(): Promise<void> {
    const id = anchorMessageId()?.trim()
    if (!id || !room.conversationId.value || id === centredId) return
    // Must come before showMessage: while the tail is followed, the block window renders the last
    // blocks and ignores the target.
    tail.followingTail.value = false
    // If no block holds the message yet, centredId stays unset and the next change in the message
    // count tries again.
    if (!blocks.showMessage(id)) return
    await nextTick()
    centre(id)
  }

  watch(room.conversationId, () => (centredId = ''))
  watch(
    [anchorMessageId, room.conversationId, () => room.messages.value.length],
    () => void showAnchorMessage(),
    { flush: 'post' },
  )
  onScopeDispose(() => clearTimeout(highlightTimer))

  return { highlightId: readonly(highlightId), isCentring: () => isCentring, showAnchorMessage }
}

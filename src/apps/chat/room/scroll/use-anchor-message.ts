import { nextTick, onScopeDispose, readonly, ref, watch, type Ref } from 'vue'
import type { RoomConversation, TailScroll } from '../contracts'
import type { BlockWindowView } from './use-block-window'

const HIGHLIGHT_MS = 1200

/** For a chat that was opened on one of its messages: shows that one in the middle until the reader takes over. */
export function useAnchorMessage(
  room: Pick<RoomConversation, 'conversationId' | 'messages'>,
  anchorMessageId: () => string | undefined,
  listRef: Readonly<Ref<HTMLElement | null>>,
  tail: TailScroll,
  blocks: BlockWindowView,
) {
  const anchorId = anchorMessageId()?.trim() ?? ''
  const isAnchored = ref(anchorId !== '')
  const highlightId = ref('')
  let centredId = ''
  let isCentring = false
  let highlightTimer: ReturnType<typeof setTimeout> | undefined

  function highlight(id: string): void {
    highlightId.value = id
    clearTimeout(highlightTimer)
    highlightTimer = setTimeout(() => (highlightId.value = ''), HIGHLIGHT_MS)
  }

  function scrollTo(list: HTMLElement, top: number): void {
    isCentring = true
    list.scrollTop = Math.max(0, Math.min(top, list.scrollHeight - list.clientHeight))
    // The browser tells of it before the next frame.
    requestAnimationFrame(() => (isCentring = false))
  }

  function centreAnchorMessage(id: string): boolean {
    const list = listRef.value
    const message = tail.findMessageElement(id)
    if (!list || !message) return false
    const [view, row] = [list.getBoundingClientRect(), message.getBoundingClientRect()]
    tail.followingTail.value = false
    isAnchored.value = true
    scrollTo(list, list.scrollTop + row.top - view.top - (list.clientHeight - row.height) / 2)
    if (id !== centredId) highlight(id)
    centredId = id
    return true
  }

  /** A message far from what is shown must be rendered first. */
  async function showAnchorMessage(id: string): Promise<void> {
    if (centreAnchorMessage(id) || !blocks.showMessage(id)) return
    await nextTick()
    centreAnchorMessage(id)
  }

  watch(room.conversationId, () => (centredId = ''))
  watch(
    [anchorMessageId, room.conversationId, () => room.messages.value.length],
    ([anchor, conversationId]) => {
      const id = anchor?.trim()
      if (id && conversationId && id !== centredId) void showAnchorMessage(id)
    },
    { flush: 'post' },
  )
  onScopeDispose(() => clearTimeout(highlightTimer))

  return {
    anchorId,
    isAnchored,
    highlightId: readonly(highlightId),
    isCentring: () => isCentring,
    /** Again, after something around the message has changed its size. */
    recentre: () => void (isAnchored.value && anchorId && centreAnchorMessage(anchorId)),
    showAnchorMessage,
    /** The reader moves on. */
    release: () => void (isAnchored.value = false),
  }
}

export type AnchorMessage = ReturnType<typeof useAnchorMessage>

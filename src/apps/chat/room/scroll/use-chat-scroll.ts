import { nextTick, onMounted, watch, type Ref } from 'vue'
import type { ChatBubbleBlock } from '../../data/rules/bubble-blocks'
import type { RoomConversation, TailScroll } from '../contracts'
import type { RoomPlatform } from '../room-platform'
import { isKeyboardLayoutShifting, type RoomKeyboard } from '../use-room-keyboard'
import {
  isAtBottom,
  isLayoutOnlyScrollChange,
  snapshotOf,
  withClientHeight,
  type ScrollSnapshot,
} from './scroll-rules'
import { useAnchorMessage } from './use-anchor-message'
import { useBlockWindow } from './use-block-window'
import { useOlderMessages } from './use-older-messages'
import { useReadingPlace } from './use-reading-place'

/** What somebody does who scrolls. */
const ACTIONS = ['wheel', 'touchmove', 'pointerdown', 'keydown'] as const

export interface ChatScrollOptions {
  listRef: Readonly<Ref<HTMLElement | null>>
  columnRef: Readonly<Ref<HTMLElement | null>>
  tail: TailScroll
  blocks: Readonly<Ref<readonly ChatBubbleBlock[]>>
  anchorMessageId: () => string | undefined
  platform: RoomPlatform
  /** What moves the list without the reader. */
  composer: () => { keyboardPhase: RoomKeyboard['phase']; isPanelMoving(): boolean }
  onScrolled(): void
}

/**
 * The reader is in one place: at the end of the chat, or at the messages on the screen. What is rendered and how
 * far the list is scrolled both follow from it.
 */
export function useChatScroll(room: RoomConversation, options: ChatScrollOptions) {
  const { listRef, columnRef, platform, composer, tail } = options
  const { followingTail } = tail
  const place = useReadingPlace(listRef, columnRef)
  const blockWindow = useBlockWindow(listRef, columnRef, options.blocks, followingTail, place)
  const anchor = useAnchorMessage(room, options.anchorMessageId, listRef, tail, blockWindow, place)
  const older = useOlderMessages(room, listRef, tail, Boolean(options.anchorMessageId()?.trim()))
  let snapshot: ScrollSnapshot | null = null
  /** Since the list was last led to its end. */
  let hasReaderActed = false

  /** True when the end has moved away from the reader: with the keyboard, with a panel, or as messages grew. */
  function isMovedByLayout(list: HTMLElement): boolean {
    const now = snapshotOf(list)
    const before = snapshot
    snapshot = now
    if (!followingTail.value || isAtBottom(now)) return false
    const hasGrown = now.scrollHeight !== before?.scrollHeight || now.clientHeight !== before.clientHeight
    if (hasGrown && !hasReaderActed) return true
    const { keyboardPhase, isPanelMoving } = composer()
    const layout = {
      phase: keyboardPhase.value,
      clientH: now.clientHeight,
      lastRememberClientH: before?.clientHeight ?? -1,
    }
    if (platform.isAndroidIme && (isPanelMoving() || isKeyboardLayoutShifting(layout))) return true
    return isLayoutOnlyScrollChange(now, withClientHeight(before, now.clientHeight))
  }

  function onChatScroll(): void {
    const list = listRef.value
    // A page that lies below another keeps its place.
    if (!list?.clientHeight) return
    options.onScrolled()
    if (anchor.isCentring()) return
    if (!isMovedByLayout(list)) followingTail.value = isAtBottom(list)
    if (followingTail.value) return
    place.restore()
    blockWindow.follow()
    void older.loadOlderAtTop()
    void older.loadNewerAtBottom()
  }

  /** After every change of what is in the list, before it is painted. */
  function settle(): void {
    const list = listRef.value
    if (!list?.clientHeight) return
    blockWindow.measure()
    if (followingTail.value) {
      tail.scrollToTail('messages-content')
      hasReaderActed = false
    } else place.restore()
    snapshot = snapshotOf(list)
  }

  const onReaderAction = () => (hasReaderActed = true)
  watch(
    listRef,
    (list, _before, onCleanup) => {
      for (const type of ACTIONS) list?.addEventListener(type, onReaderAction, { passive: true })
      onCleanup(() => {
        for (const type of ACTIONS) list?.removeEventListener(type, onReaderAction)
      })
    },
    { flush: 'post', immediate: true },
  )

  watch(followingTail, place.forget, { flush: 'sync' })
  watch(blockWindow.shown, settle, { flush: 'post' })
  watch(room.conversationId, () => {
    blockWindow.forget()
    place.forget()
  })

  watch(
    [columnRef, listRef],
    ([column, list], _before, onCleanup) => {
      if (typeof ResizeObserver === 'undefined') return
      const content = new ResizeObserver(settle)
      const view = new ResizeObserver(() => {
        if (followingTail.value) tail.scrollToTail('list-resize')
        older.backfillOnce()
      })
      if (column) content.observe(column)
      if (list) view.observe(list)
      onCleanup(() => {
        content.disconnect()
        view.disconnect()
      })
    },
    { flush: 'post', immediate: true },
  )

  onMounted(() => {
    if (listRef.value) snapshot = snapshotOf(listRef.value)
    if (options.anchorMessageId()?.trim()) void nextTick(anchor.showAnchorMessage)
    else tail.scrollToTail('mounted')
    older.backfillOnce()
  })

  return {
    shown: blockWindow.shown,
    highlightId: anchor.highlightId,
    older,
    onChatScroll,
  }
}

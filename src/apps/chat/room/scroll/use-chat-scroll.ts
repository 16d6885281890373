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
import { useHeldView } from './use-held-view'
import { useOlderMessages } from './use-older-messages'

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

/** The chat's one scroll position: at the newest message, at an old one, or wherever the reader is. */
export function useChatScroll(room: RoomConversation, options: ChatScrollOptions) {
  const { listRef, columnRef, platform, composer, tail } = options
  const { isAndroidIme, isIosNative } = platform
  const blockWindow = useBlockWindow(listRef, columnRef, options.blocks)
  const heldView = useHeldView(listRef, columnRef)
  const { followingTail } = tail
  const anchor = useAnchorMessage(room, options.anchorMessageId, listRef, tail, blockWindow)
  const { isAnchored, anchorId } = anchor
  const older = useOlderMessages(room, listRef, tail, anchorId !== '')
  let snapshot: ScrollSnapshot | null = null
  let knownHeight = -1

  /** True when the list has moved by itself: with the keyboard, with a panel, or around messages that came. */
  function isMovedByLayout(list: HTMLElement): boolean {
    const now = snapshotOf(list)
    const { keyboardPhase, isPanelMoving } = composer()
    if (isAndroidIme) {
      const layout = {
        phase: keyboardPhase.value,
        clientH: now.clientHeight,
        lastRememberClientH: knownHeight,
      }
      if (!isPanelMoving()) knownHeight = now.clientHeight
      if (isPanelMoving() || isKeyboardLayoutShifting(layout)) {
        snapshot = withClientHeight(snapshot, now.clientHeight)
        return true
      }
    }
    if ((!isAndroidIme && !isIosNative) || isAnchored.value) return false
    const before = snapshot
    snapshot = now
    return followingTail.value && !isAtBottom(now) && isLayoutOnlyScrollChange(now, before)
  }

  function onChatScroll(): void {
    const list = listRef.value
    if (!list) return
    options.onScrolled()
    if (anchor.isCentring()) {
      heldView.note()
      return
    }
    if (!isMovedByLayout(list)) followingTail.value = !isAnchored.value && isAtBottom(list)
    if (followingTail.value) heldView.note()
    else heldView.hold()
    blockWindow.follow()
    void older.loadOlderAtTop()
  }

  /** After every change of what is in the list, before it is painted. */
  function settle(): void {
    blockWindow.measure()
    if (isAnchored.value && anchorId) anchor.recentre()
    else if (followingTail.value) tail.scrollToTail('messages-content')
    else heldView.hold()
  }

  watch(blockWindow.shown, settle, { flush: 'post' })
  watch(room.conversationId, () => {
    blockWindow.forget()
    snapshot = null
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
    if (listRef.value && (isIosNative || isAndroidIme)) snapshot = snapshotOf(listRef.value)
    if (anchorId) void nextTick(() => anchor.showAnchorMessage(anchorId))
    else tail.scrollToTail('mounted')
    older.backfillOnce()
  })

  return { anchor, shown: blockWindow.shown, showTail: blockWindow.showTail, onChatScroll }
}

/*
 * Runs two diagnostics for an open room: a monitor that looks for content under the root element,
 * and a watchdog that is fed the room's state. They start together after mounting, start anew when
 * the conversation changes and stop before unmounting. Both draw on the snapshot made by
 * `entryState`.
 */
import { nextTick, onBeforeUnmount, onMounted, watch, type Ref } from 'vue'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { createPageHealthMonitor, type PageHealthMonitor } from '@/shell/navigation/page-health-monitor'
import { CHAT_APP_ID } from '../../data/chat-state'
import type { ChatBubbleBlock } from '../../data/rules/bubble-blocks'
import { createChatEntryWatchdog, type ChatEntryState } from '../../diagnostics/chat-entry-watchdog'
import type { ChatRoomProps, RoomFacts } from './use-room-conversation'
import type { RoomLoading } from './use-room-loading'

/**
 * The loading line is listed too, so a room that is still loading has matching content.
 */
const CONTENT = '.chat-header,.chat-block,.chat-composer-stack,.chat-history-loading'

/** Reports a chat that was opened and stays empty. */
export function useRoomHealth(
  props: Readonly<ChatRoomProps>,
  room: RoomFacts,
  rootRef: Readonly<Ref<HTMLElement | null>>,
  blocks: Readonly<Ref<readonly ChatBubbleBlock[]>>,
  { chatErrorCode, loadingVisible }: RoomLoading,
): void {
  const mask = useEffectiveMask()
  let monitor: PageHealthMonitor | undefined
  let watchdog: ReturnType<typeof createChatEntryWatchdog> | undefined

  // Reads the refs anew on each call. It also serves as a watch source below, so each ref read
  // here makes the watchdog update when it changes.
  const entryState = (): ChatEntryState => ({
    conversationLocalId: room.conversationId.value || null,
    activeMaskCharacterId: mask.characterId.value,
    virtualAccountId: mask.virtualAccountId.value,
    rawMessageCount: room.messages.value.length,
    messageBlockCount: blocks.value.length,
    hasChatError: chatErrorCode.value !== null,
    chatErrorCode: chatErrorCode.value,
    loadingVisible: loadingVisible.value,
    entrySource: props.entrySource ?? null,
  })

  // Names the first thing missing, in the order in which one depends on the other. 12 messages
  // with 0 blocks give 'chat_message_blocks_empty'; 12 messages with 9 blocks give
  // 'chat_visible_content_missing'.
  function blankStage(): string {
    const { conversationLocalId, virtualAccountId, rawMessageCount, messageBlockCount } = entryState()
    if (!conversationLocalId) return 'chat_conversation_missing'
    if (!virtualAccountId) return 'chat_mask_missing'
    if (!rawMessageCount) return 'chat_messages_missing'
    return messageBlockCount ? 'chat_visible_content_missing' : 'chat_message_blocks_empty'
  }

  function stop(): void {
    monitor?.stop()
    watchdog?.stop()
  }

  // Stops the earlier pair first; otherwise a change of conversation would leave two monitors
  // running.
  function start(): void {
    stop()
    const { conversationLocalId, anchorMessageId, entrySource } = props
    monitor = createPageHealthMonitor({
      rootRef,
      context: {
        pageId: `${CHAT_APP_ID}:ChatRoom`,
        appId: CHAT_APP_ID,
        pageName: 'ChatRoom',
        routeKey: room.conversationId.value || 'missing-conversation',
        kind: 'wechat-chat-room',
        props: { conversationLocalId, anchorMessageId, entrySource },
      },
      contentSelector: CONTENT,
      suppressLifecycleEvents: true,
      extra() {
        const { loadingVisible: _loading, ...state } = entryState()
        return state
      },
      blankStage,
    })
    watchdog = createChatEntryWatchdog(entryState(), { emitStarted: false, entryId: props.entryHealthId })
  }

  // The watch below isn't immediate, so this is the first start, one tick after mounting.
  onMounted(() => void nextTick(start))
  watch(room.conversationId, start, { flush: 'post' })
  // The watchdog doesn't exist before the first start, hence the `?.`.
  watch(entryState, (state) => watchdog?.update(state), { flush: 'post' })
  onBeforeUnmount(stop)
}

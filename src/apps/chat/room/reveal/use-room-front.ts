/*
 * Combines the app's visibility, the page stack and the end of the entrance into one flag,
 * isInFront. A synchronous watcher feeds each change of that flag, with the current time, into a
 * state record that callers read through frontState(). The listeners live as long as the scope
 * that called it.
 */
import { computed, onScopeDispose, ref, watch, type Ref } from 'vue'
import { CHAT_APP_ID } from '@/apps/chat/data/chat-state'
import { isPageVisible, onPageVisibilityChange } from '@/core/gateway/page-visibility'
import { useWechat } from '@/core/root/use-wechat'
import { activeChatConversationId, chatPageStack } from '@/shell/navigation/chat-page-stack'
import { currentRoute } from '@/shell/navigation/route-stack'
import { trackScreenFront, type ScreenFrontState } from '../../data/rules/reveal-rules'

/** Whether the user looks at this chat, and since when. */
export function useRoomFront(
  conversationId: Readonly<Ref<string>>,
  hasEntered: Readonly<Ref<boolean>>,
  stackEntryKey?: string,
) {
  const wechat = useWechat()
  const isAppVisible = ref(false)
  // Both sources must agree; either one reporting hidden is enough to make this false.
  const look = (): void => void (isAppVisible.value = isPageVisible() && !document.hidden)
  // The listeners only report changes, so the starting value has to be read once here.
  look()
  document.addEventListener('visibilitychange', look)
  const stopListening = onPageVisibilityChange(look)
  onScopeDispose(() => {
    document.removeEventListener('visibilitychange', look)
    stopListening()
  })

  /** No other page lies over the chat: neither one of the chat app nor another app's. */
  const isFrontChat = computed(
    () =>
      currentRoute.value.appId === CHAT_APP_ID &&
      (!stackEntryKey || chatPageStack.value.at(-1)?.innerKey === stackEntryKey) &&
      conversationId.value !== '' &&
      activeChatConversationId(chatPageStack.value, wechat.activeConversationId) === conversationId.value,
  )
  const isInFront = computed(() => isAppVisible.value && isFrontChat.value && hasEntered.value)

  // A plain variable, not reactive: a computed that calls frontState() isn't rerun when it
  // changes.
  let front: ScreenFrontState = { inFront: false, shownAtMs: 0 }
  const track = (isNow: boolean): void => void (front = trackScreenFront(front, isNow, Date.now()))
  // Sync, so that Date.now() is taken at the change itself and frontState() is already current for
  // code that runs right after.
  watch(isInFront, track, { immediate: true, flush: 'sync' })

  return { isAppVisible, isFrontChat, isInFront, frontState: () => front }
}

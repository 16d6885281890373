/*
 * Marks a memo as opened on the server when its id appears or changes, and tries again 1.6 s after
 * a failure. The watcher ends the earlier run before it starts a new one, and the end of the scope
 * ends the last.
 */
import { onScopeDispose, watch, type ComputedRef } from 'vue'
import type { ChatMessage } from '@/apps/chat/data/rules/chat-message'
import { isVoiceMemoMessage, isVoiceMemoOpened } from '@/apps/chat/data/rules/voice-memo'
import { useWechat } from '@/core/root/use-wechat'

const VOICE_MEMO_OPEN_RETRY_MS = 1600

/** Tells the server that the memo has been opened, until it knows. */
export function useMemoOpened(
  memo: ComputedRef<ChatMessage | null>,
  conversationLocalId: () => string,
): void {
  const { openVoiceMemo } = useWechat()
  let timer: ReturnType<typeof setTimeout> | undefined
  let run = 0

  async function tell(): Promise<void> {
    const message = memo.value
    if (!message || !isVoiceMemoMessage(message) || isVoiceMemoOpened(message.metadata)) return
    const own = run
    try {
      await openVoiceMemo(conversationLocalId(), message.id)
    } catch (error) {
      console.debug('[cw-voice] memo not marked as opened', error)
      // Without this check, a request that fails after `stop` would set a timer for a memo that is
      // gone.
      if (own === run) timer = setTimeout(tell, VOICE_MEMO_OPEN_RETRY_MS)
    }
  }

  function stop(): void {
    run += 1
    clearTimeout(timer)
  }

  watch(
    () => memo.value?.id,
    () => {
      stop()
      void tell()
    },
    { immediate: true },
  )
  onScopeDispose(stop)
}

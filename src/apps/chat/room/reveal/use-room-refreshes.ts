import { onScopeDispose, watch, type Ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import type { ChatMessage } from '../../data/rules/chat-message'
import type { RoomConversation } from '../contracts'
import { useTimers } from './use-timers'

/** After each sent message, in case its answer got lost on the way. */
const CATCH_UP_MS = [8000, 30_000, 90_000, 180_000]
const AFTER_TYPING_MS = 350
const POLL_MS = { whenDue: 250, first: 3000, next: 5000 }

export interface RoomRefreshTriggers {
  isInFront: Readonly<Ref<boolean>>
  isThinking: Readonly<Ref<boolean>>
  /** Messages whose display text is being made. */
  awaited: Readonly<Ref<readonly ChatMessage[]>>
}

/** Reads the newest messages again whenever some may have been missed. Returns what follows a sent message. */
export function useRoomRefreshes(
  { conversationId }: RoomConversation,
  { isInFront, isThinking, awaited }: RoomRefreshTriggers,
): (conversationId: string) => void {
  const wechat = useWechat()
  const catchUps = useTimers()
  const settling = useTimers()
  const polls = useTimers()

  /** Several who ask at once get one refresh, and a reader of old messages stays where they are. */
  function refresh(): void {
    if (conversationId.value) wechat.refreshMessagesBestEffort(conversationId.value)
  }

  let lastInFront = ''
  watch(
    isInFront,
    (isIn) => {
      if (!isIn) return
      // The first time it has just been loaded.
      if (lastInFront === conversationId.value) refresh()
      lastInFront = conversationId.value
    },
    { immediate: true },
  )
  window.addEventListener('focus', refresh)
  onScopeDispose(() => window.removeEventListener('focus', refresh))
  watch(isThinking, (isOn) => {
    settling.clear()
    if (!isOn) settling.after(AFTER_TYPING_MS, refresh)
  })

  function poll(delayMs: number): void {
    polls.after(delayMs, () => {
      refresh()
      poll(POLL_MS.next)
    })
  }
  watch(
    () => awaited.value.map(({ id }) => id).join(),
    (ids) => {
      polls.clear()
      if (!ids) return
      const isDue = awaited.value.some(
        ({ languageGateRefreshAt: at }) => at !== undefined && Date.parse(at) <= Date.now(),
      )
      poll(isDue ? POLL_MS.whenDue : POLL_MS.first)
    },
    { immediate: true },
  )

  return function armReplyCatchUp(sentTo) {
    catchUps.clear()
    for (const ms of CATCH_UP_MS) catchUps.after(ms, () => conversationId.value === sentTo && refresh())
  }
}

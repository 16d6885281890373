/*
 * Watches the conversation, the acting account and the roster, and loads the members once the
 * first two are known and the third is missing. A failed load is only logged; the next change of a
 * watched value tries again.
 */
import { watch } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import type { RoomFacts } from './use-room-conversation'

/** A group's members are loaded when the room needs them and doesn't know them. */
export function useGroupRoster({ conversationId, isGroup, roster }: RoomFacts): void {
  const { loadGroupRoster } = useWechat()
  const { virtualAccountId } = useEffectiveMask()
  watch(
    [conversationId, virtualAccountId, isGroup, roster],
    ([id, account]) => {
      if (!isGroup.value || !id || !account || roster.value) return
      loadGroupRoster(id, account).catch((error: unknown) =>
        console.warn('[cw-wechat] group roster not loaded', error),
      )
    },
    { immediate: true },
  )
}

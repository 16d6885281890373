import { computed, type Ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { pickTypingTicket } from '../typing-title-timeline'
import { useTypingTitleTimeline } from '../use-typing-title-timeline'

/** Whether somebody else writes an answer on the server, and whether the title says so just now. */
export function useThinking(conversationId: Readonly<Ref<string>>) {
  const wechat = useWechat()
  const mask = useEffectiveMask()
  const ticket = computed(() => {
    const entries = Object.entries(wechat.state.value.typing[conversationId.value] ?? {})
    return pickTypingTicket(
      entries.map(([ticketId, entry]) => ({ ticketId, ...entry })),
      mask.characterId.value,
    )
  })
  return {
    isThinking: computed(() => ticket.value !== null),
    isTitleOn: useTypingTitleTimeline(conversationId, ticket).visible,
  }
}

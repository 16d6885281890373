/*
 * Turns a typing ticket into a flag that goes on and off along a timeline. start builds the
 * timeline from the ticket's id, and each tick sets the flag and plans the next tick at the next
 * boundary. Only one timer runs at a time.
 */
import { onScopeDispose, readonly, ref, watch, type Ref } from 'vue'
import {
  buildTypingTimeline,
  isTypingVisibleAt,
  nextTypingBoundary,
  seededTypingRandom,
  TYPING_WINDOW_MS,
  type TypingTicket,
} from './typing-title-timeline'

/** Whether the title says that somebody writes: with pauses, as a person types. */
export function useTypingTitleTimeline(
  conversationId: Readonly<Ref<string>>,
  ticket: Readonly<Ref<TypingTicket | null>>,
): { visible: Readonly<Ref<boolean>> } {
  const visible = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  function start({ ticketId, expiresAt }: TypingTicket): void {
    // Counted back from the expiry, so a ticket picked up 3 s late begins at elapsed 3000 and not
    // at zero.
    const startedAt = expiresAt - TYPING_WINDOW_MS
    const timeline = buildTypingTimeline(seededTypingRandom(ticketId), TYPING_WINDOW_MS)
    const tick = (): void => {
      const elapsed = Date.now() - startedAt
      visible.value = isTypingVisibleAt(elapsed, timeline, TYPING_WINDOW_MS)
      const next = nextTypingBoundary(elapsed, timeline, TYPING_WINDOW_MS)
      // When no boundary is left, the chain of timers ends.
      if (next !== null) timer = setTimeout(tick, Math.max(0, next - elapsed))
    }
    tick()
  }

  // A later expiry of the same ticket doesn't begin the typing anew.
  watch(
    [conversationId, () => ticket.value?.ticketId],
    () => {
      clearTimeout(timer)
      visible.value = false
      if (conversationId.value && ticket.value) start(ticket.value)
    },
    { immediate: true },
  )
  onScopeDispose(() => clearTimeout(timer))

  return { visible: readonly(visible) }
}

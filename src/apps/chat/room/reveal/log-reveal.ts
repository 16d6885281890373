/*
 * Writes the reveal's events to the chat log: single messages on request, and the typing title
 * through watchers that only read the state handed to them.
 */
import { computed, watch, type Ref } from 'vue'
import { logChatReveal, shortLogId } from '../../data/reveal-log'
import type { ChatMessage } from '../../data/rules/chat-message'
import type { HeldMessages } from './use-held-messages'

/** One line for each message. */
export function logMessages(event: string, messages: readonly ChatMessage[]): void {
  for (const { id } of messages) logChatReveal(event, { id: shortLogId(id) })
}

/** Tells whenever the title changes, and why. */
export function logTypingTitle(title: {
  isShown: Readonly<Ref<boolean>>
  isThinking: Readonly<Ref<boolean>>
  held: HeldMessages
  awaited: Readonly<Ref<readonly ChatMessage[]>>
}): void {
  const { isShown, isThinking, held, awaited } = title
  // The first match wins, so the order matters: with a message held as "typing" while isThinking
  // is also true, the reason is "local-reveal", not "remote-thinking".
  const why = computed(() => {
    if (held.isAny('typing', 'thinking')) return 'local-reveal'
    if (held.isAny('accompanying')) return 'cohort-hold'
    if (held.isAny('composing')) return 'gate-reveal'
    if (isThinking.value) return 'remote-thinking'
    if (held.isAny('preparing')) return 'gate-wait-held'
    return awaited.value.length ? 'gate-hidden-no-title' : 'off'
  })
  // Not immediate, so the starting state isn't logged; a change in the number of held messages is
  // enough for a new line.
  watch([isShown, why, () => held.holds.value.size], ([on, reason, hidden]) =>
    logChatReveal('typing-title', { on, why: reason, hidden, gates: awaited.value.length }),
  )
  // Thinking has ended while display texts are still awaited.
  watch(isThinking, (isOn) => {
    if (!isOn && awaited.value.length) logChatReveal('typing-gap', { gates: awaited.value.length })
  })
}

import { shallowRef } from 'vue'
import type { ChatMessage } from '../../data/rules/chat-message'
import { logChatReveal, shortLogId } from '../../data/reveal-log'

/** Why a stored message isn't on the screen yet. */
export type Hold =
  /** Its display text is being made. */
  | 'preparing'
  /** A picture that belongs to such a text. */
  | 'accompanying'
  /** A picture that waits a moment for a text to go with it. */
  | 'gathering'
  /** A lone reply, while somebody still thinks. */
  | 'thinking'
  /** Its turn comes after a pause; the title rests meanwhile. */
  | 'resting'
  /** The same after its display text was made; the title goes on. */
  | 'composing'
  | 'typing'

const LOG_NAMES: Record<Hold, string> = {
  preparing: 'hold',
  accompanying: 'cohort-hold',
  gathering: 'coalesce-hold',
  thinking: 'thinking-hold',
  resting: 'queue',
  composing: 'queue',
  typing: 'typing-on',
}

export type HeldMessages = ReturnType<typeof useHeldMessages>

export function useHeldMessages() {
  const holds = shallowRef<ReadonlyMap<string, Hold>>(new Map())

  function keepWhere(isKept: (id: string) => boolean): void {
    const kept = [...holds.value].filter(([id]) => isKept(id))
    if (kept.length < holds.value.size) holds.value = new Map(kept)
  }

  return {
    holds,
    hold(messages: readonly ChatMessage[], reason: Hold): void {
      const news = messages.filter(({ id }) => holds.value.get(id) !== reason)
      if (!news.length) return
      holds.value = new Map([...holds.value, ...news.map(({ id }) => [id, reason] as const)])
      for (const { id } of news) logChatReveal(LOG_NAMES[reason], { id: shortLogId(id) })
    },
    release: (ids: readonly string[]) => keepWhere((id) => !ids.includes(id)),
    keepWhere,
    isAny: (...reasons: Hold[]) => [...holds.value.values()].some((reason) => reasons.includes(reason)),
    /** Of these messages, those held for this reason. */
    heldFor: (reason: Hold, messages: readonly ChatMessage[]) =>
      messages.filter(({ id }) => holds.value.get(id) === reason),
  }
}

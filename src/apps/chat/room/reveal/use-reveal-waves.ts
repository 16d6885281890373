import { shallowRef, type Ref } from 'vue'
import { logChatReveal, shortLogId } from '../../data/reveal-log'
import type { ChatMessage } from '../../data/rules/chat-message'
import { hasLaterMessage } from '../../data/rules/reveal-rules'
import { AFTER_FIRST_MS, paceOf } from './pacing'
import type { HeldMessages } from './use-held-messages'
import { useTimers } from './use-timers'

/** How long a bubble plays its entrance. */
const POP_IN_MS = 260

export interface RevealWaveOptions {
  visibleMessages: Readonly<Ref<readonly ChatMessage[]>>
  onShown(): void
  /** All of a wave that had to wait for display texts. */
  onPreparedShown(ids: string[]): void
}

/** Shows messages one after the other, each after a pause and the time that typing it takes. */
export function useRevealWaves(held: HeldMessages, options: RevealWaveOptions) {
  const popInIds = shallowRef<ReadonlySet<string>>(new Set())
  const reveals = useTimers()
  const entrances = useTimers()
  /** When everything planned so far is on the screen. */
  let freeAt = 0

  function show(message: ChatMessage, batch: readonly ChatMessage[], how: 'first' | 'timer'): void {
    const { id } = message
    held.release([id])
    if (how === 'timer') logChatReveal('typing-off', { id: shortLogId(id) })
    logChatReveal('show', { id: shortLogId(id), how })
    // Above others it just stands there: the eye is further down.
    if (!hasLaterMessage(message, options.visibleMessages.value, new Set(batch.map((each) => each.id)))) {
      popInIds.value = new Set([...popInIds.value, id])
      entrances.after(POP_IN_MS, () => {
        popInIds.value = new Set([...popInIds.value].filter((each) => each !== id))
      })
    }
    options.onShown()
  }

  /** In the order given. */
  function plan(batch: readonly ChatMessage[], wasPrepared: boolean): void {
    const now = Date.now()
    held.release(batch.map(({ id }) => id))
    // A picture that only gathers company doesn't count.
    const isIdle = freeAt <= now && [...held.holds.value.values()].every((reason) => reason === 'gathering')
    let at = Math.max(now, freeAt)
    batch.forEach((message, index) => {
      if (index === 0 && isIdle && !wasPrepared) {
        show(message, batch, 'first')
        at = now + AFTER_FIRST_MS
        return
      }
      const { pauseMs, typingMs } = paceOf(message, index, wasPrepared)
      held.hold([message], wasPrepared ? 'composing' : 'resting')
      reveals.after(at + pauseMs - now, () => held.hold([message], 'typing'))
      at += pauseMs + typingMs
      reveals.after(at - now, () => show(message, batch, 'timer'))
      logChatReveal('plan', {
        id: shortLogId(message.id),
        pause: Math.round(pauseMs),
        typeMs: Math.round(typingMs),
        at: Math.round(at),
        gateWave: wasPrepared,
      })
    })
    freeAt = at
    if (wasPrepared) reveals.after(at - now, () => options.onPreparedShown(batch.map(({ id }) => id)))
  }

  return {
    popInIds,
    plan,
    cancel(): void {
      reveals.clear()
      freeAt = 0
    },
  }
}

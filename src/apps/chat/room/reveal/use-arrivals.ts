import { computed, watch, type Ref } from 'vue'
import type { ChatMessage } from '../../data/rules/chat-message'
import { releaseHeldReplies } from '../../data/rules/held-replies'
import { compareChatMessages, messageCreatedAtMs } from '../../data/rules/message-order'
import type { RoomTranslation } from '../use-room-translation'
import { isAwaitingDisplayText, isMediaMessage } from './message-tests'
import { logMessages } from './log-reveal'
import type { HeldMessages } from './use-held-messages'
import { useTimers } from './use-timers'

/** How long a picture waits for a text to go with it. */
const GATHER_MS = 100
/** A display text that is older than this and still not there holds up nothing else. */
const PATIENCE_MS = 180_000

export interface ArrivalOptions {
  messages: Readonly<Ref<readonly ChatMessage[]>>
  held: HeldMessages
  isThinking: Readonly<Ref<boolean>>
  translation: Pick<RoomTranslation, 'holdTranslations'>
  /** Shows them one after the other; `wasPrepared` when they had to wait for display texts. */
  plan(batch: readonly ChatMessage[], wasPrepared: boolean): void
}

const idsOf = (messages: readonly ChatMessage[]): string[] => messages.map(({ id }) => id)
const needsDisplayText = ({ requiresLanguageGate }: ChatMessage): boolean => requiresLanguageGate === true

/** Decides what of a character's new messages shows now, and what waits for company. */
export function useArrivals({ messages, held, isThinking, translation, plan }: ArrivalOptions) {
  const gathering = useTimers()
  const patience = useTimers()
  const awaited = computed(() => messages.value.filter(isAwaitingDisplayText))
  const isPreparing = (): boolean =>
    held.heldFor('preparing', messages.value).some(isPatient) || awaited.value.some(isPatient)
  const isPatient = (message: ChatMessage) => messageCreatedAtMs(message) + PATIENCE_MS > Date.now()

  /** Pictures don't overtake a text that is still being prepared. */
  function reveal(batch: readonly ChatMessage[], prepared: readonly ChatMessage[] = []): void {
    const waiting = isPreparing() ? batch.filter(isMediaMessage) : []
    held.hold(waiting, 'accompanying')
    const ready = [...batch.filter((message) => !waiting.includes(message)), ...prepared]
    if (ready.length)
      plan(ready.sort(compareChatMessages), prepared.length > 0 || ready.some(needsDisplayText))
  }

  /** What waited for display texts, once all of them are there. */
  function takePrepared(): ChatMessage[] {
    const preparing = held.heldFor('preparing', messages.value)
    if (preparing.some(isAwaitingDisplayText)) return []
    held.release(idsOf(preparing))
    logMessages('release', preparing)
    if (isPreparing()) return preparing
    const accompanying = held.heldFor('accompanying', messages.value)
    logMessages('cohort-release', accompanying)
    return [...preparing, ...accompanying]
  }

  /** A lone reply waits while somebody still thinks; the next one frees both. */
  function passThinking(arrived: readonly ChatMessage[]): ChatMessage[] {
    const waiting = held.heldFor('thinking', messages.value)
    const { hold, enqueue } = releaseHeldReplies({
      thinking: isThinking.value,
      incomingReady: arrived.length ? [...waiting, ...arrived] : [],
      held: waiting,
    })
    held.hold(hold, 'thinking')
    return enqueue
  }

  function gather(pictures: readonly ChatMessage[]): void {
    if (!pictures.length) return
    held.hold(pictures, 'gathering')
    gathering.clear()
    gathering.after(GATHER_MS, () => {
      const gathered = held.heldFor('gathering', messages.value)
      logMessages('coalesce-flush', gathered)
      reveal(gathered)
    })
  }

  /** Also after a change that brought nothing new: what was awaited may be there. */
  function takeIn(arrived: readonly ChatMessage[]): void {
    held.hold(arrived.filter(isAwaitingDisplayText), 'preparing')
    translation.holdTranslations(idsOf(arrived.filter(needsDisplayText)))
    const ready = arrived.filter((message) => !isAwaitingDisplayText(message))

    const writers = ready.filter((message) => !isMediaMessage(message))
    const hasCompany = (picture: ChatMessage) =>
      writers.some(({ senderCharacterId }) => senderCharacterId === picture.senderCharacterId)
    const lone = isThinking.value
      ? []
      : ready.filter((message) => isMediaMessage(message) && !hasCompany(message))
    gather(lone)
    const joined = held.heldFor('gathering', messages.value).filter(hasCompany)
    logMessages('coalesce-promote', joined)
    const together = ready.filter((message) => !lone.includes(message))
    reveal(passThinking([...joined, ...together]), takePrepared())
  }

  watch(isThinking, (isOn) => {
    if (!isOn) reveal(passThinking([]))
  })
  // A text whose display text never comes lets go of its pictures in the end.
  watch(awaited, (texts) => {
    patience.clear()
    const newest = Math.max(...texts.map(messageCreatedAtMs))
    if (texts.length) patience.after(newest + PATIENCE_MS - Date.now(), releaseAccompanying)
  })

  function releaseAccompanying(): void {
    const accompanying = held.heldFor('accompanying', messages.value)
    if (accompanying.length && !isPreparing()) plan(accompanying, true)
  }

  return { awaited, takeIn, stopGathering: gathering.clear }
}

/*
 * Watches the room's messages and its own bubbles together, and marks a bubble as stored once a
 * message carries its id.
 */
import { watch } from 'vue'
import type { RoomConversation } from '../contracts'

/** Remembers which of the room's own bubbles the server's messages have replaced. */
export function useStoredTemps({ messages, temps }: Pick<RoomConversation, 'messages' | 'temps'>): void {
  watch(
    [messages, temps],
    () => {
      const waiting = new Set(temps.value.filter(({ isStored }) => !isStored).map(({ tempId }) => tempId))
      if (!waiting.size) return
      const stored = new Set(messages.value.map(({ clientMessageId }) => clientMessageId))
      // Writing temps sets off this same watcher again. Leaving when no waiting bubble has arrived
      // is what ends that round.
      if (![...waiting].some((id) => stored.has(id))) return
      temps.value = temps.value.map((temp) => (stored.has(temp.tempId) ? { ...temp, isStored: true } : temp))
    },
    { immediate: true },
  )
}

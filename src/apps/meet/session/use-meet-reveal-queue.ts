/*
 * Reveals hidden rows in list order through a chain of timers: a pause, a typing phase, the
 * reveal, then a gap. `busy` covers the whole chain, so only one row is under way at a time. The
 * watcher starts the chain, and `goOn` leads from one row to the next.
 */
import { computed, onBeforeUnmount, ref, watch } from 'vue'
import type { MeetMessageRow } from '../data/meet-rows'

const GAP_MS = 240

export const meetRevealPreDelay = (): number => 200 + Math.random() * 250

export function meetTypingDelay(length: number): number {
  // 10 characters give 420 + 280 = 700 ms plus up to 220. From 33 characters on the length part
  // stays at 900, and the sum is cut at 1400.
  return Math.min(1400, 420 + Math.min(900, 28 * Math.max(0, length)) + Math.random() * 220)
}

export const meetTypingLength = ({ requiresLanguageGate, text }: MeetMessageRow): number =>
  requiresLanguageGate ? 4 : text.length

/** Shows the characters' lines one after the other, each after a while of typing. */
export function useMeetRevealQueue(
  rows: () => readonly MeetMessageRow[],
  isEnabled: () => boolean,
  reveal: (messageId: string) => void,
) {
  const typingId = ref<string | null>(null)
  const busy = ref(false)
  const timers = new Set<ReturnType<typeof setTimeout>>()

  const hiddenRow = (id: string | null) => rows().find((row) => row.messageId === id && !row.revealed)
  const hasHidden = computed(() => rows().some(({ revealed }) => !revealed))

  function clearTimers(): void {
    for (const timer of timers) clearTimeout(timer)
    timers.clear()
    typingId.value = null
    busy.value = false
  }

  /** Goes on unless the queue was switched off meanwhile. */
  function after(ms: number, work: () => void): void {
    const timer = setTimeout(() => {
      timers.delete(timer)
      if (isEnabled()) work()
      else clearTimers()
    }, ms)
    timers.add(timer)
  }

  function goOn(): void {
    typingId.value = null
    busy.value = false
    step()
  }

  function step(): void {
    const next = rows().find(({ revealed }) => !revealed)
    if (!isEnabled() || !next) return clearTimers()
    if (busy.value) return
    busy.value = true
    // Only the id is kept, because the row may be replaced, revealed or removed before a timer
    // fires; each stage looks it up again.
    const id = next.messageId
    const typingMs = meetTypingDelay(meetTypingLength(next))
    after(meetRevealPreDelay(), () => {
      if (!hiddenRow(id)) return goOn()
      typingId.value = id
      after(typingMs, () => {
        if (!hiddenRow(id)) return goOn()
        reveal(id)
        typingId.value = null
        // `busy` stays true through the gap, so the watcher, which sees the reveal, can't start
        // the next row early.
        after(GAP_MS, goOn)
      })
    })
  }

  watch(
    [
      isEnabled,
      () =>
        rows()
          .map(({ messageId, revealed }) => `${messageId}:${revealed}`)
          .join(),
    ],
    () => {
      // Rows that arrive during a chain need no start of their own: `step` finds them after the
      // gap.
      if (!isEnabled()) clearTimers()
      else if (!busy.value) step()
    },
    { immediate: true, flush: 'post' },
  )
  onBeforeUnmount(clearTimers)

  return {
    queueTyping: computed(() => typingId.value !== null),
    pendingRevealMessage: computed(() => (typingId.value ? (hiddenRow(typingId.value) ?? null) : null)),
    isRevealing: computed(() => busy.value || typingId.value !== null),
    hasHidden,
    clearTimers,
  }
}

/*
 * Keeps the cards on screen and the payloads still waiting, and tells listeners whenever the
 * visible list is set. A new payload first tries to merge with a visible card, then with a waiting
 * one, and otherwise joins the end of the line. `pump` brings waiting payloads up, at once on an
 * empty screen and else after a delay. Cards leave through `dismiss` or `clear`; the queue itself
 * doesn't time their stay.
 */
import { canMergeBondToasts, mergeBondToasts, type BondToastPayload } from './bond-toast-payload'

/** A card on the screen. */
export interface BondToastItem {
  id: number
  payload: BondToastPayload
}

export interface BondToastTimers {
  setTimeout(work: () => void, ms: number): unknown
  clearTimeout(timer: unknown): void
}

type Listener = (visible: BondToastItem[]) => void

const MOST_VISIBLE = 2
const MOST_WAITING = 5
const STAGGER_MS = 1500

/** Lets few cards onto the screen, one after another, and joins those that tell the same story. */
export function createBondToastQueue({ setTimeout, clearTimeout }: BondToastTimers) {
  const listeners = new Set<Listener>()
  let visible: BondToastItem[] = []
  let waiting: BondToastPayload[] = []
  let lastId = 0
  let stagger: { timer: unknown } | null = null

  function show(next: BondToastItem[]): void {
    visible = next
    for (const listener of listeners) listener([...visible])
  }

  function stopStagger(): void {
    if (stagger) clearTimeout(stagger.timer)
    stagger = null
  }

  function promote(): void {
    const payload = waiting.shift()
    // `clear` doesn't reset the counter, so the id of a card long gone can't dismiss a later one.
    if (payload) show([...visible, { id: ++lastId, payload }])
  }

  function pump(): void {
    if (!waiting.length || visible.length >= MOST_VISIBLE) return
    if (!visible.length) {
      // A delay still running is dropped, since the next card needn't wait on an empty screen; the
      // second `pump` starts a fresh one for the card after it.
      stopStagger()
      promote()
      return pump()
    }
    // At most one delay runs at a time, and further payloads don't push it back.
    stagger ??= {
      timer: setTimeout(() => {
        stagger = null
        if (visible.length < MOST_VISIBLE) promote()
        pump()
      }, STAGGER_MS),
    }
  }

  return {
    enqueue(payload: BondToastPayload): void {
      const shown = visible.find((item) => canMergeBondToasts(item.payload, payload))
      if (shown) {
        // The merged card keeps its id, so it can still be dismissed by the id already handed out.
        const merged = { ...shown, payload: mergeBondToasts(shown.payload, payload) }
        return show(visible.map((item) => (item === shown ? merged : item)))
      }
      const at = waiting.findLastIndex((each) => canMergeBondToasts(each, payload))
      if (at >= 0) {
        waiting[at] = mergeBondToasts(waiting[at]!, payload)
        return
      }
      // With five waiting already, the oldest of them falls out to make room for the new one.
      waiting = [...waiting, payload].slice(-MOST_WAITING)
      pump()
    },
    dismiss(id: number): void {
      if (visible.some((item) => item.id === id)) show(visible.filter((item) => item.id !== id))
      pump()
    },
    clear(): void {
      stopStagger()
      waiting = []
      show([])
    },
    subscribe(listener: Listener): () => void {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    visible: () => [...visible],
    pending: () => [...waiting],
  }
}

/*
 * Clears expired thinking tickets out of the store once a second, with a timer that runs only
 * while some folder has tickets.
 */
import type { MiniAppStore } from '@/core/app-store'
import type { CollectState } from './collect-state'

type Store = MiniAppStore<CollectState>
type Ticket = { expiresAt: number }

const SWEEP_MS = 1000

/** Ends the thinking that no command has ended; it rests while nobody thinks. */
export function sweepThinkingOf(store: Store): void {
  let timer: ReturnType<typeof setInterval> | undefined
  store.subscribe(({ thinking }) => {
    const isAnybody = Object.keys(thinking).length > 0
    // ??= keeps a running timer through further updates. void turns the result into undefined, so
    // that the next ticket can start a new one.
    if (isAnybody) timer ??= setInterval(sweep, SWEEP_MS)
    else timer = void clearInterval(timer)
  })
  const sweep = () => keepThinking(store, (_folderId, _ticketId, { expiresAt }) => expiresAt > Date.now())
}

export function keepThinking(
  store: Store,
  isKept: (folderId: string, ticketId: string, ticket: Ticket) => boolean,
): void {
  const all = Object.entries(store.getState().thinking).flatMap(([folderId, tickets]) =>
    Object.entries(tickets).map(([ticketId, ticket]) => [folderId, ticketId, ticket] as const),
  )
  const kept = all.filter((each) => isKept(...each))
  // Without this, each sweep would update the store even when nothing had expired.
  if (kept.length === all.length) return
  const left: CollectState['thinking'] = {}
  // A folder gets its key only with a kept ticket; an empty folder left behind would keep the
  // timer running.
  for (const [folderId, ticketId, ticket] of kept) (left[folderId] ??= {})[ticketId] = ticket
  store.update({ thinking: left })
}

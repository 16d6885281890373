import type { ChatStore, ChatTyping, ChatTypingEntry } from './chat-state'

const SWEEP_MS = 1000

/** Without the tickets that have run out; the very same map when none has. */
export function withoutExpiredTyping(typing: ChatTyping, now: number): ChatTyping {
  const isLive = (tickets: ChatTypingEntry[]) =>
    tickets.length > 0 && tickets.every(({ expiresAt }) => expiresAt > now)
  if (Object.values(typing).every((tickets) => isLive(Object.values(tickets)))) return typing
  return Object.fromEntries(
    Object.entries(typing).flatMap(([conversation, tickets]) => {
      const live = Object.entries(tickets).filter(([, { expiresAt }]) => expiresAt > now)
      return live.length ? [[conversation, Object.fromEntries(live)]] : []
    }),
  )
}

/** Runs for as long as the app does. */
export function startTypingSweep(store: ChatStore): void {
  setInterval(() => {
    const { typing } = store.getState()
    const live = withoutExpiredTyping(typing, Date.now())
    if (live !== typing) store.update({ typing: live })
  }, SWEEP_MS)
}

import type { Backend } from '../context'

/** Mails and messages end on the developer's terminal. */
export function deliver(to: string, words: string): void {
  console.info(`[local-backend] → ${to}: ${words}`)
}

/** What was sent, for the answer: empty unless the developer has asked to see it there. */
export function shownToDeveloper<Sent extends object>({ settings }: Backend, sent: Sent): Partial<Sent> {
  return settings.showsCodes ? sent : {}
}

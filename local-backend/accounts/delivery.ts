/** Mails and messages end on the developer's terminal. */
export function deliver(to: string, words: string): void {
  console.info(`[local-backend] → ${to}: ${words}`)
}

type Opener = (sessionId: string) => void

let opener: Opener | null = null

/** While its page is open the meet app shows a notified session in place. Returns the way to end that. */
export function registerMeetSessionOpener(open: Opener): () => void {
  opener = open
  return () => {
    if (opener === open) opener = null
  }
}

/** False when nobody has taken it over. */
export function openMeetSessionFromNotification(sessionId: string): boolean {
  opener?.(sessionId)
  return opener !== null
}

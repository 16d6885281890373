interface Shown {
  conversationId: string
  /** The first page of the conversation isn't there yet. */
  isEntering: boolean
}

/** Tells which messages came at the end of a chat while the user was in it: no history, no older pages. */
export function createFreshMessages() {
  let watched = ''
  let lastId: string | undefined
  let fresh = new Set<string>()

  return {
    has: (id: string): boolean => fresh.has(id),
    forget: (): void => fresh.clear(),
    sync(messages: readonly { id: string }[], { conversationId, isEntering }: Shown): void {
      const newest = messages.at(-1)?.id
      if (!conversationId) return
      if (isEntering || conversationId !== watched) {
        watched = isEntering ? '' : conversationId
        lastId = newest
        fresh = new Set()
        return
      }
      if (newest === undefined) return
      const known = messages.findLastIndex(({ id }) => id === lastId)
      if (lastId === undefined || known >= 0) {
        for (const { id } of messages.slice(known + 1)) fresh.add(id)
      }
      lastId = newest
    },
  }
}

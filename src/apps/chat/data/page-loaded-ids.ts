const idsByConversation = new Map<string, Set<string>>()

/** Remembers messages that came with a page or from the archive: they show at once, without the reveal. */
export function markPageLoadedIds(conversationLocalId: string, messages: readonly { id: string }[]): void {
  const ids = messages.map(({ id }) => id.trim()).filter(Boolean)
  if (!ids.length) return
  const known = idsByConversation.get(conversationLocalId) ?? new Set()
  for (const id of ids) known.add(id)
  idsByConversation.set(conversationLocalId, known)
}

export function isPageLoadedId(conversationLocalId: string, id: string): boolean {
  return idsByConversation.get(conversationLocalId)?.has(id.trim()) ?? false
}

export function unmarkPageLoadedIds(conversationLocalId: string, ids: readonly string[]): void {
  const known = idsByConversation.get(conversationLocalId)
  for (const id of ids) known?.delete(id.trim())
  if (!known?.size) idsByConversation.delete(conversationLocalId)
}

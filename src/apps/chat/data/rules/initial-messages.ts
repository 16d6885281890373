/**
 * Whether the chat room still has to load the conversation's first messages for this account. The room
 * remembers `<conversation>:<account>` of the last time.
 */
export function shouldLoadInitialMessages(
  conversationLocalId: string,
  virtualAccountId: string,
  lastLoadedKey: string | null,
): boolean {
  if (!conversationLocalId || !virtualAccountId) return false
  return `${conversationLocalId}:${virtualAccountId}` !== lastLoadedKey
}

/** Where a chat's half-written text is kept: each persona has its own. */
export const chatDraftPlace = (virtualAccountId: string | null, conversationLocalId: string): string =>
  virtualAccountId && conversationLocalId ? `chat:${virtualAccountId}:${conversationLocalId}` : ''

const DIRECT = 'dm:'
const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[1-5][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i

/** The id of the direct conversation of two virtual accounts, in whichever order they are given. */
export function directConversationKey(accountA: string, accountB: string): string {
  const [smaller, larger] = [accountA.trim().toLowerCase(), accountB.trim().toLowerCase()].sort()
  return `${DIRECT}${smaller}:${larger}`
}

/** The other account of a direct conversation, as written in its id. */
export function directConversationPeer(conversationId: string, ownAccount: string): string | null {
  const parts = conversationId.split(':')
  if (!isDirectConversationId(conversationId) || parts.length !== 3) return null
  const [, a = '', b = ''] = parts
  const own = ownAccount.trim().toLowerCase()
  if (own === a.toLowerCase()) return b
  return own === b.toLowerCase() ? a : null
}

export function isDirectConversationId(id: string): boolean {
  return id.startsWith(DIRECT)
}

export function isGroupConversationId(id: string): boolean {
  return UUID.test(id.trim())
}

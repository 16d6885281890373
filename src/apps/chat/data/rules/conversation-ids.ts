import { isUuid } from '@/platform/is-uuid'

const DIRECT = 'dm:'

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
  return isUuid(id)
}

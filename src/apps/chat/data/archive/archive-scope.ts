import type { ChatMessage } from '../rules/chat-message'

const SEPARATOR = '\0'

/** The archive of one conversation of one owner, and what this run of the app knows about it. */
export interface ArchiveScope {
  readonly conversationLocalId: string
  readonly rowPrefix: string
  readonly pageInfoKey: string
  readonly tailKey: string
  /** Rises with every clear; whoever began before it writes nothing more. */
  generation: number
  /** Cleared, and no newest page has been committed since: nothing may be read. */
  clearing: boolean
  /** Messages that a newer page lacked; a late write must not bring them back. */
  deletionMarks: Set<string>
  /** When each message arrived here, as a count over all of them; 0 for those of an earlier run. */
  arrivals: Map<string, number>
  /** Copies that stand in the archive exactly as they are. */
  archived: WeakSet<ChatMessage>
}

const scopes = new Map<string, ArchiveScope>()

/** None when a part is missing. */
export function archiveScope(userId: string, vaId: string, conversationLocalId: string): ArchiveScope | null {
  if (!userId || !vaId || !conversationLocalId) return null
  const path = [userId, vaId, conversationLocalId].join(SEPARATOR)
  const known = scopes.get(path)
  if (known) return known
  const scope: ArchiveScope = {
    conversationLocalId,
    rowPrefix: ['m', path, ''].join(SEPARATOR),
    pageInfoKey: ['p', path].join(SEPARATOR),
    tailKey: ['t', path].join(SEPARATOR),
    generation: 0,
    clearing: false,
    deletionMarks: new Set(),
    arrivals: new Map(),
    archived: new WeakSet(),
  }
  scopes.set(path, scope)
  return scope
}

/** Under these keys lies everything that the archive holds of a user. */
export const userPrefixes = (userId: string): string[] =>
  ['m', 'p', 't'].map((kind) => [kind, userId, ''].join(SEPARATOR))

/** The scopes of a user that this run has used. */
export const scopesOf = (userId: string): ArchiveScope[] =>
  [...scopes].flatMap(([path, scope]) => (path.startsWith(userId + SEPARATOR) ? scope : []))

export function archiveGeneration(userId: string, vaId: string, conversationLocalId: string): number {
  return archiveScope(userId, vaId, conversationLocalId)?.generation ?? 0
}

export const rowKey = (scope: ArchiveScope, messageId: string) => scope.rowPrefix + messageId

/** Optimistic bubbles and messages without an id are never archived. */
export function archivable(messages: readonly ChatMessage[]): ChatMessage[] {
  return messages.filter(({ id }) => id && !id.startsWith('temp:'))
}

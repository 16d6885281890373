import type { Backend } from '../context'
import { findByVirtualAccount, type CharacterRecord } from '../domains/characters'

export interface StoredMessage {
  id: string
  conversationLocalId: string
  /** Nobody's for a system line. */
  senderVirtualAccountId: string | null
  messageKind: string
  body: string
  /** UTC with six fractional digits. */
  createdAt: string
  /** Rising whole number as text. */
  messageOrder: string
  clientMessageId: string | null
  metadata: Record<string, unknown> | null
  isRevoked?: boolean
  revokedAt?: string
  /** Display text and companion translation of a reply in another language. */
  requiresLanguageGate?: boolean
  displayTextStatus?: 'pending' | 'succeeded' | 'failed'
  displayText?: string
  zhTranslation?: string | null
  zhTranslationStatus?: 'pending' | 'succeeded' | null
  canRequestZhTranslation?: boolean
  canResendNpcImage?: boolean
}

export interface Conversation {
  conversationLocalId: string
  conversationId: string
  kind: 'direct' | 'group'
  memberAccounts: string[]
  groupName: string
  groupAvatarUrl: string | null
  createdByUserId: string | null
  lastOrder: number
  createdAt: string
  deletedAt?: string
}

/** What one account sees of a conversation. */
export interface Inbox {
  unread: number
  revision: number
  readThrough: string
  /** Messages up to this order were cleared by the account. */
  clearedThrough: string
  removedIds: string[]
  hidden: boolean
  prefs: Record<string, unknown>
}

interface ChatSlice {
  conversations: Record<string, Conversation>
  messages: Record<string, StoredMessage[]>
  inboxes: Record<string, Inbox>
}

export const chatIn = (backend: Backend): ChatSlice =>
  backend.state.slice<ChatSlice>('chat', () => ({ conversations: {}, messages: {}, inboxes: {} }))

export function directId(a: string, b: string): string {
  return `dm:${[a.trim().toLowerCase(), b.trim().toLowerCase()].sort().join(':')}`
}

export function messagesIn(backend: Backend, conversationLocalId: string): StoredMessage[] {
  return (chatIn(backend).messages[conversationLocalId] ??= [])
}

export function inboxOf(backend: Backend, account: string, conversationLocalId: string): Inbox {
  return (chatIn(backend).inboxes[`${account}|${conversationLocalId}`] ??= {
    unread: 0,
    revision: 1,
    readThrough: '0',
    clearedThrough: '0',
    removedIds: [],
    hidden: false,
    prefs: {},
  })
}

/** The messages that this account still has, oldest first. */
export function visibleMessages(
  backend: Backend,
  account: string,
  conversationLocalId: string,
): StoredMessage[] {
  const { removedIds, clearedThrough } = inboxOf(backend, account, conversationLocalId)
  const removed = new Set(removedIds)
  return messagesIn(backend, conversationLocalId).filter(
    (message) => Number(message.messageOrder) > Number(clearedThrough) && !removed.has(message.id),
  )
}

export function membersOf(backend: Backend, conversation: Conversation): CharacterRecord[] {
  return conversation.memberAccounts.flatMap((account) => findByVirtualAccount(backend, account) ?? [])
}

/** Conversations whose members are all gone, with everything said in them. */
export function dropEmptyConversations(backend: Backend): void {
  const chat = chatIn(backend)
  for (const conversation of Object.values(chat.conversations)) {
    if (membersOf(backend, conversation).length) continue
    const id = conversation.conversationLocalId
    delete chat.conversations[id]
    delete chat.messages[id]
    for (const account of conversation.memberAccounts) delete chat.inboxes[`${account}|${id}`]
  }
  backend.state.changed()
}

let lastInstant = 0
/** Microseconds that never repeat, so that two messages of one moment keep their order. */
export function preciseNow(): string {
  lastInstant = Math.max(Date.now() * 1000, lastInstant + 1)
  const milliseconds = Math.floor(lastInstant / 1000)
  return new Date(milliseconds).toISOString().replace('Z', `${String(lastInstant % 1000).padStart(3, '0')}Z`)
}

/** A text in another language whose display text isn't ready. */
export function isHeldBack({ displayTextStatus }: StoredMessage): boolean {
  return displayTextStatus === 'pending'
}

/** The message that the account's conversation list shows. */
export function listedMessage(
  backend: Backend,
  account: string,
  conversationLocalId: string,
): StoredMessage | undefined {
  return visibleMessages(backend, account, conversationLocalId).findLast((message) => !isHeldBack(message))
}

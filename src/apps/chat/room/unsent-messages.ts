/*
 * Keeps messages that may not have reached the server in local storage, as one JSON list for each
 * user with the newest at the end. Saving and removing read the whole list, change it and write it
 * back, while reading filters it down to one conversation. Storage that fails doesn't throw: reads
 * then give an empty list, and a failed save goes unannounced. Listeners hear of a save by its
 * `clientEventId`, but not of a removal.
 */
import { Listeners } from '@/core/gateway/listeners'
import { LocalStorageAdapter } from '@/platform/storage'
import type { ChatMessageMetadata } from '../data/rules/chat-message'
import { isDictionary } from '../data/rules/read-values'

const KEY_PREFIX = 'corvane.wechat.unsent.v1:'
/**
 * Counts for a user's conversations together, since they share one list. A 21st message pushes out
 * the one saved longest ago, whichever room it belongs to.
 */
const KEPT = 20
const KEPT_METADATA = [
  'stickerId',
  'stickerPackId',
  'stickerTitle',
  'stickerPackTitle',
  'semanticText',
  'imageUrl',
  'mimeType',
  'width',
  'height',
  'isAnimated',
  'mentionScope',
]

export const NOT_DELIVERED_TEXT = '还没送到'

/** A text or sticker that the server may not have. It outlives the room and the app, to be sent again. */
export interface UnsentChatMessage {
  userId: string
  conversationLocalId: string
  body: string
  clientEventId: string
  messageKind: 'text' | 'sticker'
  createdAt: string
  metadata?: ChatMessageMetadata
}

const store = new LocalStorageAdapter()
const saved = new Listeners<[clientEventId: string]>()

export function readUnsentMessages(userId: string, conversationLocalId: string): UnsentChatMessage[] {
  if (!conversationLocalId) return []
  return readAll(userId.trim()).filter((each) => each.conversationLocalId === conversationLocalId)
}

export function saveUnsentMessage(message: UnsentChatMessage): void {
  const userId = message.userId.trim()
  const conversationLocalId = message.conversationLocalId.trim()
  const clientEventId = message.clientEventId.trim()
  // Without these three ids a record could not be found or removed again.
  if (!userId || !conversationLocalId || !clientEventId) return
  const { metadata, body, messageKind, createdAt } = message
  const kept = pickUnsentMessageMetadata(metadata)
  // Saving the same event again replaces its record and moves it to the end, where it counts as
  // newest for the limit.
  const others = readAll(userId).filter((each) => each.clientEventId !== clientEventId)
  const record = { userId, conversationLocalId, body, clientEventId, messageKind, createdAt }
  // Emits after the write has succeeded, so a listener that reads at once finds the message.
  if (writeAll(userId, [...others, kept ? { ...record, metadata: kept } : record])) saved.emit(clientEventId)
}

export function removeUnsentMessage(user: string, clientEventId: string): void {
  const userId = user.trim()
  const all = readAll(userId)
  const others = all.filter((each) => each.clientEventId !== clientEventId)
  if (others.length < all.length) writeAll(userId, others)
}

/** Keeps several open rooms in step. */
export function onUnsentMessageSaved(listener: (clientEventId: string) => void): () => void {
  return saved.add(listener)
}

/** Only what sending again needs. */
export function pickUnsentMessageMetadata(
  metadata: ChatMessageMetadata | null | undefined,
): ChatMessageMetadata | undefined {
  const kept: ChatMessageMetadata = {}
  for (const key of KEPT_METADATA) {
    const value = metadata?.[key]
    // Goes by type, not by truthiness: a `false` or 0 is kept, while null, undefined and objects
    // are dropped.
    if (['string', 'number', 'boolean'].includes(typeof value)) kept[key] = value
  }
  const ids = metadata?.mentionedCharacterIds
  const people = Array.isArray(ids) ? ids.filter((id) => typeof id === 'string' && id.trim()) : []
  if (people.length) kept.mentionedCharacterIds = people
  return Object.keys(kept).length ? kept : undefined
}

function readAll(userId: string): UnsentChatMessage[] {
  if (!userId) return []
  try {
    const stored: unknown = JSON.parse(store.getItem(KEY_PREFIX + userId) ?? '[]')
    // Entries that don't pass are left out here, and so vanish from storage at the next write.
    return Array.isArray(stored) ? stored.filter((each) => isUnsentMessage(each, userId)) : []
  } catch {
    return [] // no storage, or nothing that can be read
  }
}

function writeAll(userId: string, messages: UnsentChatMessage[]): boolean {
  try {
    if (messages.length) store.setItem(KEY_PREFIX + userId, JSON.stringify(messages.slice(-KEPT)))
    else store.removeItem(KEY_PREFIX + userId)
    return true
  } catch {
    return false // the bubble in the room still shows it
  }
}

function isUnsentMessage(value: unknown, userId: string): value is UnsentChatMessage {
  // `userId` must equal the trimmed id used in the key. The metadata isn't looked at here.
  return (
    isDictionary(value) &&
    value.userId === userId &&
    [value.conversationLocalId, value.body, value.clientEventId, value.createdAt].every(
      (field) => typeof field === 'string',
    ) &&
    (value.messageKind === 'text' || value.messageKind === 'sticker')
  )
}

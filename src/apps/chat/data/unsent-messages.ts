/*
 * Keeps messages that may not have reached the server in local storage, one list for each user.
 * Every change reads the whole list, alters it and writes it back, and reading drops records that
 * don't have the expected shape. Storage failures never reach the caller: a failed read gives an
 * empty list and a failed write is passed over. Listeners hear of a save only after it has been
 * written, and not while the message is fresh.
 */
import { Listeners } from '@/core/gateway/listeners'
import { isDictionary, listOf } from '@/platform/read-values'
import { LocalStorageAdapter } from '@/platform/storage'
import type { ChatMessageMetadata } from './rules/chat-message'
import { normalizeChatSendContext } from './rules/normalize-send-context'
import type { ChatSendContext } from './rules/send-context'

/**
 * The user's id follows, so accounts on one device don't share a list. Another prefix would leave
 * the messages already saved unread.
 */
const KEY_PREFIX = 'corvane.wechat.unsent.v1:'
/** Far more than anybody writes without a line. */
const KEPT = 200
/**
 * Plain values only; the list of mentioned people is copied separately because it needs a check of
 * its own.
 */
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
  'quotedMessageId',
  'quotedPreview',
  'quotedSenderCharacterId',
  'displayDuration',
]
/**
 * Serves as the type and as the check on reading: a kind that isn't listed here is dropped when
 * the list is read back.
 */
const KINDS = ['text', 'sticker', 'quote', 'voice', 'image'] as const

export const NOT_DELIVERED_TEXT = '还没送到'

/** Something written that the server may not have. It outlives the room and the app, to be sent again. */
export interface UnsentChatMessage {
  userId: string
  conversationLocalId: string
  body: string
  clientEventId: string
  messageKind: (typeof KINDS)[number]
  createdAt: string
  metadata?: ChatMessageMetadata
  /** The persona who writes, and to whom. */
  virtualAccountId?: string
  context?: ChatSendContext
  /** On its way since a moment ago; whoever shows it needn't say that it's late. */
  isFresh?: boolean
  /** Why the server refused it, while nobody was there to see. */
  refusal?: string
}

const store = new LocalStorageAdapter()
const saved = new Listeners<[clientEventId: string]>()

export function readUnsentMessages(userId: string, conversationLocalId: string): UnsentChatMessage[] {
  if (!conversationLocalId) return []
  return readAll(userId.trim()).filter((each) => each.conversationLocalId === conversationLocalId)
}

/** Everything that a persona wrote and that wasn't refused. */
export function unsentMessagesOf(userId: string, virtualAccountId: string): UnsentChatMessage[] {
  // A record that names its persona must name this one. One that names none counts if the
  // persona's id is a whole part of the conversation's id between colons: room:va1 belongs to va1,
  // room:va10 doesn't.
  return readAll(userId.trim()).filter(
    (each) =>
      !each.refusal &&
      (each.virtualAccountId ?? virtualAccountId) === virtualAccountId &&
      (each.virtualAccountId || each.conversationLocalId.split(':').includes(virtualAccountId)),
  )
}

export function saveUnsentMessage(message: UnsentChatMessage): void {
  const userId = message.userId.trim()
  const conversationLocalId = message.conversationLocalId.trim()
  const clientEventId = message.clientEventId.trim()
  // Without all three ids the record could not be found or removed again.
  if (!userId || !conversationLocalId || !clientEventId) return
  const { metadata, body, messageKind, createdAt, virtualAccountId, context, isFresh, refusal } = message
  const kept = pickUnsentMessageMetadata(metadata)
  // Saving the same event again replaces its record and moves it to the end, where the cut to the
  // newest ones reaches it last.
  const others = readAll(userId).filter((each) => each.clientEventId !== clientEventId)
  // Fields are listed one by one so that nothing else on the object gets stored; empty optional
  // ones are left out.
  const record: UnsentChatMessage = {
    userId,
    conversationLocalId,
    body,
    clientEventId,
    messageKind,
    createdAt,
    ...(kept && { metadata: kept }),
    ...(virtualAccountId && { virtualAccountId }),
    ...(context && { context }),
    ...(isFresh && { isFresh }),
    ...(refusal && { refusal }),
  }
  // A fresh message is stored without notice, and a write that failed isn't announced.
  if (writeAll(userId, [...others, record]) && !isFresh) saved.emit(clientEventId)
}

export function removeUnsentMessage(user: string, clientEventId: string): void {
  const userId = user.trim()
  const all = readAll(userId)
  const others = all.filter((each) => each.clientEventId !== clientEventId)
  // An unknown id changes nothing, so the write is spared.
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
    // Goes by type and not by truth, so 0 and false are kept, while null, objects and lists are
    // dropped.
    if (['string', 'number', 'boolean'].includes(typeof value)) kept[key] = value
  }
  const ids = metadata?.mentionedCharacterIds
  const people = Array.isArray(ids) ? ids.filter((id) => typeof id === 'string' && id.trim()) : []
  if (people.length) kept.mentionedCharacterIds = people
  // Undefined instead of an empty object lets the saved record go without the field.
  return Object.keys(kept).length ? kept : undefined
}

function readAll(userId: string): UnsentChatMessage[] {
  if (!userId) return []
  try {
    const stored: unknown = JSON.parse(store.getItem(KEY_PREFIX + userId) ?? '[]')
    // Each record is judged alone, so a damaged one doesn't cost the others. It disappears from
    // storage with the next write, which starts from this filtered list.
    return listOf(stored)
      .filter((each) => isUnsentMessage(each, userId))
      .map((each) => ({ ...each, context: normalizeChatSendContext(each.context) }))
  } catch {
    return [] // no storage, or nothing that can be read
  }
}

function writeAll(userId: string, messages: UnsentChatMessage[]): boolean {
  try {
    // Keeps the end of the list: with 201 messages the first is lost. An empty list removes the
    // key instead of storing [].
    if (messages.length) store.setItem(KEY_PREFIX + userId, JSON.stringify(messages.slice(-KEPT)))
    else store.removeItem(KEY_PREFIX + userId)
    return true
  } catch {
    return false // the bubble in the room still shows it
  }
}

function isUnsentMessage(value: unknown, userId: string): value is UnsentChatMessage {
  // Checks only the required fields; the optional ones are taken as stored, apart from the
  // context, which readAll normalizes.
  return (
    isDictionary(value) &&
    value.userId === userId &&
    [value.conversationLocalId, value.body, value.clientEventId, value.createdAt].every(
      (field) => typeof field === 'string',
    ) &&
    KINDS.some((kind) => kind === value.messageKind)
  )
}

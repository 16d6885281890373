import type { ChatState, ChatStore } from './chat-state'
import type { ChatMessage } from './rules/chat-message'
import { mergeConversationMessages } from './rules/merge-messages'
import { compareChatMessages, type MessagePosition } from './rules/message-order'
import { mergeMessagePage, type MessagePageState } from './rules/message-page-state'

export function storedMessages(store: ChatStore, conversationLocalId: string): readonly ChatMessage[] {
  return store.getState().messages[conversationLocalId] ?? []
}

/** The first stored message with this id, in whichever conversation, also where a chat shows an old place. */
export function findStoredMessage(store: ChatStore, messageId: string): ChatMessage | undefined {
  const { messages: newest, oldPlaces } = store.getState()
  for (const messages of [...Object.values(newest), ...Object.values(oldPlaces).map((old) => old.messages)]) {
    const found = messages.find((message) => message.id === messageId)
    if (found) return found
  }
  return undefined
}

/** Stores exactly this list, which must be sorted, and with it whatever the page state gains. */
export function writeMessages(
  store: ChatStore,
  conversationLocalId: string,
  messages: readonly ChatMessage[],
  page?: Partial<MessagePageState>,
): void {
  const state = store.getState()
  store.update({
    messages: { ...state.messages, [conversationLocalId]: messages },
    ...(page && {
      messagePages: {
        ...state.messagePages,
        [conversationLocalId]: mergeMessagePage(state.messagePages[conversationLocalId], page),
      },
    }),
  })
}

export function writeMessagePage(
  store: ChatStore,
  conversationLocalId: string,
  page: Partial<MessagePageState>,
): void {
  const { messagePages } = store.getState()
  const merged = mergeMessagePage(messagePages[conversationLocalId], page)
  store.update({ messagePages: { ...messagePages, [conversationLocalId]: merged } })
}

/**
 * Merges messages into the conversation's list and returns the new list. One that lies before everything loaded
 * stays out: what is between would be missing. Old places take over what they show already, which begins no list
 * of its own while the newest messages haven't been loaded.
 */
export function mergeIntoStore(
  store: ChatStore,
  conversationLocalId: string,
  incoming: readonly ChatMessage[],
): readonly ChatMessage[] {
  const state = store.getState()
  const stored = storedMessages(store, conversationLocalId)
  const { hasMoreOlder, oldestCursor, initialLoaded } = state.messagePages[conversationLocalId] ?? {}
  const isBeforeLoaded = (message: ChatMessage) =>
    hasMoreOlder === true && oldestCursor && compareChatMessages(message, oldestCursor) < 0
  const isAtOldPlace = ({ id }: ChatMessage) =>
    Object.values(state.oldPlaces).some(({ messages }) => messages.some((message) => message.id === id))
  const isApart = (message: ChatMessage) =>
    !stored.some(({ id }) => id === message.id) &&
    (isBeforeLoaded(message) || (!initialLoaded && isAtOldPlace(message)))
  const joining = incoming.filter((message) => !isApart(message))
  const merged = mergeConversationMessages(state, stored, joining)
  const oldPlaces = changeOldPlaces(state, (messages) => {
    const copies = incoming.filter(({ id }) => messages.some((message) => message.id === id))
    return copies.length ? mergeConversationMessages(state, messages, copies) : messages
  })
  if (oldPlaces !== state.oldPlaces) store.update({ oldPlaces })
  if (!joining.length) return stored
  writeMessages(store, conversationLocalId, merged)
  return merged
}

/** The old places with other messages; the very same record when none has changed. */
export function changeOldPlaces(
  { oldPlaces }: ChatState,
  change: (messages: readonly ChatMessage[]) => readonly ChatMessage[],
): ChatState['oldPlaces'] {
  const changed = Object.entries(oldPlaces).flatMap(([id, place]) => {
    const messages = change(place.messages)
    return messages === place.messages ? [] : [[id, { ...place, messages }] as const]
  })
  return changed.length ? { ...oldPlaces, ...Object.fromEntries(changed) } : oldPlaces
}

/** The old places without these messages. */
export function oldPlacesWithout(state: ChatState, ids: ReadonlySet<string>): ChatState['oldPlaces'] {
  return changeOldPlaces(state, (messages) => {
    const left = messages.filter(({ id }) => !ids.has(id))
    return left.length < messages.length ? left : messages
  })
}

/** The position from which older pages are read, when the oldest message has a time. */
export function oldestPosition(messages: readonly ChatMessage[]): MessagePosition | null {
  const oldest = messages[0]
  return oldest?.createdAt ? { createdAt: oldest.createdAt, messageOrder: oldest.messageOrder } : null
}

import { isControlMessageKind, type ChatMessage } from './chat-message'
import { compareChatMessages, type MessagePosition } from './message-order'

/** A message made longer than this before the chat came to the front is history: it isn't animated. */
const REVEAL_GRACE_MS = 5000

type Anchor = Partial<MessagePosition> | null | undefined

export interface ScreenFrontState {
  inFront: boolean
  /** Epoch milliseconds when the chat last came to the front, 0 before that. */
  shownAtMs: number
}

export interface RevealTimes {
  createdAtMs?: number
  screenShownAtMs?: number
}

export function isRevealableNpcReply(message: ChatMessage): boolean {
  return message.side === 'npc' && !message.isRevoked && !isControlMessageKind(message.messageKind)
}

/** Whether the message lies before the position at which an older page was asked for. */
export function isBeforeAnchor(message: ChatMessage, anchor: Anchor): boolean {
  return Boolean(anchor?.createdAt) && compareChatMessages(message, { ...anchor, id: '' }) < 0
}

/** New messages above the anchor came with an older page; the others are live. */
export function splitAtScreenAnchor(
  messages: readonly ChatMessage[],
  anchor: Anchor,
): { prepend: ChatMessage[]; live: ChatMessage[] } {
  return {
    prepend: messages.filter((message) => isBeforeAnchor(message, anchor)),
    live: messages.filter((message) => !isBeforeAnchor(message, anchor)),
  }
}

export function hasLaterMessage(
  message: ChatMessage,
  list: readonly ChatMessage[],
  excludedIds?: ReadonlySet<string>,
): boolean {
  return (
    Boolean(message.id) &&
    list.some(
      (other) =>
        other.id &&
        other.id !== message.id &&
        !excludedIds?.has(other.id) &&
        compareChatMessages(other, message) > 0,
    )
  )
}

export function trackScreenFront(state: ScreenFrontState, inFront: boolean, now: number): ScreenFrontState {
  if (inFront === state.inFront) return state
  return { inFront, shownAtMs: inFront ? now : state.shownAtMs }
}

/** Without times everything that arrived live before the reader's eyes may be revealed. */
export function isRevealEligible(
  pageLoaded: boolean | undefined,
  inFront: boolean | undefined,
  times?: RevealTimes | null,
): boolean {
  if (pageLoaded !== false || inFront !== true) return false
  if (!times) return true
  const { createdAtMs = 0, screenShownAtMs = 0 } = times
  const known = [createdAtMs, screenShownAtMs].every((time) => Number.isFinite(time) && time > 0)
  return known && createdAtMs + REVEAL_GRACE_MS >= screenShownAtMs
}

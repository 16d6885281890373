/*
 * Requests a new version of a character's picture and polls the server for pictures that are being
 * made or made again. Both kinds of polling run through one shared tick, which merges an
 * acceptable answer into the store and stops when the stored copy leaves the watched state. The
 * chat holds one slot per message for them: a token, an interval and a mark for a read under way.
 * Starting a follow-up replaces the former one, and a tick whose token is no longer in the slot
 * does nothing.
 */
import type { NpcImageWritePatch } from '../api/message-media'
import type { ChatMessage } from '../rules/chat-message'
import {
  isImageResendFresh,
  isNpcImageGenerating,
  mayAcceptGeneratePoll,
  mayAcceptResendPoll,
  mayReplaceNpcImage,
  mayReplaceNpcImageConfirmed,
  needsResendFollowUp,
} from '../rules/npc-image-rules'
import { findStoredMessage, mergeIntoStore } from '../stored-messages'
import type { ChatContext } from './context'
import { requireConversationOwnerVirtualAccountId } from './owner'

const RESEND_TICK_MS = 15_000
/**
 * With ticks of 15 s, the twelfth falls on 180 s and is the last.
 */
const RESEND_WINDOW_MS = 180_000
const GENERATE_TICK_MS = 2000

/**
 * Has a character's picture made again. `confirmCode` repeats the refusal to which the user has agreed.
 * A late answer never takes away a picture that came in by another way.
 */
export async function resendNpcImage(
  chat: ChatContext,
  messageId: string,
  confirmed = false,
  confirmCode?: string,
): Promise<ChatMessage | NpcImageWritePatch> {
  const { store, api, contextRevision } = chat
  const owner = requireConversationOwnerVirtualAccountId(chat)
  // Taken before the request, so that the rules can compare it with the copy stored when the
  // answer comes and notice a change in between.
  const before = findStoredMessage(store, messageId)
  const answer = await api.resendNpcImage(messageId, owner, confirmed, confirmCode)
  // The revision rises when another account becomes the owner. The store then holds that account's
  // chats, so the answer is handed back without being merged or followed.
  if (chat.contextRevision !== contextRevision) return answer

  const { id, conversationLocalId } = answer
  const current = () => findStoredMessage(store, id)
  const stored = current()
  const isPlain = mayReplaceNpcImage(before, stored, answer)
  // The second rule counts only with the user's consent; without `confirmed`, an answer refused by
  // the first rule is dropped.
  const isAccepted = isPlain || (confirmed && mayReplaceNpcImageConfirmed(before, stored, answer))
  if (isAccepted) mergeAnswer(chat, answer)
  // The store is read again because the merge may have changed it. A patch for a message that
  // isn't stored leaves nothing there, so the answer itself is judged.
  if (confirmed && id && needsResendFollowUp(current() ?? stored ?? answer, answer)) {
    // An answer that only the confirmed rule let in is checked with the server at once instead of
    // after 15 s.
    followNpcImageResend(chat, id, conversationLocalId, isAccepted && !isPlain)
  }
  // After a refusal the caller gets the copy that stays on the screen, not the answer that lost.
  return isAccepted ? answer : (stored ?? answer)
}

/** What was written in place changes only the picture of a message that is stored here. */
function mergeAnswer({ store }: ChatContext, answer: ChatMessage | NpcImageWritePatch): void {
  const { id, conversationLocalId } = answer
  // Only a whole message carries `messageKind`, and it can be merged even if it isn't stored yet.
  // A patch lacks the other fields, so it needs a stored message to lie over.
  if ('messageKind' in answer) {
    mergeIntoStore(store, conversationLocalId, [answer])
    return
  }
  const stored = findStoredMessage(store, id)
  if (stored) mergeIntoStore(store, conversationLocalId, [{ ...stored, ...answer }])
}

export function followNpcImageResend(
  chat: ChatContext,
  messageId: string,
  conversationLocalId: string,
  tickNow = false,
): void {
  const startedAt = Date.now()
  const tick = startFollowUp(chat, messageId, RESEND_TICK_MS, (token) =>
    tickNpcImageResendFollowUp(chat, messageId, conversationLocalId, token, startedAt),
  )
  if (tickNow) tick()
}

/** With a token only that follow-up, which may have given way to another already. */
export function clearNpcImageResendFollowUp(chat: ChatContext, messageId: string, token?: object): void {
  const { npcImageResendFollowUps, npcImageResendFollowTokens } = chat
  // Keeps a late tick of a replaced follow-up from stopping its successor.
  if (token && npcImageResendFollowTokens.get(messageId) !== token) return
  clearInterval(npcImageResendFollowUps.get(messageId))
  npcImageResendFollowUps.delete(messageId)
  npcImageResendFollowTokens.delete(messageId)
}

export function noteEnteredGeneratingNpcImages(
  chat: ChatContext,
  conversationLocalId: string,
  messages: readonly ChatMessage[],
): void {
  for (const message of messages) {
    if (isNpcImageGenerating(message)) {
      noteNpcImageGenerating(chat, message.id, message.conversationLocalId || conversationLocalId)
    }
  }
}

/** Follows a picture that is being made, for as long as it takes. */
export function noteNpcImageGenerating(
  chat: ChatContext,
  messageId: string,
  conversationLocalId: string,
): void {
  // The slot is shared, so a running resend follow-up also keeps this one from starting. Without
  // the check, each repeated call would restart the interval.
  if (!messageId || chat.npcImageResendFollowTokens.has(messageId)) return
  // The stored copy decides, not the message the caller holds, so messages must be written to the
  // store before they are noted here.
  if (!isNpcImageGenerating(findStoredMessage(chat.store, messageId))) return
  startFollowUp(chat, messageId, GENERATE_TICK_MS, (token) =>
    tickNpcImageGenerateFollowUp(chat, messageId, conversationLocalId, token),
  )
}

export async function tickNpcImageResendFollowUp(
  chat: ChatContext,
  messageId: string,
  conversationLocalId: string,
  token: object,
  startedAt: number,
): Promise<void> {
  const resending = () => {
    const stored = findStoredMessage(chat.store, messageId)
    return stored?.metadata?.imageResendStatus === 'processing' ? stored : undefined
  }
  await tickFollowUp(chat, messageId, conversationLocalId, token, {
    watched: resending,
    // Ends on whichever comes first: a resend that no longer counts as fresh, or 180 s since this
    // follow-up began.
    isLast: () => !isImageResendFresh(resending()?.metadata) || Date.now() - startedAt >= RESEND_WINDOW_MS,
    mayAccept: mayAcceptResendPoll,
  })
}

export async function tickNpcImageGenerateFollowUp(
  chat: ChatContext,
  messageId: string,
  conversationLocalId: string,
  token: object,
): Promise<void> {
  const generating = () => {
    const stored = findStoredMessage(chat.store, messageId)
    return isNpcImageGenerating(stored) ? stored : undefined
  }
  await tickFollowUp(chat, messageId, conversationLocalId, token, {
    watched: generating,
    // There is no time limit here; the follow-up ends when the stored picture is no longer being
    // made, or when another takes its slot.
    isLast: () => false,
    mayAccept: mayAcceptGeneratePoll,
  })
}

interface FollowUpRules {
  /** The stored copy while it is in the state that is being followed. */
  watched: () => ChatMessage | undefined
  /**
   * Asked before and after the read; once true, the follow-up ends with that read.
   */
  isLast: () => boolean
  mayAccept: (stored: ChatMessage, fetched: ChatMessage) => boolean
}

/** Reads the message again; the follow-up ends with the watched state or its time. */
async function tickFollowUp(
  chat: ChatContext,
  messageId: string,
  conversationLocalId: string,
  token: object,
  { watched, isLast, mayAccept }: FollowUpRules,
): Promise<void> {
  const { npcImageResendFollowTokens: tokens, npcImageResendFollowReads: reads } = chat
  const isCurrent = () => tokens.get(messageId) === token
  // A read slower than the interval makes later ticks pass instead of piling up. The mark goes by
  // message and not by token, so a new follow-up also waits for its predecessor's read.
  if (!isCurrent() || reads.has(messageId)) return
  if (!watched()) return clearNpcImageResendFollowUp(chat, messageId, token)

  // Asked before the read but acted on after it, so the tick that reaches the limit still looks
  // once.
  let wasLast = isLast()
  reads.add(messageId)
  try {
    const owner = requireConversationOwnerVirtualAccountId(chat)
    const ids = { messageId, conversationLocalId }
    const fetched = await chat.api.fetchMessageOne(chat.signal.userId, owner, ids)
    // The store may have changed during the fetch, so the copy is taken anew and the fetched
    // message is judged against that.
    const stored = watched()
    if (isCurrent() && stored && fetched && mayAccept(stored, fetched)) {
      mergeIntoStore(chat.store, fetched.conversationLocalId || stored.conversationLocalId, [fetched])
    }
    // Catches a limit passed during the read. If the read of 165 s is answered at 181 s, the tick
    // of 180 s was skipped, and the follow-up ends here.
    wasLast ||= isLast()
  } catch {
    // The next tick asks again.
  } finally {
    reads.delete(messageId)
    // Runs after a failed read too, so an error on the last tick can't keep the interval alive.
    if (wasLast || !watched()) clearNpcImageResendFollowUp(chat, messageId, token)
  }
}

/** Takes the place of whatever followed the message before, and returns its tick. */
function startFollowUp(
  chat: ChatContext,
  messageId: string,
  everyMs: number,
  run: (token: object) => Promise<void>,
): () => void {
  clearNpcImageResendFollowUp(chat, messageId)
  // An empty object serves as the token because it equals nothing but itself.
  const token = {}
  const tick = () => void run(token)
  chat.npcImageResendFollowTokens.set(messageId, token)
  chat.npcImageResendFollowUps.set(messageId, setInterval(tick, everyMs))
  return tick
}

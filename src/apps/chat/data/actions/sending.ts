/*
 * Turns each outgoing chat action into a payload and submits it under one app id and one message
 * kind. Most functions gather their own fields, have them merged with the caller's context and add
 * a mode. Text, voice, pictures, stickers and quotes are resilient and may be held until the
 * answer; pats and reply requests are resilient without that choice; recalls, regenerations and
 * money are interactive. No state is kept here, so a caller who repeats a send has to pass the
 * same client event id again.
 */
import type { SignalAck, SignalSubmitOptions } from '@/core/gateway/signal-types'
import { CHAT_APP_ID } from '../chat-state'
import type { ChatSendContext } from '../rules/send-context'
import { isGroupContext, messagePayload } from '../rules/signal-payloads'
import type { ChatContext } from './context'

type Context = ChatSendContext | null | undefined
type WalletKind = 'red_packet' | 'transfer'

/** For what the user wrote, which must not fail while the connection comes and goes. */
export type HoldOptions = Pick<SignalSubmitOptions, 'holdUntilAck' | 'onStillWaiting'>

/**
 * These option objects are shared between calls, so anything extra goes into a copy.
 */
const RESILIENT: SignalSubmitOptions = { mode: 'resilient' }
const INTERACTIVE: SignalSubmitOptions = { mode: 'interactive' }
/** A try without an answer may have moved the money. */
const PAYING: SignalSubmitOptions = { mode: 'interactive', once: true }

/**
 * Builds exactly what sendTextMessage submits. Fields of the context win, so a context with the
 * kind 'quote' makes this a quote.
 */
export function textMessagePayload(
  _chat: ChatContext,
  conversationLocalId: string,
  text: string,
  context?: Context,
): object {
  return messagePayload(conversationLocalId, 'text', { userText: text }, context)
}

/** Like every send: the client event id stays the same over repeats, and the server acts on it once. */
export function sendTextMessage(
  chat: ChatContext,
  conversationLocalId: string,
  text: string,
  context?: Context,
  clientEventId?: string,
  options?: HoldOptions,
): Promise<SignalAck> {
  const payload = textMessagePayload(chat, conversationLocalId, text, context)
  return submit(chat, payload, clientEventId, holding(options))
}

/** The text is what was recognised in the recording. */
export function sendVoiceMessage(
  chat: ChatContext,
  conversationLocalId: string,
  text: string,
  context?: Context,
  clientEventId?: string,
  displayDurationSeconds?: number,
  options?: HoldOptions,
): Promise<SignalAck> {
  // Number.isFinite turns away undefined and NaN, and the second test zero and negative values. So
  // 3 gives a displayDuration of 3, while NaN or 0 gives no field at all.
  const displayDuration =
    Number.isFinite(displayDurationSeconds) && Number(displayDurationSeconds) > 0
      ? { displayDuration: displayDurationSeconds }
      : {}
  const payload = messagePayload(
    conversationLocalId,
    'voice',
    { userText: text, ...displayDuration },
    context,
  )
  return submit(chat, payload, clientEventId, holding(options))
}

/** Without an address the picture is only described. */
export function sendImageMessage(
  chat: ChatContext,
  conversationLocalId: string,
  text: string,
  imageUrl?: string | null,
  context?: Context,
  clientEventId?: string,
  options?: HoldOptions,
): Promise<SignalAck> {
  // Spreading null, undefined or an empty string adds nothing, so the payload has no imageUrl key
  // without an address.
  const fields = { userText: text, ...(imageUrl && { imageUrl }) }
  const payload = messagePayload(conversationLocalId, 'image', fields, context)
  return submit(chat, payload, clientEventId, holding(options))
}

export function sendStickerMessage(
  chat: ChatContext,
  conversationLocalId: string,
  stickerId: string,
  stickerPackId?: string | null,
  context?: Context,
  clientEventId?: string,
  options?: HoldOptions,
): Promise<SignalAck> {
  // The pack is left out in the same way when it is null or empty; the sticker id is always sent.
  const fields = { stickerId, ...(stickerPackId && { stickerPackId }) }
  const payload = messagePayload(conversationLocalId, 'sticker', fields, context)
  return submit(chat, payload, clientEventId, holding(options))
}

/**
 * The text is the user's own; the quoted message is given only by its id.
 */
export function sendQuoteMessage(
  chat: ChatContext,
  conversationLocalId: string,
  text: string,
  quotedMessageId: string,
  context?: Context,
  clientEventId?: string,
  options?: HoldOptions,
): Promise<SignalAck> {
  const fields = { userText: text, quotedMessageId }
  const payload = messagePayload(conversationLocalId, 'quote', fields, context)
  return submit(chat, payload, clientEventId, holding(options))
}

/** In a direct chat the other side is meant, whatever the target says. */
export async function sendPat(
  chat: ChatContext,
  conversationLocalId: string,
  targetCharacterId?: string | null,
  context?: Context,
  clientEventId?: string,
): Promise<SignalAck> {
  const target = targetCharacterId?.trim()
  const isGroup = isGroupContext(context)
  // Checked after trimming, so a target of spaces counts as none. As the function is async, the
  // caller gets a rejected promise and nothing is submitted.
  if (isGroup && !target) throw new Error('sendPat: 群聊拍一拍需要传入被拍者的 characterId')
  // The order of the spreads matters. The context comes after the conversation id and text and may
  // replace them; the kind comes last, so a context made for a quote still sends a pat. In a group
  // the trimmed target is sent along, in a direct chat no target is added.
  const payload = {
    conversationLocalId,
    userText: ' ',
    ...context,
    ...(isGroup ? { messageKind: 'pat_group', patTargetCharacterId: target } : { messageKind: 'pat_dm' }),
  }
  return submit(chat, payload, clientEventId, RESILIENT)
}

/**
 * The recalled message is named by its id, and the text is a single space. There are no hold
 * options to pass, so a recall cannot be held from here.
 */
export function recallMessage(
  chat: ChatContext,
  conversationLocalId: string,
  recalledMessageId: string,
  context?: Context,
  clientEventId?: string,
): Promise<SignalAck> {
  const fields = { userText: ' ', recalledMessageId }
  const payload = messagePayload(conversationLocalId, 'recall', fields, context)
  return submit(chat, payload, clientEventId, INTERACTIVE)
}

/**
 * Takes no client event id, so two calls are two separate requests, not repeats of one.
 */
export function requestReply(
  chat: ChatContext,
  conversationLocalId: string,
  context?: Context,
): Promise<SignalAck> {
  const payload = messagePayload(conversationLocalId, 'reply_trigger', { userText: '' }, context)
  return submit(chat, payload, undefined, RESILIENT)
}

/**
 * Names the message to be replaced, and like requestReply passes no client event id: calling it
 * again is a new request.
 */
export function requestRegenerateLastNpc(
  chat: ChatContext,
  conversationLocalId: string,
  targetMessageId: string,
  context?: Context,
): Promise<SignalAck> {
  const fields = { userText: '', targetMessageId }
  const payload = messagePayload(conversationLocalId, 'regenerate_last_npc_message', fields, context)
  return submit(chat, payload, undefined, INTERACTIVE)
}

/** The amount is in whole units with decimals here, and only here; everywhere else money is in cents. */
export function sendWalletMessage(
  chat: ChatContext,
  conversationLocalId: string,
  kind: WalletKind,
  amount: number,
  note: string,
  context?: Context,
  clientEventId?: string,
): Promise<SignalAck> {
  // The amount is passed on unchanged, so 5.2 goes out as 5.2. The note travels in text, while
  // userText stays empty.
  const fields = { userText: '', walletAction: 'send', walletAmount: amount, text: note }
  return submit(chat, messagePayload(conversationLocalId, kind, fields, context), clientEventId, PAYING)
}

/**
 * Uses the same message kind as the sending of the money; walletAction tells the two apart. No
 * amount is given, only the id of the message that is received or refunded.
 */
export function handleWalletMessage(
  chat: ChatContext,
  conversationLocalId: string,
  kind: WalletKind,
  action: 'receive' | 'refund',
  targetMessageId: string,
  context?: Context,
  clientEventId?: string,
): Promise<SignalAck> {
  const fields = { userText: '', walletAction: action, targetMessageId }
  return submit(chat, messagePayload(conversationLocalId, kind, fields, context), clientEventId, PAYING)
}

/** False when no held send with this id is waiting any more. */
export function resendHeldOutgoing({ signal }: ChatContext, clientEventId: string): boolean {
  return signal.resendHeldSignal(clientEventId)
}

/**
 * Every send in this module ends here, which keeps the app id and the message kind the same for
 * all of them.
 */
function submit(
  { signal }: ChatContext,
  payload: object,
  clientEventId: string | undefined,
  options: SignalSubmitOptions,
): Promise<SignalAck> {
  return signal.submit(CHAT_APP_ID, `${CHAT_APP_ID}.message`, payload, clientEventId, options)
}

/**
 * Only an exact true asks for holding. With just onStillWaiting the result is the plain resilient
 * mode, and the callback is not passed on.
 */
function holding(options: HoldOptions = {}): SignalSubmitOptions {
  const { holdUntilAck, onStillWaiting } = options
  return holdUntilAck === true ? { ...RESILIENT, holdUntilAck, onStillWaiting } : RESILIENT
}

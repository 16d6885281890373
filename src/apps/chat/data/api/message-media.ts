/*
 * Runs the media operations on a single message: speaking it, speaking it again, resending its
 * image and attaching a recorded voice. Each one posts to a path under that message and turns the
 * returned `item` into a chat message. An image resend can also answer with a short patch, so its
 * callers have to handle two shapes. An answer without a usable item throws a code that names the
 * operation.
 */
import { CALL_LIMITS } from '@/platform/call-api'
import { isDictionary, trimmedText, type Dictionary } from '@/platform/read-values'
import { normalizeChatMessage, type ChatMessage, type ChatMessageMetadata } from '../rules/chat-message'
import { CHAT_PATH, ChatApiError, callChat, requireToken, type ChatHttp } from './chat-http'

/** The short answer of an image resend that the server has already written. */
export interface NpcImageWritePatch {
  id: string
  conversationLocalId: string
  metadata?: ChatMessageMetadata
}

export interface UserVoiceAttachment {
  objectKey: string
  voiceUrl: string
  duration?: number
}

/**
 * Shared by both speech calls, which add their own path and query. The image resend sets the same
 * time limit itself but doesn't set `bare`.
 */
const MODEL_CALL = { method: 'POST', bare: true, limitMs: CALL_LIMITS.model } as const

/**
 * Only the message id is encoded. The operation goes in as written, so `tts/revoice` keeps its
 * slash and stays two segments.
 */
const messagePath = (messageId: string, operation: string) =>
  `${CHAT_PATH}/messages/${encodeURIComponent(messageId)}/${operation}`

/** Has the character's voice speak a text message. */
export async function generateVoiceTts(
  http: ChatHttp,
  messageId: string,
  forVirtualAccountId: string,
): Promise<ChatMessage> {
  const path = messagePath(messageId, 'tts')
  const request = { ...MODEL_CALL, path, query: { forVirtualAccountId } }
  const answer = await callChat(http, request, ['error', 'message'], 'wechat_voice_tts_failed')
  return messageFrom(answer, 'voice_tts_missing_message')
}

/** The same again with the voice settings of now. */
export async function regenerateVoiceTts(
  http: ChatHttp,
  messageId: string,
  forVirtualAccountId: string,
  confirmed = false,
): Promise<ChatMessage> {
  const path = messagePath(messageId, 'tts/revoice')
  const query = { forVirtualAccountId }
  const request = { ...MODEL_CALL, path, query, body: { confirmed } }
  const answer = await callChat(http, request, ['error', 'message'], 'wechat_voice_tts_revoice_failed')
  return messageFrom(answer, 'voice_tts_missing_message')
}

/** `confirmCode` repeats the refusal to which the user has agreed. */
export async function resendNpcImage(
  http: ChatHttp,
  messageId: string,
  forVirtualAccountId: string,
  confirmed = false,
  confirmCode?: string,
): Promise<ChatMessage | NpcImageWritePatch> {
  requireToken(http)
  // An absent or empty `confirmCode` spreads nothing, so the key is missing from the body instead
  // of being sent blank.
  const request = {
    method: 'POST',
    limitMs: CALL_LIMITS.model,
    path: messagePath(messageId, 'image/resend'),
    query: { forVirtualAccountId },
    body: { confirmed, ...(confirmCode && { confirmCode }) },
  } as const
  const { item } = await callChat(http, request, ['error', 'message'], 'wechat_npc_image_resend_failed')
  if (!isDictionary(item)) throw new ChatApiError('npc_image_resend_missing_message')
  // Only an exact `true` selects the patch; any other value sends the item through the full
  // message normalizer.
  return item.npcImageWritePersisted === true ? writePatchFrom(item) : normalizeChatMessage(item)
}

function writePatchFrom(item: Dictionary): NpcImageWritePatch {
  const id = trimmedText(item.id)
  const conversationLocalId = trimmedText(item.conversationLocalId)
  // Both ids are needed to find the message that the patch belongs to, so a blank one is treated
  // like a missing item.
  if (!id || !conversationLocalId) throw new ChatApiError('npc_image_resend_missing_message')
  // The metadata key is left out when there is none, so spreading the patch over a message doesn't
  // replace its metadata with undefined.
  return { id, conversationLocalId, ...(isDictionary(item.metadata) && { metadata: item.metadata }) }
}

export async function bindUserVoiceAttachment(
  http: ChatHttp,
  messageId: string,
  forVirtualAccountId: string,
  { objectKey, voiceUrl, duration }: UserVoiceAttachment,
): Promise<ChatMessage> {
  // Here the virtual account travels in the body with the attachment, not in the query as in the
  // other calls.
  const request = {
    method: 'POST',
    path: messagePath(messageId, 'voice-attachment'),
    body: { objectKey, voiceUrl, duration, forVirtualAccountId },
    bare: true,
  } as const
  return messageFrom(await callChat(http, request, ['message', 'error']), 'voice_attachment_missing_message')
}

function messageFrom({ item }: Dictionary, missing: string): ChatMessage {
  if (!isDictionary(item)) throw new ChatApiError(missing)
  return normalizeChatMessage(item)
}

/*
 * Checks the answer to an invitation in steps: JSON, object, message, needed fields, kind. The
 * first step that fails throws, with a code and an excerpt or field name for whoever reads the
 * log. Only an answer that passes them all becomes a message.
 */
import { isDictionary } from '@/platform/read-values'
import type { XDmMessage } from './x-records'

const TEXTS = ['dmMessageId', 'dmConversationId', 'senderBloggerId', 'recipientBloggerId', 'body'] as const
const NEEDED = [...TEXTS, 'messageKind', 'payload'] as const

const invalid = (why: string) => new Error(`request_wechat_invite_invalid_body: ${why}`)

function parse(text: string): unknown {
  try {
    // An empty answer is read as null, so it fails as "not an object" instead of as broken JSON.
    return JSON.parse(text || 'null')
  } catch {
    throw new Error(`request_wechat_invite_invalid_json: ${text.slice(0, 240)}`)
  }
}

/** Something between server and phone may have changed the answer: half an invitation isn't shown. */
export function readWechatInviteResponse(text: string): XDmMessage {
  const answer = parse(text)
  if (!isDictionary(answer)) {
    throw invalid(`expected JSON object, got: ${JSON.stringify(answer).slice(0, 400)}`)
  }
  const { message } = answer
  if (!isDictionary(message)) {
    const keys = Object.keys(answer).join(',') || '(empty)'
    throw invalid(`missing "message" (top-level keys: ${keys}). 多为 API 未升级或响应被网关包了一层。`)
  }
  // Only undefined and null count as missing; an empty `body` passes.
  const missing = NEEDED.find((field) => message[field] === undefined || message[field] === null)
  if (missing) throw invalid(`message.${missing} missing`)
  if (message.messageKind !== 'wechat_invite') {
    throw invalid(`unexpected messageKind=${String(message.messageKind)}`)
  }
  // Ids may arrive as numbers: 7 becomes `'7'`. The texts are spread after the message below, so
  // they replace the raw values.
  const texts = Object.fromEntries(TEXTS.map((field) => [field, String(message[field])]))
  // Without a usable time, the device's present time is put in.
  const createdAt = typeof message.createdAt === 'string' && message.createdAt
  return { ...message, ...texts, createdAt: createdAt || new Date().toISOString() } as unknown as XDmMessage
}

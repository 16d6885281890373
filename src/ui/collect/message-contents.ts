/*
 * Reads a chat message, by its kind, into the part of a notebook entry that depends on that kind.
 * CONTENT_OF_KIND picks the reader, which answers with fields for the entry or with a plain string
 * saying why there is nothing to collect. Written and spoken messages, letters and the user's own
 * pictures take their words from messageDisplayBody and pass them through splitBodyAndTranslation.
 * Pictures and recordings are named by object keys, and a key that doesn't belong to the viewer
 * comes back empty.
 */
import type { ChatMessage } from '@/apps/chat/data/rules/chat-message'
import { handwrittenLetterPaperBody } from '@/apps/chat/data/rules/handwritten-letter'
import { formatOrvilAmountSpaced, orvilCents } from '@/apps/chat/data/rules/orvil-amounts'
import { walletCardTexts, walletStatusLabel } from '@/apps/chat/data/rules/wallet-cards'
import {
  COLLECT_IMAGE_UNAVAILABLE_TEXT,
  COLLECT_MESSAGE_UNAVAILABLE_TEXT,
  HANDWRITTEN_LETTER_LABEL,
  VOICE_MEMO_LABEL,
} from '@/apps/collect/data/collect-texts'
import type { CollectIngestInput } from '@/apps/collect/data/ingest-input'
import { trimmedText } from '@/platform/read-values'
import { splitBodyAndTranslation } from './collect-rules'
import { generatedImageObjectKey, ownedObjectKey } from './object-keys'

/** As whom the chat is read. */
export interface CollectViewer {
  /** Empty when signed out. */
  userId: string
  /**
   * Compared with the sender's id to tell whether the viewer sent a red packet or transfer.
   */
  viewerCharacterId?: string | null
  viewerDisplayName?: string | null
}

/** What a message brings into the notebook; a text says why it can't. */
type Content = Partial<CollectIngestInput> | string
/**
 * Callers must test for a string before they use the fields.
 */
type ReadContent = (message: ChatMessage, viewer: CollectViewer) => Content

/** By message kind; what isn't listed can't be collected. */
export const CONTENT_OF_KIND: Record<string, ReadContent> = {
  text: textContent,
  quote: textContent,
  image: imageContent,
  voice: voiceContent,
  voice_memo(message, viewer) {
    const content = voiceContent(message, viewer)
    // A reason has to leave here as it is: spreading a string would turn its characters into
    // numbered properties.
    if (typeof content === 'string') return content
    return { ...content, sourceKind: 'voice_memo', title: VOICE_MEMO_LABEL }
  },
  handwritten_letter: letterContent,
  relationship_change_reply: letterContent,
  red_packet: walletContent,
  transfer: walletContent,
}

export function messageDisplayBody({ displayText = '', displayTextStatus, body }: ChatMessage): string {
  // The display text counts only once its status is 'succeeded' and it isn't blank; until then the
  // trimmed body is used.
  return displayTextStatus === 'succeeded' && displayText.trim() ? displayText : body.trim()
}

function textContent(message: ChatMessage): Content {
  const body = messageDisplayBody(message)
  const quoted = message.messageKind === 'quote' ? trimmedText(message.metadata?.quotedPreview) : ''
  // A quote stands on a line of its own under the reply, and is left out when it equals the reply.
  // The filter drops the '' and false that missing parts leave, so a quote without a reply still
  // gives one line.
  const lines = [body, quoted && quoted !== body && `引用：${quoted}`].filter(Boolean)
  if (!lines.length) return COLLECT_MESSAGE_UNAVAILABLE_TEXT
  return splitBodyAndTranslation(lines.join('\n'), message.zhTranslation)
}

function imageContent(message: ChatMessage, { userId }: CollectViewer): Content {
  const { metadata } = message
  // The stored key is tried before the address; either must lead to an object of this user.
  const own = ownedObjectKey(userId, metadata?.objectKey) || ownedObjectKey(userId, metadata?.imageUrl)
  const objectKey = own || generatedImageObjectKey(message)
  if (!objectKey) return COLLECT_IMAGE_UNAVAILABLE_TEXT
  // Words go along only with the user's own picture. For a generated one null spreads to nothing
  // and bodyText stays ''.
  const words = own ? splitBodyAndTranslation(messageDisplayBody(message), message.zhTranslation) : null
  return { bodyText: '', ...words, media: [{ kind: 'image', objectKey }] }
}

function voiceContent(message: ChatMessage, { userId }: CollectViewer): Content {
  const { voiceObjectKey, objectKey, voiceUrl } = message.metadata ?? {}
  // The first value that names an object of the user wins; undefined when none does.
  const key = [voiceObjectKey, objectKey, voiceUrl]
    .map((value) => ownedObjectKey(userId, value))
    .find(Boolean)
  const words = splitBodyAndTranslation(messageDisplayBody(message), message.zhTranslation)
  // Words without a recording are enough, and so is a recording without words.
  if (!words.bodyText && !key) return COLLECT_MESSAGE_UNAVAILABLE_TEXT
  const durationMs = durationOf(message)
  return {
    ...words,
    ...(key && { media: [{ kind: 'audio', objectKey: key, ...(durationMs && { durationMs }) }] }),
  }
}

function durationOf({ metadata }: ChatMessage): number {
  // mediaDuration is taken as milliseconds, displayDuration as seconds: 2.4 there gives 2400. A
  // missing value becomes NaN, which fails both comparisons and ends as 0, and the caller then
  // leaves the duration out.
  const milliseconds = Math.round(Number(metadata?.mediaDuration))
  if (milliseconds > 0) return milliseconds
  const seconds = Number(metadata?.displayDuration)
  return seconds > 0 ? Math.round(seconds * 1000) : 0
}

function letterContent(message: ChatMessage): Content {
  const { metadata, zhTranslation } = message
  const recipient = trimmedText(metadata?.recipientName)
  // Addressee, letter and signature keep this order; an empty part leaves no blank line.
  const lines = [
    recipient && `致 ${recipient}`,
    handwrittenLetterPaperBody(metadata, messageDisplayBody(message)),
    trimmedText(metadata?.senderName),
  ].filter(Boolean)
  if (!lines.length) return COLLECT_MESSAGE_UNAVAILABLE_TEXT
  return { title: HANDWRITTEN_LETTER_LABEL, ...splitBodyAndTranslation(lines.join('\n'), zhTranslation) }
}

function walletContent(message: ChatMessage, { viewerCharacterId }: CollectViewer): Content {
  const { messageKind, metadata, senderCharacterId } = message
  const amountCents = orvilCents(metadata?.walletAmount)
  // A missing status reads as 'pending'. The Boolean check keeps a missing viewer id from matching
  // an equally missing sender id.
  const state = {
    kind: messageKind === 'transfer' ? 'transfer' : 'red_packet',
    status: trimmedText(metadata?.walletStatus) || 'pending',
    sentByCurrentViewer: Boolean(viewerCharacterId) && viewerCharacterId === senderCharacterId,
  } as const
  const { kindLabel, headline, subline } = walletCardTexts({
    ...state,
    amountCents,
    noteText: trimmedText(metadata?.walletText),
    notePending: false,
  })
  const amount = formatOrvilAmountSpaced(amountCents)
  const lines = [`${kindLabel} ${amount}`]
  // A headline that only repeats the amount would show it twice.
  if (headline && headline !== amount) lines.push(headline)
  const last = subline || walletStatusLabel(state)
  // The last line is the subline or else the status, added only if no line says the same already.
  if (!lines.includes(last)) lines.push(last)
  return { title: kindLabel, bodyText: lines.join('\n') }
}

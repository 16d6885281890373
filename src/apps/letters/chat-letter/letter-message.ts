/*
 * Turns a chat message into the values that a letter page shows. Paper text, sender name, reply
 * and skin come from shared helpers that read the metadata. What is special to relationship
 * invitations, their options and the answer, is worked out here and stays empty for other letters.
 */
import type { ChatMessage } from '@/apps/chat/data/rules/chat-message'
import {
  handwrittenLetterPaperBody,
  handwrittenLetterSenderName,
  normalizeLetterReply,
} from '@/apps/chat/data/rules/handwritten-letter'
import { isDictionary, trimmedText } from '@/platform/read-values'
import { letterSkinOfMessage } from '@/ui/letters/letter-skins'

const INVITE_ANSWERS = ['accept', 'keep']

/** What the page shows of a chat message that is a letter. */
export function letterOfMessage(message: ChatMessage) {
  const { messageKind, displayTextStatus, body, senderDisplayName } = message
  const metadata = message.metadata ?? {}
  const isInvite = messageKind === 'relationship_change_invite'
  const isRelationshipReply = messageKind === 'relationship_change_reply'
  const isRelationship = isInvite || isRelationshipReply
  const reply = normalizeLetterReply(metadata)
  const paperBody = handwrittenLetterPaperBody(metadata, body)
  // A display text counts once its status is succeeded; until then body falls back to the paper's
  // text.
  const displayed = displayTextStatus === 'succeeded' ? trimmedText(message.displayText) : ''
  // An answer needs an invitation, the status chosen and a known key. If one is lacking,
  // inviteChoice is an empty string.
  return {
    metadata,
    isInvite,
    isRelationshipReply,
    isRelationship,
    reply,
    paperBody,
    body: displayed || paperBody,
    senderName: isRelationship ? '' : handwrittenLetterSenderName(metadata, senderDisplayName),
    skinKey: letterSkinOfMessage(metadata).skinKey,
    inviteOptions: isInvite ? inviteOptionsOf(metadata.options) : [],
    inviteChoice: (isInvite && metadata.status === 'chosen' && inviteAnswer(metadata.chosenOptionKey)) || '',
  }
}

export type MessageLetter = ReturnType<typeof letterOfMessage>

const inviteAnswer = (key: unknown): string => INVITE_ANSWERS.find((answer) => answer === key) ?? ''

/**
 * Key accept with label Yes gives an option; key later gets an empty id and is dropped, as is an
 * entry with an empty label.
 */
function inviteOptionsOf(options: unknown): { id: string; label: string }[] {
  if (!Array.isArray(options)) return []
  return options
    .filter(isDictionary)
    .map(({ key, label }) => ({ id: inviteAnswer(key), label: trimmedText(label) }))
    .filter(({ id, label }) => id && label)
}

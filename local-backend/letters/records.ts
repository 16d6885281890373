import { messagesIn } from '../chat/records'
import type { Backend } from '../context'
import { findCharacter, type CharacterRecord } from '../domains/characters'
import { mediaUrl } from '../domains/media'
import { isRecord } from '../http'

export interface StoredLetter {
  id: string
  userId: string
  personaId: string
  peerId: string
  mailboxKey: 'normal' | 'time_capsule' | 'festival' | 'bond'
  direction: 'npc_to_mask' | 'mask_to_npc'
  createdAt: string
  /** Only characters write one of their own. */
  salutation?: string
  body: string
  /** Ready for a letter in another language, shown once it was asked for. */
  translation: string | null
  isTranslated: boolean
  signature: string
  look: Record<string, unknown>
  tierKey: string
  photo: { objectKey: string; width: number; height: number } | null
  openedAt: string | null
  collectedAt: string | null
  /** Capsules only. */
  deliverAt: string | null
  ageSide: 'past' | 'future' | null
  targetAge: number | null
  /** The letter that began the exchange. */
  rootId: string
  /** When the answer is written; null when none will come. */
  answerAt: number | null
  answerId: string | null
  /** The message that brought it, for a letter that came in a chat. */
  chat?: { conversationLocalId: string; messageId: string }
  isNarrated?: boolean
  /** Nobody can make out what is on the photo; without it there is no answer. */
  isPhotoUnclear?: boolean
}

export const lettersIn = (backend: Backend) =>
  backend.state.slice<{ letters: StoredLetter[] }>('letters', () => ({ letters: [] }))

export const isLocked = ({ deliverAt }: StoredLetter): boolean =>
  deliverAt !== null && Date.parse(deliverAt) > Date.now()

export const isOwn = ({ direction }: StoredLetter): boolean => direction === 'mask_to_npc'

/** In the persona's inbox: what characters wrote, and own capsules whose time has come. */
export const isInInbox = (letter: StoredLetter): boolean =>
  isOwn(letter)
    ? letter.mailboxKey === 'time_capsule' && !isLocked(letter)
    : letter.mailboxKey !== 'time_capsule'

const ageOf = (character: CharacterRecord | null): number | null =>
  Number.parseInt(String(character?.structuredProfile.age ?? ''), 10) || null

export function peerToWire(character: CharacterRecord, personaId: string) {
  return {
    characterId: character.id,
    displayName: character.displayName,
    self: character.id === personaId,
    currentAge: ageOf(character),
    characterType: character.characterType,
  }
}

const bodyOf = ({ body, photo, signature, translation, isTranslated }: StoredLetter) => ({
  paperBody: body,
  photo: photo && { ...photo, url: mediaUrl(photo.objectKey) },
  signature,
  ...(isTranslated && translation && { translatedBody: translation }),
})

/** What the letter wants to know, and what was answered, as it stands in the chat. */
function chatPartOf(backend: Backend, { chat }: StoredLetter) {
  const message =
    chat && messagesIn(backend, chat.conversationLocalId).find(({ id }) => id === chat.messageId)
  const reply = message?.metadata?.letterReply
  if (!chat || !message || !isRecord(reply)) return null
  return {
    conversationLocalId: chat.conversationLocalId,
    wechatMessageId: chat.messageId,
    legacyMessageKind: message.messageKind,
    source: 'chat',
    replyOptions: reply.options,
    replyHeading: reply.heading,
    replySubmitCopy: reply.submitCopy,
    ...(reply.chosenOptionKey ? { chosenOptionKey: reply.chosenOptionKey } : {}),
  }
}

export function letterToWire(backend: Backend, letter: StoredLetter, tierTitle: string, withBody = false) {
  const nameOf = (id: string) => findCharacter(backend, id)?.displayName ?? ''
  const [me, ta] = [nameOf(letter.personaId), nameOf(letter.peerId)]
  const locked = isLocked(letter)
  const isMine = isOwn(letter)
  const isCapsule = letter.mailboxKey === 'time_capsule'
  const sealed = letter.openedAt === null && (isMine ? isCapsule : true)
  // A seal is broken on the phone: the text is already in the envelope.
  const readable = !locked
  const isAwaited =
    isMine && !locked && !sealed && !letter.isPhotoUnclear && letter.answerAt !== null && !letter.answerId
  const peer = findCharacter(backend, letter.peerId)
  const canWrite = peer !== null && !peer.deletedAt
  const selfAddressed = letter.peerId === letter.personaId
  const [senderName, recipientName] = isMine ? [me, ta] : [ta, me]
  return {
    letterPublicId: letter.id,
    createdAt: letter.createdAt,
    mailboxKey: letter.mailboxKey,
    direction: letter.direction,
    peerCharacterId: letter.peerId,
    senderName,
    recipientName,
    ...(letter.salutation && { salutation: letter.salutation }),
    signatureName: isMine ? letter.signature || me : senderName,
    selfAddressed,
    ...(letter.ageSide && { ageSide: letter.ageSide, targetAge: letter.targetAge }),
    ...(letter.deliverAt && { deliverAt: letter.deliverAt }),
    locked,
    ...(locked && { unlockAfterMs: Date.parse(letter.deliverAt ?? '') - Date.now() }),
    sealed,
    readable,
    tierKey: letter.tierKey,
    tierTitle,
    ...letter.look,
    collectedAt: letter.collectedAt,
    canTranslate: letter.translation !== null,
    canReply: !isMine && !selfAddressed && readable,
    ...(letter.answerId && { replyLetterPublicId: letter.answerId }),
    replyWriting: isAwaited && canWrite,
    // Who was deleted writes no more.
    replyEndedWithoutLetter: isAwaited && !canWrite,
    photoReplyPending: Boolean(letter.isPhotoUnclear),
    ...(readable && chatPartOf(backend, letter)),
    ...(withBody && (readable ? bodyOf(letter) : { paperBody: '' })),
  }
}

import type { LetterEnvelopeAppearance, LetterPaperAppearance } from './letter-appearance'

export const MAILBOX_KEYS = ['normal', 'time_capsule', 'festival', 'bond'] as const
export type MailboxKey = (typeof MAILBOX_KEYS)[number]
export type MailboxCategory = MailboxKey | 'all'

/** A character's letter to the persona, or the persona's own. */
export type LetterDirection = 'npc_to_mask' | 'mask_to_npc'
export type LetterBox = 'received' | 'sent'
export type AgeSide = 'past' | 'future'

/** The look with which a letter was sent. */
export interface LetterAppearance {
  version?: 1
  paper?: LetterPaperAppearance | null
  envelope?: LetterEnvelopeAppearance | null
  /** Instead of the paper's own. */
  ink?: string
}

export interface LetterPhotoRef {
  objectKey: string
  url: string
  width: number
  height: number
}

/** A letter's text and what belongs to it; a closed letter has none of them. */
interface LetterBody {
  paperBody?: string
  photo?: LetterPhotoRef | null
  signature?: string
  /** In Simplified Chinese. */
  translatedBody?: string
  narrationUrl?: string
  narrationZhUrl?: string
}

export const LETTER_BODY_FIELDS = [
  'paperBody',
  'photo',
  'signature',
  'translatedBody',
  'narrationUrl',
  'narrationZhUrl',
] as const satisfies (keyof LetterBody)[]

export interface Letter extends LetterBody {
  letterPublicId: string
  createdAt: string
  mailboxKey: MailboxKey
  direction: LetterDirection
  peerCharacterId?: string
  senderName?: string
  recipientName?: string
  salutation?: string
  signatureName?: string | null
  /** A capsule that the persona wrote to itself. */
  selfAddressed?: boolean
  ageSide?: AgeSide
  targetAge?: number
  /** When a capsule opens. */
  deliverAt?: string
  locked?: boolean
  unlockAfterMs?: number
  /** The moment of unlocking on this device's clock. */
  refreshAt?: number
  /** Nobody has opened the envelope yet. */
  sealed?: boolean
  readable?: boolean
  typeKey?: string
  tierKey?: string
  tierTitle?: string
  envelopeKey?: string
  paperKey?: string
  fontKey?: string
  appearance?: LetterAppearance | null
  collectedAt?: string | null
  collected?: boolean
  canTranslate?: boolean
  canReply?: boolean
  replyLetterPublicId?: string
  replyWriting?: boolean
  /** The answer waits until the character understands the photo. */
  photoReplyPending?: boolean
  replyEndedWithoutLetter?: boolean
  /** For a letter that came from a chat. */
  conversationLocalId?: string
  wechatMessageId?: string
  legacyMessageKind?: string
  source?: string
  replyOptions?: { key: string; label: string }[]
  replyHeading?: string
  replySubmitCopy?: string
  chosenOptionKey?: string
}

export interface LetterListQuery {
  mailboxKey?: MailboxKey
  direction?: LetterDirection
  peerCharacterId?: string
  excludeMailboxKey?: MailboxKey
  deliverDue?: boolean
  legacyAge?: boolean
  selfAddressed?: boolean
}

export interface LetterPage {
  letters: Letter[]
  nextCursor: string | null
}

export interface LetterThread {
  letters: Letter[]
  rootLetterPublicId: string
}

export interface LetterCountRow {
  mailboxKey: MailboxKey
  direction: LetterDirection
  count: number
  unreadCount: number | null
  nextDeliverAt?: string | null
  /** Own capsules that have reached the own inbox. */
  inboxCount?: number
}

export type LetterSurfaceKind = 'paper' | 'envelope'

/** A paper or an envelope to choose. */
export interface LetterSurface<Appearance = LetterPaperAppearance | LetterEnvelopeAppearance> {
  key: string
  label: string
  /** The user's own. */
  custom?: boolean
  revision?: number
  appearance?: Appearance
}

export interface LetterTier {
  tierKey: string
  title: string
  maxChars: number
  sendAmount?: number
  narrateAmount?: number
}

export interface LetterPeer {
  characterId: string
  displayName: string
  /** The persona itself, to whom a capsule may go. */
  self?: boolean
  currentAge: number | null
  characterType?: string
}

export interface LetterCatalog {
  types: { typeKey: string }[]
  tiers: LetterTier[]
  envelopes: LetterSurface<LetterEnvelopeAppearance>[]
  papers: LetterSurface<LetterPaperAppearance>[]
  fonts: { fontKey: string }[]
  peers: LetterPeer[]
}

export interface LetterSurfaceInput {
  /** Absent for a new one. */
  key?: string
  revision?: number
  requestId: string
  label: string
  appearance: LetterPaperAppearance | LetterEnvelopeAppearance
}

export interface LetterSendInput {
  peerCharacterId: string
  typeKey: string
  tierKey: string
  envelopeKey: string
  paperKey: string
  paperBody: string
  appearanceRevisions?: { paper?: number; envelope?: number }
  signature?: string | null
  textColor?: string
  photo?: Omit<LetterPhotoRef, 'url'>
  fontKey?: string
  deliverAt?: string
  ageSide?: AgeSide
  targetAge?: number
  inReplyToLetterPublicId?: string
}

/** Own capsules stand by their opening, all else by when it was written. */
export function letterSortTime({ mailboxKey, direction, deliverAt, createdAt }: Letter): number {
  const isOwnCapsule = mailboxKey === 'time_capsule' && direction === 'mask_to_npc'
  return Date.parse(isOwnCapsule && deliverAt ? deliverAt : createdAt)
}

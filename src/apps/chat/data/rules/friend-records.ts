/*
 * Reads untyped records about friends, requests, blocks and group members into fixed shapes. Each
 * normalizer returns null when the record has no usable id, and otherwise fills every field, so
 * callers only have to drop the nulls. What requests and friendships tell about the other side
 * goes through `peerOf`, and a deleted friendship is built on top of an ordinary one. The three
 * small readers at the end decide how strictly a field is read.
 */
import { isDictionary, oneOf, type Dictionary } from '@/platform/read-values'

const CHARACTER_TYPES = ['npc', 'persona', 'system'] as const
const REQUEST_STATUSES = ['pending', 'accepted', 'rejected', 'superseded'] as const

export type ChatCharacterType = (typeof CHARACTER_TYPES)[number]

/**
 * The part that requests and friendships share, filled by `peerOf`.
 */
interface FriendPeer {
  peerVirtualAccountId: string
  peerCharacterId: string | null
  peerDisplayName: string | null
  peerCharacterType: ChatCharacterType | null
  peerCharacterDeleted: boolean
  peerAvatarUrl: string | null
}

export interface FriendRequest extends FriendPeer {
  id: string
  fromVirtualAccountId: string
  toVirtualAccountId: string
  status: (typeof REQUEST_STATUSES)[number]
  note: string | null
  rejectNote: string | null
  createdAt: string
  resolvedAt: string | null
  /** As seen from the owner account. */
  direction: 'incoming' | 'outgoing'
}

export interface Friendship extends FriendPeer {
  id: string
  aVirtualAccountId: string
  bVirtualAccountId: string
  establishedAt: string
  /** The persona under which the peer character was created. */
  peerCreationMaskCharacterId: string | null
  /**
   * Null also when the remark was sent as an empty text, unlike the peer's name, which may be
   * empty.
   */
  wechatPeerRemark: string | null
}

export interface DeletedFriendship extends Friendship {
  deletedAt: string
}

export interface ChatBlock {
  id: string
  blockerVirtualAccountId: string
  blockedVirtualAccountId: string
  createdAt: string
}

/** One member of a group. */
export interface ChatCharacterRef {
  characterId: string
  virtualAccountId: string | null
  displayName: string | null
  characterType: string | null
  avatarUrl: string | null
}

export interface GroupRoster {
  items: ChatCharacterRef[]
  groupName: string
  groupAvatarUrl: string | null
  createdByUserId: string | null
}

/**
 * An unknown status is read as "pending", and any direction other than "incoming" as "outgoing".
 */
export function normalizeFriendRequest(raw: unknown): FriendRequest | null {
  // The id has to be text that is not empty: a record with the number 7 as its id is dropped.
  if (!isDictionary(raw) || !text(raw.id)) return null
  return {
    id: text(raw.id),
    fromVirtualAccountId: text(raw.fromVirtualAccountId),
    toVirtualAccountId: text(raw.toVirtualAccountId),
    status: oneOf(REQUEST_STATUSES, raw.status) ?? 'pending',
    note: shownText(raw.note),
    rejectNote: shownText(raw.rejectNote),
    createdAt: text(raw.createdAt),
    resolvedAt: textOrNull(raw.resolvedAt),
    direction: raw.direction === 'incoming' ? 'incoming' : 'outgoing',
    ...peerOf(raw),
  }
}

export function normalizeFriendship(raw: unknown): Friendship | null {
  if (!isDictionary(raw) || !text(raw.id)) return null
  return {
    id: text(raw.id),
    aVirtualAccountId: text(raw.aVirtualAccountId),
    bVirtualAccountId: text(raw.bVirtualAccountId),
    establishedAt: text(raw.establishedAt),
    ...peerOf(raw),
    peerCreationMaskCharacterId: shownText(raw.peerCreationMaskCharacterId),
    wechatPeerRemark: shownText(raw.wechatPeerRemark) || null,
  }
}

/**
 * Needs a valid friendship and a deletion time; without the time the result is null, not an
 * ordinary friendship.
 */
export function normalizeDeletedFriendship(raw: unknown): DeletedFriendship | null {
  const friendship = normalizeFriendship(raw)
  // `raw` is still unknown to the type checker at this point, hence the second check.
  const deletedAt = isDictionary(raw) ? text(raw.deletedAt) : ''
  return friendship && deletedAt ? { ...friendship, deletedAt } : null
}

export function normalizeChatBlock(raw: unknown): ChatBlock | null {
  if (!isDictionary(raw) || !text(raw.id)) return null
  return {
    id: text(raw.id),
    blockerVirtualAccountId: text(raw.blockerVirtualAccountId),
    blockedVirtualAccountId: text(raw.blockedVirtualAccountId),
    createdAt: text(raw.createdAt),
  }
}

export function normalizeChatCharacterRef(raw: unknown): ChatCharacterRef | null {
  // A member is identified by its character; the account may be missing and is then null.
  if (!isDictionary(raw) || !text(raw.characterId)) return null
  return {
    characterId: text(raw.characterId),
    virtualAccountId: textOrNull(raw.virtualAccountId),
    displayName: shownText(raw.displayName),
    characterType: shownText(raw.characterType),
    avatarUrl: shownText(raw.avatarUrl),
  }
}

/**
 * A missing account id becomes an empty text and does not reject the record, so it can be empty in
 * a finished friendship. Only a literal true marks the character as deleted.
 */
function peerOf(raw: Dictionary): FriendPeer {
  return {
    peerVirtualAccountId: text(raw.peerVirtualAccountId),
    peerCharacterId: textOrNull(raw.peerCharacterId),
    peerDisplayName: shownText(raw.peerDisplayName),
    peerCharacterType: oneOf(CHARACTER_TYPES, raw.peerCharacterType) ?? null,
    peerCharacterDeleted: raw.peerCharacterDeleted === true,
    peerAvatarUrl: shownText(raw.peerAvatarUrl),
  }
}

/**
 * Strict: a number gives null, while an empty text stays as it is.
 */
const textOrNull = (value: unknown): string | null => (typeof value === 'string' ? value : null)
/**
 * For required fields, where anything that is no text becomes an empty one.
 */
const text = (value: unknown): string => textOrNull(value) ?? ''
/**
 * Lenient, for texts that are shown: the number 5 becomes "5", and only null and undefined give
 * null.
 */
const shownText = (value: unknown): string | null => (value == null ? null : String(value))

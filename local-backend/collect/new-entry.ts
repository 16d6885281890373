/*
 * Builds a notebook entry from a client's payload and returns it without storing it. `newEntry`
 * collects media, text, time, people and money through helpers, which leave out, shorten or refuse
 * what doesn't fit. The media of a moment and the details of money are looked up in the backend by
 * the payload's source reference, not copied from the payload.
 */
import { randomUUID } from 'node:crypto'
import { drawPhoto } from '../chat/photo-files'
import type { Backend } from '../context'
import { charactersOf, findCharacter } from '../domains/characters'
import { ownMediaKey } from '../domains/media'
import { ApiFailure, isRecord, text } from '../http'
import { momentMedia } from '../life/moment-media'
import { findEnvelope } from '../wallet/envelopes'
import { moneyDetail } from '../wallet/message-detail'
import { firstAppearance } from './first-appearance'
import { entriesOf, type Entry, type Owner } from './records'

type Payload = Record<string, unknown>

export const MAX_BODY = 4000
const CHAT_APP = 'rerazozivuriv'
const MOMENT_APP = 'character_moment'

export function newEntry(backend: Backend, owner: Owner, folderId: string, payload: Payload): Entry {
  const media = mediaOf(backend, owner, payload)
  const bodyText = bodyOf(payload)
  if (!bodyText && !media.length) throw new ApiFailure(400, 'collection_item_empty', '没有可收藏的内容')
  // The first medium decides the content type, so a photo followed by a recording makes an
  // 'image'. The look depends on how many entries the owner has before this one is added: with
  // five looks, the sixth entry starts again at the first.
  return {
    id: randomUUID(),
    ...owner,
    folderId,
    contentType: media[0]?.kind ?? 'text',
    sourceAppId: text(payload.sourceAppId),
    sourceKind: text(payload.sourceKind) || 'manual',
    sourceRef: text(payload.sourceRef),
    title: text(payload.title).slice(0, 200) || null,
    bodyText,
    media,
    occurredAt: timeOf(payload.occurredAt),
    createdAt: new Date().toISOString(),
    zhTranslation: text(payload.zhTranslation).slice(0, MAX_BODY),
    ...peopleOf(backend, owner, payload),
    walletSnapshot: frozenMoney(backend, owner, payload),
    appearance: firstAppearance(entriesOf(backend, owner).length),
  }
}

function mediaOf(backend: Backend, { userId }: Owner, payload: Payload): Entry['media'] {
  if (payload.sourceAppId === MOMENT_APP) {
    return momentMedia(backend, userId, text(payload.sourceKind), text(payload.sourceRef))
  }
  // Media that isn't a list counts as none, and list items that aren't objects are skipped. Any
  // kind other than 'audio' becomes 'image', and a duration is kept only above zero.
  return (Array.isArray(payload.media) ? payload.media : []).filter(isRecord).map((each) => ({
    kind: each.kind === 'audio' ? 'audio' : 'image',
    objectKey: knownKey(backend, userId, each.objectKey),
    ...(Number(each.durationMs) > 0 && { durationMs: Number(each.durationMs) }),
  }))
}

export function bodyOf({ bodyText }: Payload): string {
  const body = typeof bodyText === 'string' ? bodyText : ''
  // A body of exactly 4000 characters passes and a longer one is refused, whereas a translation
  // that is too long is simply cut.
  if (body.length > MAX_BODY) throw new ApiFailure(400, 'collection_body_too_long', '正文过长')
  return body
}

/**
 * Gives the time in UTC, or null when it is missing or unreadable, so a bad time doesn't stop the
 * entry from being made.
 */
export function timeOf(value: unknown): string | null {
  const time = Date.parse(text(value))
  return Number.isNaN(time) ? null : new Date(time).toISOString()
}

/** Who the entry is about, and which of the user's characters may read it. */
export function peopleOf(backend: Backend, { userId }: Owner, payload: Payload): Partial<Entry> {
  const named = findCharacter(backend, text(payload.relatedCharacterId))
  // Ends as the id only when the character belongs to this user; otherwise it is falsy and both
  // related fields are left out. The related name is the payload's own, while the reader's name
  // comes from the character's record.
  const related = named?.ownerUserId === userId && named.id
  const reader = charactersOf(backend, userId).find(
    ({ id, characterType }) => id === payload.audienceCharacterId && characterType === 'npc',
  )
  return {
    ...(related && {
      relatedCharacterId: related,
      relatedCharacterName: text(payload.relatedCharacterName).slice(0, 128),
    }),
    ...(reader && { audienceCharacterId: reader.id, audienceCharacterName: reader.displayName }),
  }
}

/** An upload of the user's own, or a photo that a character took. */
function knownKey(backend: Backend, userId: string, value: unknown): string {
  const key = text(value)
  // The prefix alone isn't enough: `drawPhoto` must also return something for the key. If it
  // doesn't, the key has to pass `ownMediaKey` like any other.
  return key.startsWith('images/generate/') && drawPhoto(backend, key)
    ? key
    : ownMediaKey(backend, userId, key)
}

/** Money stays in the notebook as it was when it was collected. */
function frozenMoney(backend: Backend, { userId, account }: Owner, payload: Payload): Payload | null {
  const messageId = text(payload.sourceRef)
  // Only a chat message with an envelope has money to show, so `moneyDetail` is asked after this
  // check.
  if (payload.sourceAppId !== CHAT_APP || !findEnvelope(backend, messageId)) return null
  const detail = moneyDetail(backend, userId, messageId, account)
  // A refund on expiry lands in `refundedAt` too, when there is no other refund time.
  return {
    version: 1,
    kind: detail.kind,
    amount: detail.amount,
    status: detail.status,
    statusText: detail.cardStatusText,
    createdAt: detail.createdAt,
    note: detail.text,
    senderName: detail.senderDisplayName,
    receiverName: detail.receiverDisplayName,
    senderCharacterId: detail.senderCharacterId,
    receiverCharacterId: detail.receiverCharacterId,
    acceptedAt: detail.acceptedAt,
    claimedAt: detail.claimedAt,
    refundedAt: detail.refundedAt ?? detail.expiredRefundedAt,
  }
}

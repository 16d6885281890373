/*
 * Brings the official stickers and those a user made into one record shape, and turns such a
 * record into the body and metadata of a chat message. What users made lives in the `userStickers`
 * state slice, keyed by user id. A sticker is looked up by id, first among the official ones and
 * then among the user's own, so a caller needn't know where it came from.
 */
import type { Backend } from '../context'
import { mediaUrl } from '../domains/media'
import {
  OFFICIAL_PACKS,
  OFFICIAL_SINGLES,
  STICKER_ANSWER,
  STICKER_ANSWERS,
  type OfficialSticker,
} from '../people/official-stickers'
import type { StoredMessage } from './records'

/** A sticker as the app gets it, in lists and in messages. */
export interface StickerRecord {
  id: string
  title: string
  semanticText: string
  imageUrl: string
  mimeType: string
  width: number
  height: number
  isAnimated: boolean
}

export interface OwnSticker extends Omit<StickerRecord, 'title' | 'imageUrl'> {
  objectKey: string
}

export interface OwnPack {
  id: string
  title: string
  stickerIds: string[]
}

export interface UserStickers {
  /** All that the user has made and still keeps, single or in a pack. */
  made: OwnSticker[]
  /** The single ones, first in front. */
  singleIds: string[]
  packs: OwnPack[]
  /** Packs switched off, official ones too. */
  disabledPackIds: string[]
}

export const allUserStickers = (backend: Backend) =>
  backend.state.slice<Record<string, UserStickers>>('userStickers', () => ({}))

/**
 * Stores an empty collection for a user on first use, even when the caller only reads, so the
 * result is the object kept in the slice.
 */
export const userStickersOf = (backend: Backend, userId: string): UserStickers =>
  (allUserStickers(backend)[userId] ??= { made: [], singleIds: [], packs: [], disabledPackIds: [] })

export function officialStickerRecord({ id, semanticText, art }: OfficialSticker): StickerRecord {
  return {
    id,
    title: semanticText,
    semanticText,
    imageUrl: `/media/stickers/${id}.svg`,
    mimeType: 'image/svg+xml',
    width: 240,
    height: 240,
    isAnimated: art.moves !== undefined,
  }
}

/**
 * The object key is taken out here, so the record carries only the URL built from it.
 */
export function ownStickerRecord({ objectKey, ...facts }: OwnSticker): StickerRecord {
  return { ...facts, title: facts.semanticText, imageUrl: mediaUrl(objectKey) }
}

export const findOfficialSticker = (stickerId: string): OfficialSticker | undefined =>
  [...OFFICIAL_SINGLES, ...OFFICIAL_PACKS.flatMap(({ stickers }) => stickers)].find(
    ({ id }) => id === stickerId,
  )

/**
 * An official sticker wins over an own one with the same id. Packs switched off aren't checked, so
 * their stickers are still found; null means that no sticker has this id.
 */
export function findSticker(backend: Backend, userId: string, stickerId: string): StickerRecord | null {
  const official = findOfficialSticker(stickerId)
  if (official) return officialStickerRecord(official)
  const own = userStickersOf(backend, userId).made.find(({ id }) => id === stickerId)
  return own ? ownStickerRecord(own) : null
}

export function findStickerPack(
  backend: Backend,
  userId: string,
  packId: string,
): { id: string; title: string } | undefined {
  return [...OFFICIAL_PACKS, ...userStickersOf(backend, userId).packs].find(({ id }) => id === packId)
}

/** What a message keeps of its sticker, which may be deleted later. */
export function stickerMessage(
  { id: stickerId, title: stickerTitle, ...facts }: StickerRecord,
  pack?: { id: string; title: string },
): Pick<StoredMessage, 'body' | 'metadata'> {
  // Without a pack both keys are still there, as null.
  const from = { stickerPackId: pack?.id ?? null, stickerPackTitle: pack?.title ?? null }
  return { body: facts.semanticText, metadata: { stickerId, stickerTitle, ...from, ...facts } }
}

export function answerToSticker(said: string): Pick<StoredMessage, 'body' | 'metadata'> {
  // The first pattern that matches decides, so the order of the answers counts. The id found must
  // belong to an official sticker: for an unknown one the `!` below would hide an undefined, and
  // `officialStickerRecord` would throw on it.
  const id = STICKER_ANSWERS.find(([words]) => words.test(said))?.[1] ?? STICKER_ANSWER
  return stickerMessage(officialStickerRecord(findOfficialSticker(id)!))
}

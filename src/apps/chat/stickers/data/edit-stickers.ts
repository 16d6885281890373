/*
 * Changes the user's stickers and packs on the server and carries the result into the shared
 * lists. Most changes go through `edit`, which waits for the answer and applies it only if the
 * user is still the same. Texts are checked before a request is made. Where a change can affect
 * the other lists, they are fetched again afterwards, and a failure of that doesn't undo or fail
 * the change.
 */
import { assertStickerTextsSavable, assertTextsSavable } from '@/core/guard/save-guards'
import {
  refreshUserStandaloneStickers,
  refreshUserStickerPacks,
  resolveUserStickerPack,
} from './load-stickers'
import {
  patchStickerPackEnabled,
  postSticker,
  postStickerPack,
  postStickerToFront,
  putStickerPack,
  removeSticker,
  removeStickerPack,
} from './sticker-api'
import type { NewStickerInput, Sticker, StickerPack, StickerPackInput } from './sticker-records'
import {
  loaded,
  noteStickerChange,
  officialPacks,
  packs,
  rememberStickerUser,
  userPacks,
  userStandaloneStickers,
} from './sticker-state'

/** The lists change when the server has agreed, and only while the same user looks at them. */
async function edit<Answer>(request: Promise<Answer>, apply: (answer: Answer) => void): Promise<Answer> {
  // Taken before the wait, so that a change of user during the request is noticed.
  const isCurrent = rememberStickerUser()
  const answer = await request
  if (isCurrent()) {
    apply(answer)
    noteStickerChange()
  }
  // The caller gets the answer even when the lists were left alone.
  return answer
}

/**
 * Also removes an older copy with the same id: b put before [a, b, c] gives [b, a, c].
 */
const toFront = <Item extends { id: string }>(list: readonly Item[], item: Item): Item[] => [
  item,
  ...list.filter(({ id }) => id !== item.id),
]

const assertPackSavable = ({ title, stickers }: StickerPackInput): void =>
  assertStickerTextsSavable(
    title,
    stickers.map((sticker) => ('semanticText' in sticker ? sticker.semanticText : '')),
  )

export async function createUserStickerPack(input: StickerPackInput): Promise<StickerPack> {
  assertPackSavable(input)
  return edit(postStickerPack(input), (pack) => {
    userPacks.value = toFront(userPacks.value, pack)
    loaded.value = true
  })
}

export async function updateUserStickerPack(packId: string, input: StickerPackInput): Promise<StickerPack> {
  assertPackSavable(input)
  const pack = await edit(putStickerPack(packId, input), (updated) => {
    // The pack keeps its place in the list; if it isn't there, nothing is added.
    userPacks.value = userPacks.value.map((each) => (each.id === packId ? updated : each))
    loaded.value = true
  })
  // The pack is saved by now, so a failed refresh must not look like a failed save.
  await refreshUserStandaloneStickers().catch(() => undefined)
  return pack
}

export async function deleteUserStickerPack(packId: string): Promise<void> {
  await edit(removeStickerPack(packId), () => {
    userPacks.value = userPacks.value.filter(({ id }) => id !== packId)
  })
  await refreshUserStandaloneStickers().catch(() => undefined)
}

export async function createUserStandaloneSticker(input: NewStickerInput): Promise<Sticker> {
  assertTextsSavable(input.semanticText)
  return edit(postSticker(input), (sticker) => {
    userStandaloneStickers.value = toFront(userStandaloneStickers.value, sticker)
    loaded.value = true
  })
}

/** It also leaves every pack of the user. */
export async function deleteUserSticker(stickerId: string): Promise<void> {
  // The lists are corrected locally first, so they are right even if both refreshes below fail. A
  // pack whose cover was this sticker is left without a cover.
  await edit(removeSticker(stickerId), () => {
    userStandaloneStickers.value = userStandaloneStickers.value.filter(({ id }) => id !== stickerId)
    userPacks.value = userPacks.value.map((pack) => ({
      ...pack,
      coverStickerId: pack.coverStickerId === stickerId ? null : pack.coverStickerId,
      items: pack.items.filter((item) => item.stickerId !== stickerId),
    }))
  })
  // Each refresh has its own catch, so the second runs even when the first fails.
  await refreshUserStickerPacks().catch(() => undefined)
  await refreshUserStandaloneStickers().catch(() => undefined)
}

export async function moveStandaloneStickerToFront(stickerId: string): Promise<void> {
  await edit(postStickerToFront(stickerId), (sticker) => {
    userStandaloneStickers.value = toFront(userStandaloneStickers.value, sticker)
  })
}

export async function movePackStickerToFront(packId: string, stickerId: string): Promise<StickerPack> {
  // May ask the server when the pack isn't known here, and gives null if it isn't found there
  // either.
  const pack = await resolveUserStickerPack(packId)
  if (!pack) throw new Error('sticker_pack_not_found')
  const ids = pack.items.map((item) => item.stickerId)
  // With ids [a, b, c], c gives [c, a, b]. An id that isn't in the pack leaves the order as it is,
  // and the pack is still sent.
  const order = ids.includes(stickerId) ? [stickerId, ...ids.filter((id) => id !== stickerId)] : ids
  // The whole pack is sent, with its title and the ids of all its stickers, so the title passes
  // the text check again.
  return updateUserStickerPack(pack.id, {
    title: pack.title,
    stickers: order.map((id) => ({ stickerId: id })),
  })
}

/** The switch moves at once and goes back alone when the server refuses. */
export async function setStickerPackEnabled(packId: string, enabled: boolean): Promise<void> {
  const id = packId.trim()
  if (!id) throw new Error('sticker_pack_not_found')
  const isCurrent = rememberStickerUser()
  // Undefined when the pack isn't in the lists; then there is nothing to go back to.
  const before = packs.value.find((pack) => pack.id === id)?.enabled
  setPackEnabledLocally(id, enabled)
  try {
    await patchStickerPackEnabled(id, enabled)
  } catch (error) {
    // After a change of user the lists belong to someone else and must not get the old value. The
    // error is passed on in either case.
    if (isCurrent() && before !== undefined) setPackEnabledLocally(id, before)
    throw error
  }
}

function setPackEnabledLocally(packId: string, enabled: boolean): void {
  // The id alone doesn't tell which list holds the pack, so both are gone through.
  for (const list of [officialPacks, userPacks]) {
    list.value = list.value.map((pack) => (pack.id === packId ? { ...pack, enabled } : pack))
  }
  noteStickerChange()
}

/*
 * Fills the shared sticker lists from the server, all at once or one by one. A full load is shared
 * by callers who come while it runs, and is left out while the lists are fresh. Each fetch
 * remembers the user it began for and writes nothing once that user has changed.
 */
import { errorSentence } from '@/core/error-sentence'
import { fetchMyStickerPacks, fetchMyStickers, fetchOfficialStickers } from './sticker-api'
import type { StickerPack } from './sticker-records'
import {
  errorText,
  findUserStickerPack,
  loaded,
  loading,
  noteStickerChange,
  officialPacks,
  officialStickers,
  rememberStickerUser,
  stickersAgeMs,
  userPacks,
  userStandaloneStickers,
} from './sticker-state'

const FRESH_MS = 30_000

interface Load {
  isCurrent: () => boolean
  done: Promise<void>
}
/**
 * Shared by all callers; a load begun for a former user no longer counts.
 */
let running: Load | null = null

/** Brings every list up to date; without `force` only when the last change is a while ago. */
export async function loadStickerPacks(force = false): Promise<void> {
  // A forced call can't use the running load, whose answers may be older than the wish for new
  // ones. It waits for the end, whatever the outcome, and looks again, since another load may have
  // begun meanwhile.
  while (running?.isCurrent()) {
    if (!force) return running.done
    await running.done.catch(() => undefined)
  }
  if (!force && loaded.value && stickersAgeMs() < FRESH_MS) return
  const isCurrent = rememberStickerUser()
  // Loading and failure are shown only for a forced or a first load; others run quietly.
  const load: Load = { isCurrent, done: loadAll(force || !loaded.value, isCurrent) }
  running = load
  try {
    await load.done
  } finally {
    // A load for the next user may have taken the place already and must stay.
    if (running === load) running = null
  }
}

async function loadAll(isVisible: boolean, isCurrent: () => boolean): Promise<void> {
  if (isVisible) {
    loading.value = true
    errorText.value = ''
  }
  try {
    // Nothing is written when this one fails, whereas the user's own two lists may fail singly.
    const official = await fetchOfficialStickers()
    // What can't be read now stays as it is shown.
    const [myPacks, myStickers] = await Promise.all([
      fetchMyStickerPacks().catch(() => null),
      fetchMyStickers().catch(() => null),
    ])
    if (!isCurrent()) return
    officialPacks.value = official.packs
    officialStickers.value = official.stickers
    // Null means the fetch failed. An empty list is a real answer and replaces the old one.
    userPacks.value = myPacks ?? userPacks.value
    userStandaloneStickers.value = myStickers ?? userStandaloneStickers.value
    loaded.value = true
    errorText.value = ''
    noteStickerChange()
  } catch (error) {
    // Nobody has asked for a quiet one, and its failure hides nothing.
    if (isVisible && isCurrent()) errorText.value = errorSentence(error)
    throw error
  } finally {
    if (isVisible && isCurrent()) loading.value = false
  }
}

export async function refreshUserStickerPacks(): Promise<void> {
  const isCurrent = rememberStickerUser()
  const fresh = await fetchMyStickerPacks()
  if (!isCurrent()) return
  // A failed fetch goes to the caller and leaves the list as it was.
  userPacks.value = fresh
  loaded.value = true
  noteStickerChange()
}

export async function refreshUserStandaloneStickers(): Promise<void> {
  const isCurrent = rememberStickerUser()
  const fresh = await fetchMyStickers()
  if (!isCurrent()) return
  userStandaloneStickers.value = fresh
  noteStickerChange()
}

/** One of the user's packs, which may have been made on another device. */
export async function resolveUserStickerPack(packId: string): Promise<StickerPack | null> {
  // A known pack is returned without a request, so it is as old as the list.
  const known = findUserStickerPack(packId)
  if (known) return known
  await refreshUserStickerPacks()
  return findUserStickerPack(packId)
}

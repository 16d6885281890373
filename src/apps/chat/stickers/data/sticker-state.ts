/*
 * Holds the sticker state that the whole app shares, with official and own lists kept apart and
 * joined in computed views. The lists are shallow refs, so a change shows when a new array is
 * assigned, not when an entry is altered in place. A change of user empties the lists and resets
 * the flags.
 */
import { computed, ref, shallowRef } from 'vue'
import { forgetOnUserChange, getSessionUserId } from '@/core/session/access'
import type { Sticker, StickerPack } from './sticker-records'

/** The tab of the single stickers, among the packs' ids. */
export const STANDALONE_TAB = '__standalone__'

export const officialPacks = shallowRef<StickerPack[]>([])
export const officialStickers = shallowRef<Sticker[]>([])
export const userPacks = shallowRef<StickerPack[]>([])
export const userStandaloneStickers = shallowRef<Sticker[]>([])

export const packs = computed(() => [...officialPacks.value, ...userPacks.value])
export const standaloneStickers = computed(() =>
  mergeStickersById(userStandaloneStickers.value, officialStickers.value),
)

export const loading = ref(false)
export const loaded = ref(false)
export const errorText = ref('')

/**
 * Zero makes the age huge until the first change is noted.
 */
let changedAt = 0

export const noteStickerChange = (): void => void (changedAt = Date.now())
export const stickersAgeMs = (): number => Date.now() - changedAt

forgetOnUserChange(() => {
  officialPacks.value = []
  officialStickers.value = []
  userPacks.value = []
  userStandaloneStickers.value = []
  loading.value = false
  loaded.value = false
  errorText.value = ''
})

/** Whether a late answer still belongs to whoever is signed in. */
export function rememberStickerUser(): () => boolean {
  // The id is taken at the call, so call this before the request is awaited.
  const userId = getSessionUserId()
  return () => getSessionUserId() === userId
}

/** Each id once, where it stands first. */
export function mergeStickersById(first: readonly Sticker[], second: readonly Sticker[]): Sticker[] {
  // A `Map` keeps the order of insertion. Own [both] with official [heart, both] gives the own
  // `both`, then `heart`.
  const byId = new Map<string, Sticker>()
  for (const sticker of [...first, ...second]) if (!byId.has(sticker.id)) byId.set(sticker.id, sticker)
  return [...byId.values()]
}

export function findUserStickerPack(packId: string): StickerPack | null {
  const id = packId.trim()
  return userPacks.value.find((pack) => pack.id === id) ?? null
}

/*
 * Keeps the backgrounds and appearance values of each character's surfaces in module-level maps,
 * so that screens can read them without waiting. hydrateAppearanceRuntime binds a user and a
 * character and fills the maps from the saved record through the ordinary setters. Once a user is
 * bound, those setters also save what they are given; before that, changes live in memory only.
 * The setters don't raise the two revisions, so whoever needs screens to read again calls the bump
 * functions as well.
 */
import { ref, shallowRef } from 'vue'
import { preloadAppearanceImages, preloadImage, resetBackgroundImages } from './background-images'
import { resetBackgroundWrites } from './background-writes'
import {
  isAppearanceSurface,
  readPresentationRecord,
  savePresentationAppearance,
  savePresentationBackground,
  type AppearanceSurface,
  type AppearanceValues,
} from './presentation-record'

const BACKGROUND = '::bg::'
const PRELOADED_BACKGROUND_SURFACES = [
  'shell.desktop',
  'wechat.conversation_list',
  'wechat.default_chat',
  'jianmian.default_session',
]

/**
 * Holds trimmed, non-empty addresses only, and each key here is in knownBackgrounds too.
 */
const backgrounds = new Map<string, string>()
/** Also holds the keys without a background: "none" is an answer, unlike "not asked yet". */
const knownBackgrounds = new Set<string>()
const appearances = new Map<string, AppearanceValues>()

let boundUserId = ''
let boundCharacterId = ''
/**
 * True while the saved record is replayed, so that the setters don't write back what was just
 * read.
 */
let isRestoring = false

/** Rises by surface when its values were replaced, so that its screens read them again. */
export const appearanceRevision = shallowRef<Readonly<Record<string, number>>>({})
export const conversationListBackgroundRevision = ref(0)

export function backgroundCacheKey(characterId: string, surfaceKey: string): string {
  return `${characterId}${BACKGROUND}${surfaceKey}`
}

export function appearanceKey(characterId: string, surface: string): string {
  return `${characterId}::appearance::${surface}`
}

/**
 * An empty result means either no background or not asked yet; hasRuntimeBackground tells the two
 * apart.
 */
export function getRuntimeBackground(key: string): string {
  return backgrounds.get(key) ?? ''
}

export function hasRuntimeBackground(key: string): boolean {
  return knownBackgrounds.has(key)
}

export function knownBackgroundKeys(): string[] {
  return [...knownBackgrounds]
}

export function setRuntimeBackground(key: string, url: string): void {
  const address = url.trim()
  knownBackgrounds.add(key)
  if (address) backgrounds.set(key, address)
  else backgrounds.delete(key)
  persistRuntimeBackground(key, address)
}

function persistRuntimeBackground(key: string, url: string): void {
  if (isRestoring || !boundUserId) return
  // Splits at the first separator: 'c1::bg::shell.desktop' gives 'c1' and 'shell.desktop'. The
  // character comes from the key, not from the bound one, and a key that lacks either part stays
  // in memory only.
  const split = key.indexOf(BACKGROUND)
  const surfaceKey = key.slice(split + BACKGROUND.length)
  if (split > 0 && surfaceKey) {
    savePresentationBackground(boundUserId, key.slice(0, split), surfaceKey, url)
  }
}

/** A copy: what the caller changes in it stays with the caller. */
export function getSurfaceAppearance(characterId: string, surface: string): AppearanceValues | null {
  const values = appearances.get(appearanceKey(characterId, surface))
  return values ? { ...values } : null
}

export function setSurfaceAppearance(characterId: string, surface: string, values: AppearanceValues): void {
  appearances.set(appearanceKey(characterId, surface), { ...values })
  if (!isRestoring && boundUserId) savePresentationAppearance(boundUserId, characterId, surface, values)
}

export function bumpSurfaceAppearanceRevision(surface: AppearanceSurface): void {
  const revisions = appearanceRevision.value
  // A shallowRef notices only a new value, so the record is replaced instead of changed in place.
  appearanceRevision.value = { ...revisions, [surface]: (revisions[surface] ?? 0) + 1 }
}

/** The conversation list has another wallpaper. */
export function bumpAppearanceRevision(): void {
  conversationListBackgroundRevision.value += 1
}

/** Brings back how the character's screens looked last, and from now on remembers changes for this user. */
export function hydrateAppearanceRuntime(userId: string, characterId: string): void {
  // A repeated call for the bound pair stops here, so newer values in memory aren't overwritten
  // from the record.
  if (!userId || !characterId || (userId === boundUserId && characterId === boundCharacterId)) return
  boundUserId = userId
  boundCharacterId = characterId
  const record = readPresentationRecord(userId, characterId)
  // The binding above stands even without a record, so the first changes are saved.
  if (!record) return
  const looks = Object.entries(record.appearance).filter(([surface]) => isAppearanceSurface(surface))
  isRestoring = true
  try {
    for (const [surface, values] of looks) setSurfaceAppearance(characterId, surface, values)
    for (const [surfaceKey, url] of Object.entries(record.backgrounds)) {
      setRuntimeBackground(backgroundCacheKey(characterId, surfaceKey), url)
    }
  } finally {
    // Reset in finally, since a throw during the replay would otherwise switch saving off for
    // good.
    isRestoring = false
  }
  // A surface without a saved background yields '', which the preload ignores.
  for (const surface of PRELOADED_BACKGROUND_SURFACES) preloadImage(record.backgrounds[surface] ?? '')
  for (const [, values] of looks) preloadAppearanceImages(values)
}

/**
 * Clearing the binding stops saving and lets the next hydrate run even for the same user and
 * character.
 */
export function resetAppearanceRuntime(): void {
  backgrounds.clear()
  knownBackgrounds.clear()
  appearances.clear()
  resetBackgroundImages()
  resetBackgroundWrites()
  appearanceRevision.value = {}
  conversationListBackgroundRevision.value = 0
  boundUserId = ''
  boundCharacterId = ''
}

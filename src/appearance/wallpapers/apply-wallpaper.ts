/*
 * Stores a chosen background on the server and then brings what the screens show in line. The save
 * comes first, so a failed one leaves the display as it was. Default chat backgrounds take a queue
 * of their own, because that change needs the picture before as well as the one after; a single
 * chat's background is checked for a newer choice after each wait instead. Clearing a removed
 * picture goes back through the same path as choosing one.
 */
import { useShell } from '@/core/root/shell-profile'
import { useJianmian } from '@/core/root/use-jianmian'
import { useThemeLibrary } from '@/core/root/use-theme-library'
import {
  backgroundCacheKey,
  bumpAppearanceRevision,
  getRuntimeBackground,
  setRuntimeBackground,
} from '../data/appearance-runtime'
import {
  applyDefaultChatBackground,
  chatBackgroundRevision,
  defaultChatBackgroundUrls,
  fetchDefaultChatBackground,
  markConversationBackgroundWrite,
  setConversationBackgroundCache,
} from '../data/conversation-background'
import type { BackgroundSurface } from '../data/theme-records'
import { surfaceSelection, type WallpaperSelection } from './wallpaper-selection'

/** Each change of the default begins where the one before it ended. */
let defaultChatChanges: Promise<unknown> = Promise.resolve()

/** Sets the background of a surface and shows it there at once. */
export async function applyToSurface(
  surface: BackgroundSurface,
  characterId: string,
  wallpaperId: string | null,
): Promise<WallpaperSelection> {
  if (surface === 'wechat.default_chat') {
    const change = defaultChatChanges.then(() => changeDefaultChat(characterId, wallpaperId))
    // The queue swallows a failure so that the next change still runs; the caller gets it from
    // `change`.
    defaultChatChanges = change.catch(() => undefined)
    return change
  }
  const saved = await useThemeLibrary().setBackgroundPreference(surface, { characterId, wallpaperId })
  const imageUrl = saved.imageUrl || null
  if (surface === 'shell.desktop') {
    useShell().patchShellWallpaperUrl(saved.wallpaperId, imageUrl)
  } else {
    setRuntimeBackground(backgroundCacheKey(characterId, surface), imageUrl ?? '')
    if (surface === 'wechat.conversation_list') bumpAppearanceRevision()
    if (surface === 'jianmian.default_session')
      await useJianmian().actions.syncActiveSessionBackground(imageUrl)
  }
  return surfaceSelection(saved)
}

const SURFACES: BackgroundSurface[] = [
  'shell.desktop',
  'wechat.conversation_list',
  'wechat.default_chat',
  'jianmian.default_session',
]

/** Its picture is gone, so that nothing may go on wearing it. */
export async function takeOffEverySurface(characterId: string, imageUrl: string): Promise<void> {
  for (const surface of SURFACES) {
    // Compared by picture and not by wallpaper id, since the runtime cache holds the address of
    // the picture.
    const isWorn = getRuntimeBackground(backgroundCacheKey(characterId, surface)) === imageUrl
    if (isWorn) await applyToSurface(surface, characterId, null)
  }
}

async function changeDefaultChat(
  characterId: string,
  wallpaperId: string | null,
): Promise<WallpaperSelection> {
  const library = useThemeLibrary()
  // Has to come before the save: afterwards the server would answer with the new default.
  const before = await fetchDefaultChatBackground(library, characterId)
  const shown = defaultChatBackgroundUrls(characterId, before)
  const saved = await library.setBackgroundPreference('wechat.default_chat', { characterId, wallpaperId })
  applyDefaultChatBackground(characterId, shown, saved.imageUrl ?? '')
  chatBackgroundRevision()
  return surfaceSelection(saved)
}

/** Gives one chat its own background, or the default again. */
export async function applyToConversation(
  characterId: string,
  conversationLocalId: string,
  wallpaperId: string | null,
  isLatest: () => boolean,
): Promise<WallpaperSelection | null> {
  const library = useThemeLibrary()
  const saved = await library.setScopedBackgroundPreference('wechat.conversation', {
    characterId,
    scopeType: 'conversation',
    scopeId: conversationLocalId,
    wallpaperId,
  })
  // Null means that a newer choice has overtaken this one; the server has stored it all the same.
  if (!isLatest()) return null
  const isOwn = Boolean(saved.wallpaperId)
  // A chat without its own wallpaper wears the default, which has to be fetched separately.
  const imageUrl = isOwn ? (saved.imageUrl ?? '') : await fetchDefaultChatBackground(library, characterId)
  // That fetch may have taken long enough for another choice.
  if (!isLatest()) return null
  markConversationBackgroundWrite(characterId, conversationLocalId)
  setConversationBackgroundCache(characterId, conversationLocalId, imageUrl)
  chatBackgroundRevision()
  // With no wallpaper of its own, a chat is 'default' when the default has a picture and 'empty'
  // when it has none.
  return {
    wallpaperId: saved.wallpaperId,
    imageUrl: imageUrl || null,
    inherited: saved.inherited,
    source: isOwn ? 'scoped' : imageUrl ? 'default' : 'empty',
  }
}

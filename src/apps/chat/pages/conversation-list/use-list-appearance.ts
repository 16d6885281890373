/*
 * Supplies the conversation list with its wallpaper and with appearance values, from which it
 * computes CSS variables. Both are taken from a runtime cache first and then from the theme
 * library, whose answer is written back to the cache. One watcher runs both refreshes, at once and
 * again when the character or a revision changes. An answer for a character that is no longer
 * current is cached but not shown.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import {
  appearanceRevision,
  backgroundCacheKey,
  conversationListBackgroundRevision,
  getRuntimeBackground,
  getSurfaceAppearance,
  setRuntimeBackground,
  setSurfaceAppearance,
} from '@/appearance/data/appearance-runtime'
import { isBackgroundImageDecoded } from '@/appearance/data/background-images'
import type { AppearanceValues } from '@/appearance/data/presentation-record'
import { useThemeLibrary } from '@/core/root/use-theme-library'
import { frameDrawn } from '@/platform/frame-drawn'
import { logSurfaceBackground, shortenForLog } from '@/ui/components/surface-background-log'
import { wechatPageAppearanceCssVars } from '@/ui/chat/page-appearance'

const LIST_BACKGROUND = 'wechat.conversation_list'
const PAGE_APPEARANCE = 'wechat.page'

/** The wallpaper and the colours and icons that the user gave this character's chats. */
export function useListAppearance(characterId: () => string) {
  const themeLibrary = useThemeLibrary()
  const backgroundKey = () => backgroundCacheKey(characterId(), LIST_BACKGROUND)
  // Read during setup, so a cached picture is there for the first render; empty without a
  // character.
  const wallpaper = ref(characterId() && getRuntimeBackground(backgroundKey()))
  // The character that the wallpaper was last refreshed for, by which a change of persona is told
  // from a repeat.
  let owner = characterId()
  const values = shallowRef<AppearanceValues>({})
  const log = (event: string, url: string, fields: Record<string, unknown>) =>
    logSurfaceBackground(event, {
      ...fields,
      url: shortenForLog(url),
      paintReady: isBackgroundImageDecoded(url),
    })
  log('list_init', wallpaper.value, { characterId: characterId() || '-', hasUrl: Boolean(wallpaper.value) })

  async function refreshWallpaper(character: string): Promise<void> {
    if (!character) {
      wallpaper.value = ''
      return logSurfaceBackground('list_refresh', { path: 'no_character' })
    }
    // Taken before anything is awaited, because backgroundKey follows the current character and
    // could later name another one's entry.
    const key = backgroundKey()
    // With nothing cached, the same character keeps the picture on screen while the request runs,
    // and a different one starts with none.
    const cached = getRuntimeBackground(key)
    // Another persona's picture doesn't stay, whatever the answer.
    if (cached || character !== owner) wallpaper.value = cached
    owner = character
    log('list_refresh', cached, { path: 'start', characterId: character, cached: Boolean(cached) })
    try {
      await frameDrawn()
      const { imageUrl } = await themeLibrary.getBackgroundPreference(LIST_BACKGROUND, character)
      const url = imageUrl ?? ''
      // Stored even if the character has changed meanwhile: the key is that of the one asked for,
      // so a later visit can use it.
      setRuntimeBackground(key, url)
      if (characterId() !== character) return
      log('list_refresh', url, { path: 'pref_ok', changed: url !== wallpaper.value })
      wallpaper.value = url
    } catch {
      logSurfaceBackground('list_refresh', { path: 'pref_fail', kept: shortenForLog(wallpaper.value) })
    }
  }

  async function refreshValues(character: string): Promise<void> {
    // Shows cached values at once, or none, so the previous character's values don't last until
    // the answer.
    values.value = (character && getSurfaceAppearance(character, PAGE_APPEARANCE)) || {}
    if (!character) return
    try {
      await frameDrawn()
      const preference = await themeLibrary.getAppearancePreference(PAGE_APPEARANCE, character)
      setSurfaceAppearance(character, PAGE_APPEARANCE, preference.values)
      if (characterId() === character) values.value = preference.values
    } catch {
      // What was shown last stays.
    }
  }

  // The two revisions are watched just to run the refreshes again; their values aren't used.
  watch(
    [characterId, conversationListBackgroundRevision, () => appearanceRevision.value[PAGE_APPEARANCE] ?? 0],
    ([character]) => {
      // The two run side by side and catch their own request failures, so neither holds up the
      // other.
      void refreshWallpaper(character)
      void refreshValues(character)
    },
    { immediate: true },
  )

  return { wallpaper, values, style: computed(() => wechatPageAppearanceCssVars(values.value)) }
}

/*
 * Supplies the icons, bubble style and default background of the meeting page for the current
 * persona. Each part first takes what the runtime cache holds and then asks for the stored
 * preference; a failed request leaves the cached look. A change of persona, theme slots or
 * appearance revision starts all three loads again. The bubble style is computed from the slots
 * and the loaded values.
 */
import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import {
  appearanceRevision,
  backgroundCacheKey,
  getRuntimeBackground,
  getSurfaceAppearance,
  hasRuntimeBackground,
  setRuntimeBackground,
} from '@/appearance/data/appearance-runtime'
import { resolveMeetBubbleValues } from '@/appearance/data/bubbles/meet-bubble-style'
import type { AppearanceSurface, AppearanceValues } from '@/appearance/data/presentation-record'
import { isDarkColorScheme } from '@/appearance/data/resolved-slots'
import { useTheme } from '@/core/root/shell-profile'
import { useThemeLibrary } from '@/core/root/use-theme-library'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { onDisplayModeApplied } from '@/platform/display/color-scheme'
import { meetBubbleStyle } from './meet-bubble-look'

const BACKGROUND = 'jianmian.default_session'

/** How this persona has made the meeting's page look: as last seen at once, then as stored. */
export function useMeetLook() {
  const { characterId } = useEffectiveMask()
  const { resolvedSlots } = useTheme()
  const { getAppearancePreference, getBackgroundPreference } = useThemeLibrary()
  const icons = shallowRef<AppearanceValues>({})
  const bubbles = shallowRef<AppearanceValues>({})
  const defaultBackgroundUrl = ref('')
  // Counts applied display modes, to give the bubble style something reactive to depend on.
  const schemeRevision = ref(0)

  async function load(
    surface: AppearanceSurface,
    character: string | null,
    values: typeof icons,
  ): Promise<void> {
    // Set even without a cached look, so the previous persona's values don't linger during the
    // request.
    values.value = (character && getSurfaceAppearance(character, surface)) || {}
    if (!character) return
    try {
      const stored = (await getAppearancePreference(surface, character)).values
      // The persona may have changed during the request; a late answer for the former one is
      // dropped.
      if (characterId.value === character) values.value = stored
    } catch {
      // What was shown last stays.
    }
  }

  async function loadBackground(character: string | null): Promise<void> {
    const key = character && backgroundCacheKey(character, BACKGROUND)
    // An empty string in the cache is a known answer, which is why presence is asked for
    // separately.
    defaultBackgroundUrl.value = key && hasRuntimeBackground(key) ? getRuntimeBackground(key) : ''
    if (!character || !key) return
    try {
      const url = (await getBackgroundPreference(BACKGROUND, character)).imageUrl ?? ''
      // Stored even if the persona has changed since, because the key belongs to the one that was
      // asked about.
      setRuntimeBackground(key, url)
      if (characterId.value === character) defaultBackgroundUrl.value = url
    } catch {
      // What was shown last stays.
    }
  }

  const sources = [
    characterId,
    resolvedSlots,
    () => appearanceRevision.value['jianmian.page'],
    () => appearanceRevision.value['jianmian.chat'],
  ]
  watch(
    sources,
    () => {
      const character = characterId.value
      void load('jianmian.page', character, icons)
      void load('jianmian.chat', character, bubbles)
      void loadBackground(character)
    },
    { immediate: true },
  )
  // The registration returns its own removal, which runs when the scope ends.
  onScopeDispose(onDisplayModeApplied(() => (schemeRevision.value += 1)))

  const bubbleStyle = computed(() => {
    // Read just to be tracked: a newly applied display mode then recomputes the style with a fresh
    // answer about darkness.
    void schemeRevision.value
    const options = { renderWarmNightPeer: isDarkColorScheme() }
    return meetBubbleStyle(resolveMeetBubbleValues(resolvedSlots.value ?? {}, bubbles.value, options))
  })

  return { icons, bubbleStyle, defaultBackgroundUrl }
}

/*
 * Keeps the acting character's appearance values for one surface in a shallow ref. A load first
 * shows what the runtime store holds, then asks the theme library and writes the answer to both
 * the store and the ref. It runs again when the character or the surface's revision changes, and
 * when the connection's recovery revision changes if the last load failed.
 */
import { shallowRef, watch } from 'vue'
import {
  appearanceRevision,
  getSurfaceAppearance,
  setSurfaceAppearance,
} from '@/appearance/data/appearance-runtime'
import type { AppearanceSurface, AppearanceValues } from '@/appearance/data/presentation-record'
import { useConnectionRecovery } from '@/core/root/connection'
import { useThemeLibrary } from '@/core/root/use-theme-library'
import { useEffectiveMask } from '@/core/session/acting-identity'

/** What the user chose for one kind of page of this persona: as last seen at once, then as stored. */
export function useCharacterLook(
  surface: AppearanceSurface,
  /** Null when all went well. */
  onLoaded: (error: unknown) => void = () => undefined,
) {
  const { characterId } = useEffectiveMask()
  const { getAppearancePreference } = useThemeLibrary()
  const values = shallowRef<AppearanceValues>({})
  let hasFailed = false

  async function load(character: string | null): Promise<void> {
    values.value = (character && getSurfaceAppearance(character, surface)) || {}
    hasFailed = false
    if (!character) return onLoaded(null)
    try {
      const preference = await getAppearancePreference(surface, character)
      setSurfaceAppearance(character, surface, preference.values)
      // The answer may come after the character has changed: it is still stored under the
      // character it was asked for, but must not replace the values now shown.
      if (characterId.value !== character) return
      values.value = preference.values
      onLoaded(null)
    } catch (error) {
      // What was shown last stays.
      if (characterId.value !== character) return
      hasFailed = true
      onLoaded(error)
    }
  }

  watch([characterId, () => appearanceRevision.value[surface] ?? 0], ([character]) => load(character), {
    immediate: true,
  })
  watch(useConnectionRecovery().revision, () => void (hasFailed && load(characterId.value)))
  return values
}

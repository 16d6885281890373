import { onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import { useThemeLibrary } from '@/core/root/use-theme-library'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { createAutosave } from '../autosave'
import type { AppearanceSurface, AppearanceValues } from '../data/presentation-record'

const SAVE_AFTER_MS = 350

export interface SurfaceOptions {
  /** Brings older looks up to date. */
  prepare?: (loaded: AppearanceValues) => AppearanceValues
  /** What was brought up to date is saved at once. */
  savesPrepared?: boolean
  /** What couldn't be saved stays to be seen, and goes out with the next change. */
  keepsUnsaved?: boolean
  errorTextOf?: (error: unknown, kind: 'load' | 'save') => string
}

const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error))

/**
 * What the identity that the user acts as has chosen for one surface. A change shows at once and is saved a
 * moment later; when that fails, the last saved look comes back.
 */
export function useSurfaceAppearance(
  surface: AppearanceSurface,
  {
    prepare = (values) => values,
    savesPrepared = false,
    keepsUnsaved = false,
    errorTextOf = messageOf,
  }: SurfaceOptions = {},
) {
  const { getAppearancePreference, setAppearancePreference } = useThemeLibrary()
  const { characterId } = useEffectiveMask()
  const values = shallowRef<AppearanceValues>({})
  const errorText = ref('')
  let isReady = false
  let saved: AppearanceValues = {}
  let round = 0

  async function load(): Promise<void> {
    const begun = ++round
    autosave.cancel()
    isReady = false
    errorText.value = ''
    try {
      const identity = characterId.value
      const loaded = identity ? (await getAppearancePreference(surface, identity)).values : {}
      if (begun !== round) return
      values.value = saved = prepare(loaded)
      const isChanged = JSON.stringify(saved) !== JSON.stringify(loaded)
      if (savesPrepared && isChanged) void autosave.saveNow()
    } catch (error) {
      if (begun === round) errorText.value = errorTextOf(error, 'load')
    } finally {
      if (begun === round) isReady = true
    }
  }

  const autosave = createAutosave(async () => {
    const identity = characterId.value
    if (!identity) return
    const begun = round
    const sent = values.value
    try {
      await setAppearancePreference(surface, { characterId: identity, values: sent })
      if (begun !== round) return
      saved = sent
      errorText.value = ''
    } catch (error) {
      if (begun !== round) return
      errorText.value = errorTextOf(error, 'save')
      // What was changed meanwhile is sent next.
      if (!keepsUnsaved && values.value === sent) values.value = saved
    }
  }, SAVE_AFTER_MS)

  function change(next: AppearanceValues): void {
    values.value = next
    if (isReady) autosave.schedule()
  }

  async function changeNow(next: AppearanceValues): Promise<void> {
    if (!isReady) return
    values.value = next
    await autosave.saveNow()
  }

  watch(characterId, load, { immediate: true })
  onBeforeUnmount(() => {
    if (autosave.isPending()) void autosave.saveNow()
  })
  return { values, errorText, change, changeNow }
}

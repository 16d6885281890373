import { computed, onBeforeUnmount, ref, watch } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { useThemeLibrary } from '@/core/root/use-theme-library'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { LOAD_FAILED, useLoad } from '@/ui/loading/use-load'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { createAutosave } from '../autosave'
import { getSurfaceAppearance } from '../data/appearance-runtime'
import type { AppearanceSurface, AppearanceValues } from '../data/presentation-record'

const SAVE_AFTER_MS = 350

export interface SurfaceOptions {
  /** Brings older looks up to date. */
  prepare?: (loaded: AppearanceValues) => AppearanceValues
  /** What was brought up to date is saved, too. */
  savesPrepared?: boolean
  /** What couldn't be saved stays to be seen, and goes out with the next change. */
  keepsUnsaved?: boolean
  errorTextOf?: (error: unknown, kind: 'load' | 'save') => string
}

const usualErrorText = (error: unknown, kind: 'load' | 'save'): string =>
  errorSentence(error, kind === 'load' ? LOAD_FAILED : '保存失败，请重试')

/**
 * What the identity that the user acts as has chosen for one surface. A change shows at once and is saved a
 * moment later; when that fails, the last saved look comes back. Nothing changes before the stored look is here,
 * since each save replaces the whole of it.
 */
export function useSurfaceAppearance(
  surface: AppearanceSurface,
  {
    prepare = (values) => values,
    savesPrepared = false,
    keepsUnsaved = false,
    errorTextOf = usualErrorText,
  }: SurfaceOptions = {},
) {
  const { getAppearancePreference, setAppearancePreference } = useThemeLibrary()
  const { characterId } = useEffectiveMask()
  const errorText = ref('')
  /** Whose look is here, and as it was last saved. */
  let owner: string | null = null
  let saved: AppearanceValues = {}
  let isLeft = false

  const autosave = createAutosave(async () => {
    const identity = owner
    const sent = look.data.value
    if (!identity || !sent) return
    try {
      const { values } = await setAppearancePreference(surface, { characterId: identity, values: sent })
      if (characterId.value !== identity) return
      const isRestored = !Object.keys(sent).length
      // What everybody begins with, the server knows.
      saved = isRestored ? prepare(values) : sent
      if (isRestored && look.data.value === sent) look.data.value = saved
      errorText.value = ''
    } catch (error) {
      const text = errorTextOf(error, 'save')
      // The page that would say so is gone, or shows somebody else's look.
      if (isLeft || characterId.value !== identity) return showCwGlobalToast(text)
      errorText.value = text
      // What was changed meanwhile is sent next.
      if (!keepsUnsaved && look.data.value === sent) look.data.value = saved
    }
  }, SAVE_AFTER_MS)
  const savePending = () => void (autosave.isPending() && autosave.saveNow())

  // Before the look of the next one is read: the last change belongs to the one before.
  watch(
    characterId,
    () => {
      savePending()
      errorText.value = ''
    },
    { flush: 'sync' },
  )
  onBeforeUnmount(() => {
    savePending()
    isLeft = true
  })

  const look = useLoad<AppearanceValues>(
    async (signal) => {
      const identity = characterId.value
      const loaded = identity ? (await read(identity)).values : {}
      const prepared = prepare(loaded)
      if (signal.aborted) return prepared
      owner = identity
      saved = prepared
      if (savesPrepared && JSON.stringify(prepared) !== JSON.stringify(loaded)) autosave.schedule()
      return prepared
    },
    {
      of: () => characterId.value,
      known: () => {
        const remembered = characterId.value ? getSurfaceAppearance(characterId.value, surface) : {}
        return remembered ? prepare(remembered) : undefined
      },
    },
  )

  async function read(identity: string) {
    try {
      return await getAppearancePreference(surface, identity)
    } catch (error) {
      throw new Error(errorTextOf(error, 'load'), { cause: error })
    }
  }

  function change(next: AppearanceValues): void {
    if (!look.isLoaded.value) return
    look.data.value = next
    autosave.schedule()
  }

  async function changeNow(next: AppearanceValues): Promise<void> {
    if (!look.isLoaded.value) return
    look.data.value = next
    await autosave.saveNow()
  }

  return { look, values: computed(() => look.data.value ?? {}), errorText, change, changeNow }
}

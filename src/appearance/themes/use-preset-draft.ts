/*
 * Loads a theme, holds the edited name and values, and saves them by itself. Edits go through the
 * `name` setter or `change`, which show them at once and start the autosave; `save` then sends
 * name and values together. `saved` remembers what the server last took, for blank names and for
 * telling whether a failure lost anything. Leaving the page saves without the delay, and that save
 * is kept for the whole module.
 */
import { computed, onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { useThemeLibrary } from '@/core/root/use-theme-library'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { useLoad } from '@/ui/loading/use-load'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { createAutosave } from '../autosave'
import type { ThemeSlot } from '../data/theme-records'
import { isIconSlot } from './icon-cells'

const SAVE_AFTER_MS = 650
const NAME_MISSING = '名称不能为空'

let leavingSave: Promise<unknown> = Promise.resolve()

/** An editor that is left still saves; a list read before that would show the former names. */
export const whenThemesAreSaved = (): Promise<unknown> => leavingSave

/** A theme being edited; it saves itself. Official ones can only be looked at. */
export function usePresetDraft(presetId: string) {
  const library = useThemeLibrary()
  const isTopPage = useIsTopPage()
  const typedName = ref('')
  const name = computed({
    get: () => typedName.value,
    set(text) {
      typedName.value = text
      // Other messages, such as that of a failed save, stay while the user types.
      if (text.trim() && errorText.value === NAME_MISSING) errorText.value = ''
      if (canSave()) autosave.schedule()
    },
  })
  const values = shallowRef<Readonly<Record<string, string>>>({})
  const slots = shallowRef<ThemeSlot[]>([])
  const errorText = ref('')
  const isOfficial = ref(false)
  let saved = { displayName: '', values: '{}' }

  const autosave = createAutosave(save, SAVE_AFTER_MS)
  // `preset` is declared further down, so this can't run before setup has got there.
  const canSave = () => preset.isLoaded.value && !isOfficial.value

  async function save(): Promise<void> {
    if (!canSave()) return
    const typed = name.value.trim()
    // Taken before the request, so that `saved` holds what was sent and not what was changed
    // meanwhile.
    const snapshot = JSON.stringify(values.value)
    if (!typed) errorText.value = NAME_MISSING
    // A draft with a name goes out even when it equals `saved`, since a save still on its way may
    // have sent another name.
    if (!typed && snapshot === saved.values) return
    const displayName = typed || saved.displayName
    try {
      await library.updatePreset(presetId, { displayName, description: null, values: { ...values.value } })
      saved = { displayName, values: snapshot }
      if (typed) errorText.value = ''
    } catch (error) {
      errorText.value = errorSentence(error, '保存失败，请重试')
      const isLost = displayName !== saved.displayName || snapshot !== saved.values
      // The page that would say so is gone.
      if (isLost && !isTopPage.value) showCwGlobalToast(errorText.value)
    }
  }

  const preset = useLoad(async (signal) => {
    const [stored, known] = await Promise.all([library.getPreset(presetId), library.listSlots()])
    if (signal.aborted) return stored
    isOfficial.value = stored.source === 'official'
    saved = { displayName: stored.displayName, values: JSON.stringify(stored.values) }
    // Goes past the `name` setter, which could schedule a save of what was just read.
    typedName.value = stored.displayName
    values.value = { ...stored.values }
    slots.value = known
    return stored
  })

  function change(next: Record<string, string>): void {
    values.value = next
    if (canSave()) autosave.schedule()
  }

  /** An empty text gives the slot back to its default. */
  function setSlotValue(slotKey: string, text: string): void {
    const { [slotKey]: _former, ...others } = values.value
    const value = text.trim()
    change(value ? { ...others, [slotKey]: value } : others)
  }

  function restoreIcons(): void {
    // The home icon's slot goes as well; 'system.icon.shape' stays.
    change(Object.fromEntries(Object.entries(values.value).filter(([key]) => !isIconSlot(key))))
  }

  const leave = (): void => {
    if (canSave()) leavingSave = autosave.saveNow()
  }
  watch(isTopPage, (top) => top || leave())
  // Leaving the top page saves in either case; an unmount does so just for a change that still
  // waits.
  onBeforeUnmount(() => autosave.isPending() && leave())

  return {
    preset,
    name,
    values,
    slots,
    errorText,
    isOfficial,
    isReadOnly: computed(() => !canSave()),
    setSlotValue,
    restoreIcons,
  }
}

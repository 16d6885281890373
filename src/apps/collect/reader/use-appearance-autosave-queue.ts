import { ref } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import type { CollectItemAppearance } from '../data/collect-records'

export const DECORATION_FAILED_TEXT = '美化保存失败'

/** Saves one look after the other; of those that wait for an entry, only the last. */
export function useAppearanceAutosaveQueue(
  save: (itemId: string, appearance: CollectItemAppearance) => Promise<unknown>,
) {
  const saving = ref(false)
  const errorText = ref('')
  /** By entry: what was chosen for one isn't lost when the user goes on to another. */
  const pending = new Map<string, CollectItemAppearance>()
  let selectedId = ''

  async function run(): Promise<void> {
    if (saving.value) return
    for (const [itemId, appearance] of pending) {
      if (errorText.value) return
      pending.delete(itemId)
      saving.value = true
      try {
        await save(itemId, appearance)
      } catch (error) {
        // It waits for the user, unless they have chosen anew meanwhile.
        if (!pending.has(itemId)) {
          pending.set(itemId, appearance)
          errorText.value = errorSentence(error, DECORATION_FAILED_TEXT)
        }
      } finally {
        saving.value = false
      }
    }
  }

  return {
    saving,
    errorText,
    select(itemId: string): void {
      selectedId = itemId
      errorText.value = ''
    },
    update(appearance: CollectItemAppearance): void {
      if (!selectedId) return
      pending.set(selectedId, { ...appearance })
      errorText.value = ''
      void run()
    },
    retry(): void {
      errorText.value = ''
      void run()
    },
  }
}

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
  /** Those wait for the user, or for a newer choice. */
  const failed = new Set<string>()
  let selectedId = ''
  let running = Promise.resolve()

  async function saveAll(): Promise<void> {
    for (const [itemId, appearance] of pending) {
      if (failed.has(itemId)) continue
      pending.delete(itemId)
      try {
        await save(itemId, appearance)
      } catch (error) {
        if (pending.has(itemId)) continue
        pending.set(itemId, appearance)
        failed.add(itemId)
        if (itemId === selectedId) errorText.value = errorSentence(error, DECORATION_FAILED_TEXT)
      }
    }
  }

  function run(): Promise<void> {
    if (saving.value) return running
    saving.value = true
    running = saveAll().finally(() => (saving.value = false))
    return running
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
      failed.delete(selectedId)
      errorText.value = ''
      void run()
    },
    retry(): void {
      errorText.value = ''
      failed.delete(selectedId)
      void run()
    },
    /** The user is done with this entry: one more try, if it takes one. False when its look can't be saved. */
    async finish(): Promise<boolean> {
      const itemId = selectedId
      selectedId = ''
      errorText.value = ''
      await running
      if (!failed.delete(itemId)) return true
      await run()
      // What was saved meanwhile went on without it.
      if (pending.has(itemId) && !failed.has(itemId)) await run()
      if (!failed.delete(itemId)) return true
      pending.delete(itemId)
      return false
    },
  }
}

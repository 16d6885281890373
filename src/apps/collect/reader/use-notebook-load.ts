/*
 * Loads a notebook's entries and the folder list together, and keeps load errors apart from those
 * of single actions. Loads may overlap, and only the latest one reports its outcome.
 */
import { ref } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { useCollect } from '@/core/root/use-collect'

/** Loads the open notebook, and says what failed in it. */
export function useNotebookLoad(folderId: string) {
  const { actions } = useCollect()
  const hasLoadedOnce = ref(false)
  const isFinished = ref(false)
  const loadError = ref('')
  const actionError = ref('')
  let loads = 0

  async function load(): Promise<void> {
    const own = ++loads
    loadError.value = actionError.value = ''
    isFinished.value = false
    // Either request failing makes the whole load fail, and the failure becomes a text, so load
    // itself doesn't reject.
    const failure = await Promise.all([actions.loadFolderItems(folderId), actions.loadFolders()]).then(
      () => '',
      (error: unknown) => friendlyErrorText(error, { fallback: '加载失败' }),
    )
    // A newer load has begun and reset the fields, so this outcome is dropped.
    if (own !== loads) return
    loadError.value = failure
    // Set after a failure too: finished means answered, not successful.
    isFinished.value = hasLoadedOnce.value = true
  }

  return {
    hasLoadedOnce,
    isFinished,
    loadError,
    actionError,
    load,
    /** False when it failed; the page then says why. */
    async attempt(work: () => Promise<unknown>, fallback?: string): Promise<boolean> {
      try {
        await work()
        return true
      } catch (error) {
        actionError.value = friendlyErrorText(error, { fallback })
        return false
      }
    },
  }
}

/*
 * Searches for a saved entry and turns to it, with a note if the search drags on and a toast if it
 * fails or outlasts the time limit. A generation number ties each search to its moment: cancelling
 * or starting another makes the older one stale.
 */
import { nextTick, onScopeDispose, ref } from 'vue'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

const NOTE_AFTER_MS = 250
const PATIENCE_MS = 4000
const PAGE_SIZE = 80
export const FIND_BY_DATE_TEXT = '已保存，可通过日期搜索查看'

/** Turns to an entry that was just saved, which may lie many pages away. */
export function useSavedReveal({
  ensure,
  reveal,
}: {
  ensure: (itemId: string, options: { limit: number; shouldContinue: () => boolean }) => Promise<boolean>
  reveal: (itemId: string) => void
}) {
  const isPaging = ref(false)
  let generation = 0

  function cancel(): void {
    generation++
    isPaging.value = false
  }
  onScopeDispose(cancel)

  return {
    isPaging,
    cancel,
    async revealSavedItem(itemId: string): Promise<void> {
      cancel()
      const own = generation
      const isCurrent = () => own === generation
      let isLate: (found: false) => void = () => undefined
      const lateness = new Promise<false>((resolve) => (isLate = resolve))
      const noteTimer = setTimeout(() => (isPaging.value = isCurrent()), NOTE_AFTER_MS)
      const patience = setTimeout(() => isLate(false), PATIENCE_MS)
      const search = ensure(itemId, { limit: PAGE_SIZE, shouldContinue: isCurrent })
      // A search that rejects counts as not found and ends in the same toast.
      const isFound = await Promise.race([search, lateness]).catch(() => false)
      clearTimeout(noteTimer)
      clearTimeout(patience)
      if (!isCurrent()) return
      // Hides the note and makes shouldContinue false for a search that is still running after the
      // time limit.
      cancel()
      if (!isFound) return showCwGlobalToast(FIND_BY_DATE_TEXT)
      await nextTick()
      reveal(itemId)
    },
  }
}

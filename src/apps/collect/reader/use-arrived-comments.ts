/*
 * Watches the entries of the open notebook and reveals the last new comment that qualifies, judged
 * by the ids known before the change, the page in view and whether it is covered.
 */
import { nextTick, watch } from 'vue'
import { shouldRevealArrivedComment } from '../album/comment-threads'
import type { CollectItem } from '../data/collect-records'

/** Turns to what an invited character has just written below the entry that the user looks at. */
export function useArrivedComments({
  items,
  isCovered,
  pageItemIds,
  reveal,
}: {
  items: () => readonly CollectItem[]
  isCovered: () => boolean
  pageItemIds: () => readonly string[]
  reveal: (itemId: string) => void
}): void {
  let knownIds: ReadonlySet<string> = new Set()
  watch(
    items,
    async (all) => {
      const before = knownIds
      knownIds = new Set(all.map(({ id }) => id))
      // With nothing known before, every entry would look new, so the first filling of the list
      // reveals nothing.
      if (!before.size) return
      const place = { isCovered: isCovered(), knownIds: before, pageItemIds: pageItemIds(), items: all }
      const arrived = all.findLast((item) => shouldRevealArrivedComment({ item, ...place }))
      if (!arrived) return
      await nextTick()
      await nextTick()
      reveal(arrived.id)
    },
    { immediate: true },
  )
}

/*
 * Keeps the search state of one notebook in step with its query and dates. A change of criteria
 * restarts a short timer; when that runs out, the search either clears the list or asks the
 * server-side action and shows its answer. A running number ties each answer to its question, so a
 * late one can't overwrite a newer one.
 */
import { onScopeDispose, ref, watch, computed } from 'vue'
import { useCollect } from '@/core/root/use-collect'
import type { CollectItem } from '../data/collect-records'
import { hasSearchCriteria, occurredBounds } from './search-criteria'

const TYPING_MS = 280

/** Searches one notebook while the user writes; only the answer to the last question counts. */
export function useAlbumSearch(folderId: () => string) {
  const { actions } = useCollect()
  const query = ref('')
  const start = ref('')
  const end = ref('')
  const isSearching = ref(false)
  const hasMore = ref(false)
  const hasFailed = ref(false)
  const results = ref<CollectItem[]>([])
  let searches = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  const criteria = computed(() => ({ query: query.value, start: start.value, end: end.value }))
  const hasCriteria = computed(() => hasSearchCriteria(criteria.value))

  function show(found: { items: CollectItem[]; hasMore: boolean }): void {
    results.value = found.items
    hasMore.value = found.hasMore
  }

  async function search(): Promise<void> {
    const own = ++searches
    const nothing = { items: [], hasMore: false }
    if (!hasCriteria.value) {
      // Reset here because a search still under way is outdated by now and returns before it would
      // reset this itself.
      isSearching.value = hasFailed.value = false
      return show(nothing)
    }
    isSearching.value = true
    const { occurredFrom, occurredTo } = occurredBounds(criteria.value)
    const found = await actions
      .searchFolderItems(folderId(), {
        q: query.value.trim() || undefined,
        occurredFrom: occurredFrom ?? undefined,
        occurredTo: occurredTo ?? undefined,
      })
      .catch(() => null)
    if (own !== searches) return
    hasFailed.value = found === null
    show(found ?? nothing)
    isSearching.value = false
  }

  watch(
    criteria,
    () => {
      clearTimeout(timer)
      timer = setTimeout(search, TYPING_MS)
    },
    { immediate: true },
  )
  onScopeDispose(() => {
    // Raising the number makes an answer that arrives after disposal count as outdated, so it
    // changes nothing.
    searches++
    clearTimeout(timer)
  })

  return {
    query,
    start,
    end,
    isSearching,
    hasMore,
    hasFailed,
    search,
    results,
    hasCriteria,
    setDates(from: string, to: string): void {
      start.value = from
      end.value = to
    },
  }
}

/*
 * Loads the bond changes of one character page by page and starts over when the character changes.
 * Each `load` raises `generation` and empties the list; an answer is taken only if the number it
 * started with still stands. `loadMore` works within the current generation and adds to the list.
 * The number and the `api` are handed out too, so that work on single changes can follow the same
 * rule.
 */
import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import { useRelationshipProgressionApi } from '@/core/root/use-relationship-progression-api'
import type { BondChange, BondChangeCursor } from '../data/bond-change'
import { bondErrorText } from '../data/bond-texts'
import type { BondStatus } from '../data/npc-bond'

/** How a bond came to be what it is, newest first. */
export function useBondChanges(characterId: () => string) {
  const api = useRelationshipProgressionApi()
  const items = shallowRef<BondChange[]>([])
  const nextCursor = shallowRef<BondChangeCursor | null>(null)
  const status = ref<BondStatus | ''>('')
  const isLoading = ref(false)
  const isLoadingMore = ref(false)
  const errorText = ref('')
  const moreErrorText = ref('')
  /** Raised by each load: what belongs to an older one is dropped. */
  const generation = ref(0)

  async function load(): Promise<void> {
    // Two loads in flight may carry 1 and 2: whichever answers first, the one with 1 finds 2 here
    // and changes nothing, not even the loading flag.
    const own = ++generation.value
    const id = characterId().trim()
    items.value = []
    nextCursor.value = null
    status.value = moreErrorText.value = ''
    // A `loadMore` from before no longer lowers its own flag once the generation has moved on, so
    // it is lowered here.
    isLoadingMore.value = false
    errorText.value = id ? '' : '角色不存在'
    isLoading.value = id !== ''
    if (!id) return
    try {
      const page = await api.fetchNpcBondChanges(id)
      if (own !== generation.value) return
      status.value = page.status
      items.value = page.items
      nextCursor.value = page.nextCursor
    } catch (error) {
      if (own === generation.value) errorText.value = bondErrorText(error)
    } finally {
      if (own === generation.value) isLoading.value = false
    }
  }

  async function loadMore(): Promise<void> {
    if (!nextCursor.value || isLoadingMore.value) return
    const own = generation.value
    isLoadingMore.value = true
    moreErrorText.value = ''
    try {
      const page = await api.fetchNpcBondChanges(characterId().trim(), nextCursor.value)
      if (own !== generation.value) return
      // A new array, since a shallow ref doesn't notice a push into the old one.
      items.value = [...items.value, ...page.items]
      nextCursor.value = page.nextCursor
    } catch (error) {
      if (own === generation.value) moreErrorText.value = bondErrorText(error)
    } finally {
      if (own === generation.value) isLoadingMore.value = false
    }
  }

  watch(characterId, load, { immediate: true })
  // Answers that arrive after the scope has ended then belong to an older generation and are
  // dropped.
  onScopeDispose(() => (generation.value += 1))

  return {
    api,
    items,
    hasMore: () => nextCursor.value !== null,
    status,
    isLoading,
    isLoadingMore,
    errorText,
    moreErrorText,
    generation,
    load,
    loadMore,
  }
}

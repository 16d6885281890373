/*
 * Loads a character's memories as one continuous list and keeps it in step while entries are
 * edited, restored or deleted. `load` brings the first active page; `loadMore` goes on through the
 * active part and, once its offset reaches the total, through the forgotten one. Because pages are
 * asked for by offset, removing an entry must also correct offsets and totals. An edit that may
 * change the server's order marks the active part as stale, and the next `loadMore` reads it again
 * first.
 */
import { computed, readonly, ref, shallowRef } from 'vue'
import type { MemorySort } from '@/characters/data/memory-point'
import { errorSentence } from '@/core/error-sentence'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { useDialog } from '@/ui/dialog/use-dialog'
import {
  asActive,
  asForgotten,
  storedMemorySort,
  storeMemorySort,
  withoutKnown,
  withSortedActive,
  type ListedMemory,
  type MemoryListPatch,
} from './memory-list'
import { clipMemoryContent } from './memory-texts'

const PAGE = 50

/** What a character remembers, page by page: first what is active, then what was forgotten. */
export function useMemoryList(getCharacterId: () => string, onLoaded: () => void) {
  const rest = useCharactersRest()
  const { alert, confirm, confirmDanger } = useDialog()

  const points = shallowRef<ListedMemory[]>([])
  const totals = ref({ active: 0, forgotten: 0 })
  // How far the server's two lists have been read. A page's repeated entries are left out of
  // `points` but still counted here, so these numbers can't be replaced by the length of the list.
  const offsets = { active: 0, forgotten: 0 }
  const sort = ref<MemorySort>(storedMemorySort())
  const isLoaded = ref(false)
  const isLoading = ref(false)
  /** Why there is no list. */
  const errorText = ref('')
  const isLoadingMore = ref(false)
  // Empty while no restore runs; it is also the lock that lets one run at a time.
  const restoringId = ref('')
  /** The server's order of what is shown has changed. */
  let isPrefixStale = false
  /** Raised by each load of the first page; older answers are dropped. */
  let generation = 0

  const fail = (error: unknown, fallback: string) => alert(errorSentence(error, fallback))

  // With 50 of 120 active ones read this is 'active'; at 120 of 120, with 0 of 3 forgotten ones
  // read, 'forgotten'; at 3 of 3, 'done'.
  const phase = () => {
    if (offsets.active < totals.value.active) return 'active'
    return offsets.forgotten < totals.value.forgotten ? 'forgotten' : 'done'
  }

  async function load(): Promise<void> {
    const mine = ++generation
    isLoading.value = true
    errorText.value = ''
    // `isLoadingMore` has to be cleared here, because a `loadMore` still running from before
    // belongs to an older generation and won't do it.
    isLoadingMore.value = isLoaded.value = isPrefixStale = false
    points.value = []
    Object.assign(offsets, { active: 0, forgotten: 0 })
    try {
      const page = await rest.fetchCharacterMemories(getCharacterId(), PAGE, sort.value, 0)
      if (mine !== generation) return
      totals.value = { active: page.activeTotal, forgotten: page.forgottenTotal }
      points.value = page.items.map(asActive)
      offsets.active = page.items.length
      isLoaded.value = true
    } catch (error) {
      if (mine === generation) errorText.value = errorSentence(error, '记忆加载失败')
    } finally {
      // `onLoaded` also runs after a failure, but not for a load that a newer one has replaced.
      if (mine === generation) {
        isLoading.value = false
        onLoaded()
      }
    }
  }

  /** False when there was nothing to fetch, or it failed. */
  async function loadMore(): Promise<boolean> {
    if (isLoading.value || isLoadingMore.value || !isLoaded.value) return false
    // A list read to its end still goes on when its order is stale, so that it gets read again.
    if (phase() === 'done' && !isPrefixStale) return false
    const mine = generation
    // Handed to the fetching steps, which ask it after each await and before they write anything.
    const isCurrent = () => mine === generation
    isLoadingMore.value = true
    try {
      // This has to come first: it sets `offsets.active` anew, and the next page starts there. It
      // may also change the totals, so the phase is worked out again afterwards.
      if (isPrefixStale && offsets.active) await refetchActive(isCurrent)
      if (isCurrent() && phase() === 'active') await fetchActive(isCurrent)
      else if (isCurrent() && phase() === 'forgotten') await fetchForgotten(isCurrent)
      // True even if the page brought nothing new; a caller that loops is stopped by the phase,
      // not by the number of entries.
      return isCurrent()
    } catch (error) {
      if (isCurrent()) void fail(error, '记忆加载失败')
      return false
    } finally {
      if (isCurrent()) isLoadingMore.value = false
    }
  }

  async function fetchActive(isCurrent: () => boolean): Promise<void> {
    const page = await rest.fetchCharacterMemories(getCharacterId(), PAGE, sort.value, offsets.active)
    if (!isCurrent()) return
    totals.value = { active: page.activeTotal, forgotten: page.forgottenTotal }
    // A page without anything ends this part, whatever the total says.
    offsets.active = page.items.length
      ? offsets.active + page.items.length
      : Math.max(offsets.active, page.activeTotal)
    points.value = [...points.value, ...withoutKnown(page.items.map(asActive), points.value)]
  }

  async function fetchForgotten(isCurrent: () => boolean): Promise<void> {
    const { forgotten } = offsets
    const page = await rest.fetchForgottenCharacterMemories(getCharacterId(), PAGE, sort.value, forgotten)
    if (!isCurrent()) return
    // An empty page moves the offset up to the known total, so the phase becomes 'done' instead of
    // asking for the same page again and again.
    offsets.forgotten = page.items.length
      ? forgotten + page.items.length
      : Math.max(forgotten, totals.value.forgotten)
    points.value = [...points.value, ...withoutKnown(page.items.map(asForgotten), points.value)]
  }

  async function refetchActive(isCurrent: () => boolean): Promise<void> {
    // Reads again as much as had been read: for 120 it asks for 50, 50 and 20. The shown entries
    // are replaced only after the last answer, so a failure leaves them in place and the stale
    // mark set for the next try.
    const wanted = offsets.active
    const found: ListedMemory[] = []
    while (found.length < wanted) {
      const count = Math.min(PAGE, wanted - found.length)
      const page = await rest.fetchCharacterMemories(getCharacterId(), count, sort.value, found.length)
      if (!isCurrent()) return
      totals.value = { active: page.activeTotal, forgotten: page.forgottenTotal }
      found.push(...withoutKnown(page.items.map(asActive), found))
      // A short page means the server has no more. Without this stop, a list that has shrunk would
      // be asked for endlessly, as `wanted` could not be reached.
      if (page.items.length < count) break
    }
    points.value = [...found, ...points.value.filter(({ isForgotten }) => isForgotten)]
    offsets.active = found.length
    isPrefixStale = false
  }

  function chooseSort(chosen: MemorySort): void {
    if (chosen === sort.value) return
    sort.value = chosen
    storeMemorySort(chosen)
    void load()
  }

  /** Whether the edited memory has moved to the top; null when the list is read anew. */
  function applyPatch(patch: MemoryListPatch): boolean | null {
    const before = points.value.find(({ id }) => id === patch.id)
    // An entry that isn't among the active ones has no place to be updated in, so the first page
    // is loaded again.
    if (!before || before.isForgotten) {
      void load()
      return null
    }
    const changed = { ...before, ...patch, updatedAt: new Date().toISOString() }
    const isFirst = sort.value === 'updated'
    // Raising an importance from 0.2 to 0.9 shifts the entries in between on the server, so going
    // on from the old offset could skip or repeat some.
    if (sort.value === 'importance' && before.importance !== patch.importance) isPrefixStale = true
    const others = points.value.map((point) => (point.id === patch.id ? changed : point))
    // `updatedAt` comes from the local clock, which may lag behind the server's, so under
    // `updated` the entry is put first outright instead of being sorted there.
    points.value = withSortedActive(others, sort.value, isFirst ? changed : undefined)
    return isFirst
  }

  /** The restored memory's id; null when nothing was restored. */
  async function restore({ id, isForgotten }: ListedMemory): Promise<string | null> {
    if (!isForgotten || restoringId.value) return null
    const isSure = await confirm({
      title: '恢复记忆',
      message: '确认恢复已经遗忘的记忆么？',
      cancelText: '取消',
      confirmText: '确认',
    })
    if (!isSure) return null
    restoringId.value = id
    // Taken after the dialog, so a load that began while it was open doesn't make the restore
    // count as outdated.
    const mine = generation
    try {
      const restored = asActive(await rest.restoreCharacterMemoryPoint(getCharacterId(), id))
      // A newer load has replaced the list and its counts, so adjusting them here could count the
      // restored memory twice.
      if (mine !== generation) return null
      const others = points.value.filter((point) => point.id !== id)
      points.value = withSortedActive([...others, restored], sort.value)
      // The server's forgotten list is now one shorter within the part already read, so the next
      // page must start one earlier or it would skip an entry. `offsets.active` stays: an entry
      // that the next active page repeats is dropped by its id.
      offsets.forgotten = Math.max(0, offsets.forgotten - 1)
      const { active, forgotten } = totals.value
      totals.value = { active: active + 1, forgotten: Math.max(0, forgotten - 1) }
      await alert('恢复成功')
      return id
    } catch (error) {
      void fail(error, '恢复失败')
      return null
    } finally {
      restoringId.value = ''
    }
  }

  async function remove({ id, contentZh, isForgotten }: ListedMemory): Promise<void> {
    const isSure = await confirmDanger({
      title: '删除这条记忆？',
      message: clipMemoryContent(contentZh),
      cancelText: '取消',
      confirmText: '删除',
    })
    if (!isSure) return
    try {
      await rest.deleteCharacterMemoryPoint(getCharacterId(), id)
      // A load may have replaced the list during the request. If the entry is no longer in it,
      // there is nothing to take out, and the counts are left alone.
      if (!points.value.some((point) => point.id === id)) return
      // The reader stays where they are.
      const part = isForgotten ? 'forgotten' : 'active'
      points.value = points.value.filter((point) => point.id !== id)
      // What follows has moved up by one on the server: after 50 read entries the next page starts
      // at 49, or one would be missed.
      offsets[part] = Math.max(0, offsets[part] - 1)
      totals.value = { ...totals.value, [part]: Math.max(0, totals.value[part] - 1) }
    } catch (error) {
      void fail(error, '删除失败')
    }
  }

  return {
    points,
    total: computed(() => totals.value.active + totals.value.forgotten),
    sort: readonly(sort),
    isLoaded: readonly(isLoaded),
    isLoading: readonly(isLoading),
    errorText: readonly(errorText),
    isLoadingMore: readonly(isLoadingMore),
    restoringId: readonly(restoringId),
    load,
    loadMore,
    chooseSort,
    applyPatch,
    restore,
    remove,
  }
}

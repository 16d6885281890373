/*
 * Loads the recommended characters and the user's own ones, the latter page by page, along with
 * the editor templates their rows need. load fetches both lists, loadMore appends the next own
 * page, and reloadOwn starts the own list afresh when characters change elsewhere. They share a
 * generation number: whoever finds it raised after an await drops its lists and cursor. Templates
 * are cached by key and stay valid across loads.
 */
import { onBeforeUnmount, reactive, ref, watch } from 'vue'
import type { EditorTemplate } from '@/characters/data/editor-template'
import { useCharacterEditorTemplates } from '@/characters/data/use-character-editor-templates'
import { errorSentence } from '@/core/error-sentence'
import { UGC_IMAGE_REVIEW_REVERTED_EVENT } from '@/core/notices/image-review-reverted'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { characterListRefreshCounter } from '../data/character-list-refresh'
import { fetchMyTuijianCharacters, fetchTuijianTemplates } from '../data/tuijian-api'
import { templateKeyOf, type TuijianItem } from '../data/tuijian-item'

const keyOf = ({ characterId, id }: TuijianItem): string => characterId || id
/** Who is recommended, and whom the user has already. */
export function useMarketplaceLists() {
  const { loadTemplateByKey } = useCharacterEditorTemplates()
  const recommended = ref<TuijianItem[]>([])
  const own = ref<TuijianItem[]>([])
  const cursor = ref<string | null>(null)
  const isLoading = ref(false)
  const isLoadingMore = ref(false)
  const errorText = ref('')
  const templates = reactive(new Map<string, EditorTemplate>())
  /** Raised by every load; an older one writes nothing more. */
  let generation = 0

  function append(items: TuijianItem[], next: string | null): void {
    // Pages can overlap when the list shifts between requests: with A, B listed, a page of B, C
    // adds only C.
    const known = new Set(own.value.map(keyOf))
    own.value = [...own.value, ...items.filter((item) => !known.has(keyOf(item)))]
    cursor.value = next
  }

  async function loadTemplates(items: TuijianItem[]): Promise<void> {
    // Asks once for a key that several items share and skips those already cached. One failed
    // template rejects the whole call, though others that arrive are still stored.
    const missing = [...new Set(items.map(templateKeyOf))].filter((key) => !templates.has(key))
    await Promise.all(missing.map(async (key) => templates.set(key, await loadTemplateByKey(key))))
  }

  /** The first page that holds anybody. */
  async function loadOwn(mine: number): Promise<void> {
    let page = await fetchMyTuijianCharacters()
    let asked = ''
    // Skips empty pages as long as the cursor moves. If asking with c1 gives an empty page that
    // again points to c1, the loop ends, and the cursor becomes null below.
    while (!page.items.length && page.nextCursor && page.nextCursor !== asked) {
      asked = page.nextCursor
      page = await fetchMyTuijianCharacters(asked)
    }
    if (mine !== generation) return
    own.value = []
    append(page.items, page.nextCursor === asked ? null : page.nextCursor)
  }

  async function load(): Promise<void> {
    const mine = ++generation
    isLoading.value = true
    errorText.value = ''
    try {
      // loadOwn fills the own list by itself, so only the recommended items come back. They are
      // held until the templates are there.
      const [items] = await Promise.all([fetchTuijianTemplates(), loadOwn(mine)])
      await loadTemplates([...items, ...own.value])
      if (mine === generation) recommended.value = items
    } catch (error) {
      if (mine === generation) errorText.value = errorSentence(error)
    } finally {
      // An older load must not switch off the indicator of a newer one.
      if (mine === generation) isLoading.value = false
    }
  }

  async function reloadOwn(): Promise<void> {
    // The first load is still to come, and brings the same.
    if (isLoading.value) return
    // Raising the number also makes a loadMore under way drop its page, which continued the list
    // being replaced here.
    await loadOwn(++generation)
    await loadTemplates(own.value)
  }

  /** False when there is no more, or it failed. */
  async function loadMore(): Promise<boolean> {
    const from = cursor.value
    if (isLoading.value || isLoadingMore.value || !from) return false
    const mine = generation
    isLoadingMore.value = true
    try {
      const page = await fetchMyTuijianCharacters(from)
      // Templates come before the rows are appended, so new rows don't show up without them.
      await loadTemplates(page.items)
      if (mine !== generation) return false
      append(page.items, page.nextCursor === from ? null : page.nextCursor)
      return true
    } catch (error) {
      showCwGlobalToast(errorSentence(error) || '加载失败')
      return false
    } finally {
      isLoadingMore.value = false
    }
  }

  const reloadQuietly = () => void reloadOwn().catch(() => undefined)
  const reloadAfterReview = (event: Event) => {
    // Object() turns a missing detail into an empty object, so an event without a purpose reloads
    // too.
    if (Object((event as CustomEvent).detail).purpose !== 'wallpaper') reloadQuietly()
  }
  watch(characterListRefreshCounter, reloadQuietly)
  window.addEventListener(UGC_IMAGE_REVIEW_REVERTED_EVENT, reloadAfterReview)
  onBeforeUnmount(() => {
    // Requests still running then find themselves outdated and write no lists.
    generation += 1
    window.removeEventListener(UGC_IMAGE_REVIEW_REVERTED_EVENT, reloadAfterReview)
  })

  return {
    recommended,
    own,
    cursor,
    isLoading,
    isLoadingMore,
    errorText,
    templateOf: (item: TuijianItem): EditorTemplate | null => templates.get(templateKeyOf(item)) ?? null,
    load,
    loadMore,
  }
}

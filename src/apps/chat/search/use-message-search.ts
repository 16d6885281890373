/*
 * Searches a conversation page by page, with the trimmed query as the text asked for. A change of
 * the query starts a pause, and the pause ends in a new search that empties the list and fetches
 * the first page; further pages are appended on demand from the offset the last answer gave. A
 * shared run number lets answers that arrive too late be dropped.
 */
import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import type { ChatMessage } from '../data/rules/chat-message'

const PAGE_SIZE = 30
const TYPING_PAUSE_MS = 260
const FAILED = '搜索失败，请稍后重试'

/** Finds what was said in one conversation while the user types. */
export function useMessageSearch(conversationLocalId: () => string) {
  const { searchMessages } = useWechat()
  const query = ref('')
  const results = shallowRef<ChatMessage[]>([])
  const nextOffset = ref<number | null>(null)
  const isLoadingMore = ref(false)
  const errorText = ref('')
  /** From the first letter on: until the server has answered, nothing can be said to be missing. */
  const isSearching = ref(false)
  const wanted = computed(() => query.value.trim())
  let run = 0
  let pause: ReturnType<typeof setTimeout> | undefined

  const fetchPage = (offset: number) =>
    searchMessages(conversationLocalId(), wanted.value, { limit: PAGE_SIZE, offset })

  async function search(): Promise<void> {
    clearTimeout(pause)
    // Each search takes a new number, so an older request still under way finds `mine !== run` and
    // writes nothing.
    const mine = ++run
    errorText.value = ''
    nextOffset.value = null
    results.value = []
    isLoadingMore.value = false
    isSearching.value = wanted.value !== ''
    if (!wanted.value) return
    try {
      const page = await fetchPage(0)
      if (mine !== run) return
      results.value = page.items
      nextOffset.value = page.nextOffset
    } catch {
      if (mine === run) errorText.value = FAILED
    }
    if (mine === run) isSearching.value = false
  }

  async function loadMore(): Promise<void> {
    const offset = nextOffset.value
    if (!wanted.value || offset === null || isLoadingMore.value) return
    const [mine, asked] = [run, wanted.value]
    // The run number changes only when the pause is over, so the text is compared too: a page for
    // the old query must not be appended while a new one is being typed.
    const isCurrent = () => mine === run && asked === wanted.value
    isLoadingMore.value = true
    errorText.value = ''
    try {
      const page = await fetchPage(offset)
      if (!isCurrent()) return
      results.value = [...results.value, ...page.items]
      nextOffset.value = page.nextOffset
    } catch {
      // `nextOffset` stays as it was, so the same page can be asked for again.
      if (isCurrent()) errorText.value = FAILED
    }
    if (isCurrent()) isLoadingMore.value = false
  }

  watch(query, () => {
    clearTimeout(pause)
    isSearching.value = true
    pause = setTimeout(() => void search(), TYPING_PAUSE_MS)
  })
  onScopeDispose(() => {
    // Makes every request under way outdated.
    run += 1
    clearTimeout(pause)
  })

  return { query, wanted, results, nextOffset, isSearching, isLoadingMore, errorText, search, loadMore }
}

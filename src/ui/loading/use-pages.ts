import { computed, ref, type Ref } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { useLatest } from './use-latest'
import { LOAD_FAILED, useLoad, type Load, type LoadOptions } from './use-load'

export interface Page<T, C> {
  items: readonly T[]
  /** Where the next page begins; null or undefined after the last one. */
  next?: C | null
}

export interface MoreToLoad {
  hasMore: Readonly<Ref<boolean>>
  isLoadingMore: Readonly<Ref<boolean>>
  moreErrorText: Readonly<Ref<string>>
  loadMore: () => Promise<void>
}

export interface Pages<T> extends Load<readonly T[]>, MoreToLoad {}

/**
 * A list that comes page by page. The first one is asked for with `null`. Refreshing keeps the pages below, so that
 * the reader stays where they are.
 */
export function usePages<T, C = string>(
  fetchPage: (cursor: C | null, signal: AbortSignal) => Promise<Page<T, C>>,
  keyOf: (item: T) => unknown,
  {
    known,
    failedText = LOAD_FAILED,
    moreFailedText = failedText,
    errorTextOf,
    ...options
  }: LoadOptions<readonly T[]> & {
    /** For a further page that didn't come. */
    moreFailedText?: string
  } = {},
): Pages<T> {
  const isLoadingMore = ref(false)
  const moreErrorText = ref('')
  const beginMore = useLatest()

  const list: Load<Page<T, C>> = useLoad<Page<T, C>>(
    async (signal) => {
      beginMore()
      isLoadingMore.value = false
      moreErrorText.value = ''
      const page = await fetchPage(null, signal)
      return refreshed(page, list.data.value)
    },
    {
      ...options,
      errorTextOf: errorTextOf ?? ((error) => errorSentence(error, failedText)),
      known: () => {
        const items = known?.()
        return items && { items }
      },
    },
  )

  function without(items: readonly T[], known: readonly T[]): T[] {
    const keys = new Set(known.map(keyOf))
    return items.filter((item) => !keys.has(keyOf(item)))
  }

  /** The fresh first page, and below it what was loaded before, where the two meet. */
  function refreshed(page: Page<T, C>, before: Page<T, C> | undefined): Page<T, C> {
    const last = page.items[page.items.length - 1]
    const meeting =
      last && page.next ? (before?.items.findIndex((item) => keyOf(item) === keyOf(last)) ?? -1) : -1
    if (!before || meeting < 0 || !list.isLoaded.value) return page
    const below = without(before.items.slice(meeting + 1), page.items)
    return below.length ? { items: [...page.items, ...below], next: before.next } : page
  }

  async function loadMore(): Promise<void> {
    const cursor = list.data.value?.next
    if (!cursor || list.isLoading.value || isLoadingMore.value) return
    const signal = beginMore()
    isLoadingMore.value = true
    moreErrorText.value = ''
    try {
      const page = await fetchPage(cursor, signal)
      if (signal.aborted) return
      const items = list.data.value?.items ?? []
      const added = without(page.items, items)
      // A server that only repeats itself has come to its end.
      const hasEnded = !added.length && page.next === cursor
      list.data.value = { items: [...items, ...added], next: hasEnded ? null : page.next }
    } catch (error) {
      if (signal.aborted) return
      moreErrorText.value = errorTextOf?.(error) ?? errorSentence(error, moreFailedText)
    }
    isLoadingMore.value = false
  }

  const data = computed({
    get: () => list.data.value?.items,
    set: (items) => (list.data.value = items && { ...list.data.value, items }),
  })
  const hasMore = computed(() => Boolean(list.data.value?.next))
  return { ...list, data, hasMore, isLoadingMore, moreErrorText, loadMore }
}

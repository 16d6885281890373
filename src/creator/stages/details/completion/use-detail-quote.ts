/*
 * Loads the price when completions are priced and a user is known, and tries again when the stage
 * opens without one. Calls are numbered, so an answer that was overtaken is dropped.
 */
import { onScopeDispose, ref, watch, type Ref } from 'vue'
import { sessionUserId } from '@/core/session/access'
import { fetchWriterDetailQuote } from '../../../data/detail-completion-api'

/** What a completion costs; null while that isn't known. */
export function useDetailQuote(active: Ref<boolean>, priced: Ref<boolean>) {
  const quoteAmount = ref<number | null>(null)
  let latest = 0
  let isLoading = false
  let hasRetried = false
  // Makes the number of a pending call outdated, so its answer is ignored after disposal.
  onScopeDispose(() => (latest += 1))

  async function load(): Promise<void> {
    const mine = (latest += 1)
    quoteAmount.value = null
    isLoading = true
    const amount = await fetchWriterDetailQuote().then(
      (quote) => quote.amount,
      () => null,
    )
    if (mine !== latest) return
    isLoading = false
    quoteAmount.value = amount
    if (amount !== null) hasRetried = false
    else if (active.value && sessionUserId.value && !hasRetried) {
      // Set before the second call, so a failure is followed by one automatic retry and not by an
      // endless chain.
      hasRetried = true
      await load()
    }
  }

  const isWanted = () => quoteAmount.value === null && !isLoading
  watch(
    [priced, sessionUserId],
    ([isPriced, userId]) => {
      if (isPriced && userId && isWanted()) void load()
    },
    { immediate: true },
  )
  watch(active, (isActive) => {
    if (!isActive || !sessionUserId.value || !isWanted()) return
    // Opening the stage anew grants another automatic retry.
    hasRetried = false
    void load()
  })

  return { quoteAmount, load }
}

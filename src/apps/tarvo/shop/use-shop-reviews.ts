/*
 * Keeps the filters of a shop's reviews and shows the rows that the shared state holds for them.
 * The state also records which query its rows belong to, and rows and cursor stay empty until that
 * matches the current filters and character, so old rows don't stand under a new filter. A changed
 * query loads by itself, but the first load is left to the caller.
 */
import { computed, ref, watch } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { useTarvo } from '@/core/root/use-tarvo'
import { getActingCharacterId } from '@/core/session/acting-identity'
import { useDialog } from '@/ui/dialog/use-dialog'
import type { TarvoReviewRating } from '../data/tarvo-state'

export function useShopReviews(shopId: () => string) {
  const { state, actions } = useTarvo()
  const { confirmDanger } = useDialog()

  const rating = ref<TarvoReviewRating>('all')
  const onlyMine = ref(false)
  const error = ref('')
  const deletionError = ref('')
  let isDeleting = false

  const query = computed(() => ({
    mine: onlyMine.value,
    rating: rating.value,
    characterId: getActingCharacterId() ?? '',
  }))
  const isMatching = computed(() => {
    const stored = state.value.reviewQueryByShopId[shopId()]
    const { mine, rating: wanted, characterId } = query.value
    return stored?.mine === mine && stored.rating === wanted && stored.characterId === characterId
  })
  const rows = computed(() => {
    if (!isMatching.value) return []
    const { mine, rating: wanted } = query.value
    // The stored rows are filtered once more: 'good' means 4 and up, 'bad' 2 and below, and a 3
    // shows only under 'all'.
    return (state.value.reviewsByShopId[shopId()] ?? [])
      .filter((review) => !mine || review.mine)
      .filter((review) => wanted !== 'good' || review.rating >= 4)
      .filter((review) => wanted !== 'bad' || review.rating <= 2)
  })
  const cursor = computed(() => (isMatching.value ? state.value.reviewCursorByShopId[shopId()] : undefined))

  async function load(): Promise<void> {
    error.value = ''
    try {
      await actions.loadShopReviews(shopId(), query.value)
    } catch (failure) {
      error.value = friendlyErrorText(failure)
    }
  }
  // The query is a new object at each computation, so its content is compared to avoid loading for
  // nothing.
  watch(query, (now, before) => {
    if (JSON.stringify(now) !== JSON.stringify(before)) void load()
  })

  async function remove(reviewId: string): Promise<void> {
    if (isDeleting) return
    const isSure = await confirmDanger({
      title: '删除评价',
      message: '确定删除这条评价吗？',
      confirmText: '删除',
      cancelText: '再想想',
      messageAlign: 'center',
    })
    // Asked again because another deletion may have begun while the dialog was open.
    if (!isSure || isDeleting) return
    isDeleting = true
    deletionError.value = ''
    try {
      await actions.deleteReview(shopId(), reviewId)
    } catch (failure) {
      deletionError.value = friendlyErrorText(failure)
    } finally {
      isDeleting = false
    }
    // Runs after a failed deletion too. It clears only the load's error, so the deletion's own
    // message stays.
    await load()
  }

  return { rating, onlyMine, error, deletionError, isMatching, rows, cursor, load, remove }
}

import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { errorSentence } from '@/core/error-sentence'
import { isPageVisible, onPageVisibilityChange } from '@/core/gateway/page-visibility'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { fetchWishDrafts, type WishDraft } from '../wish-draft'
import { wishRecordFromDraft, type WishRecord } from './wish-record'

export const WISH_RECORD_POLL_DELAYS_MS = [5000, 10_000, 20_000]
export const WISH_RECORD_POLL_WINDOW_MS = 120_000

interface RecordsHost {
  /** The list or one of its records is in front. */
  isShown: () => boolean
  fields: () => readonly EditorTemplateField[]
}

/** The user's wishes, asked for again while one of them is still coming true. */
export function useWishRecords({ isShown, fields }: RecordsHost) {
  const drafts = shallowRef<WishDraft[]>([])
  const isLoading = ref(false)
  const selectedId = ref('')
  const records = computed(() => drafts.value.map((draft) => wishRecordFromDraft(draft, fields())))
  const isWaiting = () => isShown() && drafts.value.some(({ status }) => status === 'pending')
  /** A load that began earlier has nothing to say any more. */
  let sequence = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let pollStart = 0
  let attempt = 0

  function stopPolling(): void {
    clearTimeout(timer)
    timer = undefined
    pollStart = attempt = 0
  }

  function schedule(): void {
    if (timer !== undefined || !isPageVisible()) return
    if (!isWaiting()) return stopPolling()
    pollStart ||= Date.now()
    if (Date.now() - pollStart >= WISH_RECORD_POLL_WINDOW_MS) return
    const delay = WISH_RECORD_POLL_DELAYS_MS[Math.min(attempt, WISH_RECORD_POLL_DELAYS_MS.length - 1)]
    attempt += 1
    timer = setTimeout(() => {
      timer = undefined
      if (isShown()) void load({ isSilent: true })
    }, delay)
  }

  async function load({ isSilent = false } = {}): Promise<void> {
    const own = (sequence += 1)
    if (!isSilent) isLoading.value = true
    try {
      const loaded = await fetchWishDrafts()
      if (own !== sequence) return
      drafts.value = loaded
      schedule()
    } catch (error) {
      if (own !== sequence) return
      stopPolling()
      if (!isSilent) drafts.value = []
      showCwGlobalToast(errorSentence(error, isSilent ? '许愿记录刷新失败' : '许愿记录加载失败'))
    } finally {
      if (own === sequence) isLoading.value = false
    }
  }

  watch(isShown, (shown) => (shown ? schedule() : stopPolling()))
  const stopListening = onPageVisibilityChange((visible) => {
    clearTimeout(timer)
    timer = undefined
    if (visible && isWaiting()) void load({ isSilent: true })
  })
  onScopeDispose(() => {
    sequence += 1
    stopPolling()
    stopListening()
  })

  return {
    records,
    isLoading,
    selectedId,
    selected: computed<WishRecord | undefined>(() => records.value.find(({ id }) => id === selectedId.value)),
    load,
  }
}

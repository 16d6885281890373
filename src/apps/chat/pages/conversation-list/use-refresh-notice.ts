import { computed, onScopeDispose, ref } from 'vue'

const NOTICE_AFTER_MS = 3000

/**
 * Follows the loads of a list whose rows are on the screen already: whether they are still being fetched, and
 * a notice when that takes long. Only the latest load counts.
 */
export function useRefreshNotice(hasRows: () => boolean, isActive: () => boolean) {
  const isVisible = ref(false)
  const isRetrying = ref(false)
  const isRunning = ref(false)
  /** Rows from this device or an earlier load, which the running load has yet to confirm. */
  const hasUnconfirmedRows = ref(false)
  let latest = 0
  let settled = 0
  let startedAt = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  const hide = () => {
    clearTimeout(timer)
    isVisible.value = false
  }
  const finish = () => {
    hide()
    isRetrying.value = false
    isRunning.value = false
    hasUnconfirmedRows.value = false
  }
  const showIfWaiting = () => {
    const isWaiting = isRunning.value && settled !== latest && hasUnconfirmedRows.value && hasRows()
    if (isActive() && isWaiting) isVisible.value = true
  }
  const cancel = () => {
    latest += 1
    finish()
  }
  onScopeDispose(cancel)

  return {
    isVisible,
    isRetrying,
    hasUnconfirmedRows,
    isReceiving: computed(() => hasUnconfirmedRows.value && isRunning.value && !isVisible.value),
    cancel,
    isCurrent: (token: number) => token === latest,
    /** Returns the token by which the load is known. */
    begin(): number {
      latest += 1
      startedAt = performance.now()
      hide()
      isRunning.value = true
      if (hasRows()) hasUnconfirmedRows.value = true
      timer = setTimeout(showIfWaiting, NOTICE_AFTER_MS)
      return latest
    },
    /** The rows are up to date; their texts may still follow. */
    applied(token: number): void {
      if (token !== latest) return
      settled = token
      hide()
    },
    end(token: number): void {
      if (token !== latest) return
      settled = token
      finish()
    },
    /** The page has come back to the front. */
    resume(): void {
      if (performance.now() - startedAt >= NOTICE_AFTER_MS) showIfWaiting()
    },
  }
}

import { onScopeDispose, readonly, ref } from 'vue'
import type { Ref } from 'vue'

export interface LocalToast {
  /** Empty while nothing is shown. */
  toastMsg: Readonly<Ref<string>>
  showToast: (message: string, durationMs?: number) => void
  clearToast: () => void
}

/** One short message that belongs to the page that shows it. */
export function useToast(defaultMs = 2500): LocalToast {
  const toastMsg = ref('')
  let timer: ReturnType<typeof setTimeout> | undefined

  function clearToast(): void {
    clearTimeout(timer)
    toastMsg.value = ''
  }
  function showToast(message: string, durationMs = defaultMs): void {
    clearTimeout(timer)
    toastMsg.value = message
    timer = setTimeout(clearToast, durationMs)
  }
  onScopeDispose(() => clearTimeout(timer))

  return { toastMsg: readonly(toastMsg), showToast, clearToast }
}

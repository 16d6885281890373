import { onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { useConnectionRecovery } from '@/core/root/connection'
import { errorSentence } from '@/core/error-sentence'
import { useLatest } from './use-latest'

export const LOAD_FAILED = '加载失败，请重试'

export interface LoadOptions<T> {
  /** Whom or what the page is about. When it changes, what was loaded is forgotten, and read anew. */
  of?: () => unknown
  /** What is known from an earlier visit: shown until the answer comes, and no ground for saving anything. */
  known?: () => T | undefined
  /** Says what failed, where the failure itself has no words for people. */
  failedText?: string
  /** Where the page has its own words for each failure. */
  errorTextOf?: (error: unknown) => string
  /** The page begins by itself, with `load`. */
  isLazy?: boolean
}

export interface Load<T> {
  /** Undefined as long as there is nothing to show. A page may put its own changes here. */
  data: Ref<T | undefined>
  /** Whether the server's answer has been here. Nothing may be saved before. */
  isLoaded: Readonly<Ref<boolean>>
  isLoading: Readonly<Ref<boolean>>
  /** Of the latest try. What was loaded before stays. */
  errorText: Readonly<Ref<string>>
  /** Also to try again, or to refresh. Tells whether this try brought the answer. */
  load: () => Promise<boolean>
}

/**
 * What a page shows and where it comes from. Late answers are dropped, a failed refresh leaves what is there, and
 * once the line is back a failed load tries again by itself. `CwLoad` shows it.
 */
export function useLoad<T>(
  read: (signal: AbortSignal) => Promise<T>,
  {
    of,
    known,
    failedText = LOAD_FAILED,
    errorTextOf = (error) => errorSentence(error, failedText),
    isLazy = false,
  }: LoadOptions<T> = {},
): Load<T> {
  const data = shallowRef(known?.())
  const isLoaded = ref(false)
  const isLoading = ref(false)
  const errorText = ref('')
  const begin = useLatest()

  async function load(): Promise<boolean> {
    const signal = begin()
    isLoading.value = true
    try {
      const answer = await read(signal)
      if (signal.aborted) return false
      data.value = answer
      isLoaded.value = true
      errorText.value = ''
    } catch (error) {
      if (signal.aborted) return false
      errorText.value = errorTextOf(error)
    }
    isLoading.value = false
    return !errorText.value
  }

  if (of) {
    watch(of, () => {
      data.value = known?.()
      isLoaded.value = false
      errorText.value = ''
      void load()
    })
  }

  const tryAgain = () => void (errorText.value && load())
  window.addEventListener('online', tryAgain)
  watch(useConnectionRecovery().revision, tryAgain)
  onScopeDispose(() => window.removeEventListener('online', tryAgain))

  if (!isLazy) void load()
  return { data, isLoaded, isLoading, errorText, load }
}

import { ref } from 'vue'
import { trackJourneyEvent } from '@/platform/journey-events'
import { errorCode } from './auth-error-texts'

/** What a log-in page has to say. Requests that run side by side may share it. */
export function useLogInLines() {
  const error = ref('')
  const info = ref('')
  /** The code itself, which only a development server tells. */
  const devCode = ref('')
  const clearMessages = (): void => {
    error.value = info.value = devCode.value = ''
  }
  return { error, info, devCode, clearMessages }
}

export type LogInLines = ReturnType<typeof useLogInLines>

interface Attempt {
  /** What the journey says of it: surface, method and phase. */
  about: Record<string, string>
  work: () => Promise<void>
  errorText: (error: unknown) => string
  codeOf?: (error: unknown) => string
}

/** One log-in request at a time. */
export function useLogInRequest(lines: LogInLines = useLogInLines()) {
  const busy = ref(false)

  async function run({ about, work, errorText, codeOf = errorCode }: Attempt): Promise<void> {
    busy.value = true
    trackJourneyEvent('auth.login_submitted', about)
    try {
      await work()
    } catch (failure) {
      trackJourneyEvent('auth.login_failed', { ...about, code: codeOf(failure) || 'unknown' })
      lines.error.value = errorText(failure)
    } finally {
      busy.value = false
    }
  }

  const { error, info, devCode, clearMessages } = lines
  return { error, info, devCode, clearMessages, busy, run }
}

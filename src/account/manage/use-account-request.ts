import { readonly, ref } from 'vue'
import { getAccessToken } from '@/core/session/access'

export const SESSION_GONE_TEXT = '会话已失效，请重新登录'

interface AccountRequest {
  /** What is wrong with the typed values; empty when they may be sent. */
  problem?: () => string
  work: (accessToken: string) => Promise<void>
}

/** One change of the account at a time, and what there is to say when it fails. */
export function useAccountRequest(errorText: (error: unknown) => string) {
  const busy = ref(false)
  const error = ref('')

  async function run({ problem, work }: AccountRequest): Promise<void> {
    if (busy.value) return
    const token = getAccessToken()
    error.value = token ? (problem?.() ?? '') : SESSION_GONE_TEXT
    if (!token || error.value) return
    busy.value = true
    try {
      await work(token)
    } catch (failure) {
      error.value = errorText(failure)
    } finally {
      busy.value = false
    }
  }

  return { busy: readonly(busy), error, run }
}

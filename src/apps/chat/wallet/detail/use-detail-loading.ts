/*
 * Loads one wallet message, starting from its cached notice. The running controller serves both to
 * cancel a request and to mark whose result counts: a load that finds another one there, or null,
 * writes nothing. Failures end up in errorText instead of rejecting.
 */
import { onScopeDispose, ref, shallowRef } from 'vue'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { getWechatWalletMessageDetail } from '../../data/api/wallet'
import { wechatErrorText } from '../../data/rules/error-text'
import { getCachedWalletNotice, type WalletMessageSnapshot } from '../../data/wallet-notice-cache'

const TIMEOUT_MS = 10_000

/** Shows what the chat knew of the message until the server has answered. */
export function useDetailLoading(messageId: string) {
  const { virtualAccountId } = useEffectiveMask()
  const detail = shallowRef<WalletMessageSnapshot | null>(getCachedWalletNotice(messageId))
  const isLoading = ref(false)
  const errorText = ref('')
  /** Only the newest load may write. */
  let running: AbortController | null = null

  async function load(): Promise<void> {
    running?.abort()
    const request = (running = new AbortController())
    const timer = setTimeout(() => request.abort(), TIMEOUT_MS)
    // With a cached detail on screen the reload stays silent, and so does its failure below.
    isLoading.value = !detail.value
    errorText.value = ''
    try {
      const account = virtualAccountId.value
      if (!account) throw new Error('wechat_owner_virtual_account_required')
      const answer = await getWechatWalletMessageDetail(messageId, account, request)
      if (running === request) detail.value = answer
    } catch (error) {
      if (running === request && !detail.value) {
        // A load aborted by a newer one fails the check above, so an aborted signal here means the
        // ten seconds ran out.
        errorText.value = request.signal.aborted ? '加载超时，请重试' : wechatErrorText(error, '加载失败')
      }
    } finally {
      clearTimeout(timer)
      // A replaced load must not end the loading state of its successor.
      if (running === request) {
        running = null
        isLoading.value = false
      }
    }
  }

  onScopeDispose(() => {
    const last = running
    // Cleared first, so the aborted load no longer matches and leaves the refs alone.
    running = null
    last?.abort()
  })
  return { detail, isLoading, errorText, load }
}

/*
 * Keeps the typed address and the one that the server reports as pending, and sends the change
 * through useAccountRequest, which allows one at a time and sets the error.
 */
import { ref } from 'vue'
import { changeEmail } from '@/account/data/auth-api'
import { refreshMe } from '@/core/root/session-lifecycle'
import { accountEmailErrorText } from './account-error-texts'
import { useAccountRequest } from './use-account-request'

/** Sends a link to the new address, which counts once the link was opened. */
export function useEmailBinding() {
  const { busy, error, run } = useAccountRequest(accountEmailErrorText)
  const address = ref('')
  const pendingEmail = ref('')

  function requestEmailBinding(): Promise<void> {
    const newEmail = address.value.trim().toLowerCase()
    // Emptied before the check, so that an earlier success doesn't stand beside a new error.
    pendingEmail.value = ''
    return run({
      problem: () => (newEmail ? '' : '请输入新邮箱'),
      async work(token) {
        const answer = await changeEmail({ newEmail }, token)
        pendingEmail.value = answer.pendingEmail ?? ''
        address.value = ''
        // Not awaited, so busy ends without waiting for the refreshed user.
        void refreshMe()
      },
    })
  }

  return { busy, error, address, pendingEmail, requestEmailBinding }
}

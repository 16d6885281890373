import { deleteAccount } from '@/account/data/auth-api'
import { callApi } from '@/platform/call-api'
import { callOutcome } from '@/platform/call-outcome'

/**
 * Deletes the account. When the answer to that is lost, it may be gone all the same: then its session has ended, at
 * once or by the next attempt, and the deletion counts as done.
 */
export function createAccountDeletion() {
  let isInDoubt = false

  return async (accessToken: string): Promise<void> => {
    try {
      await deleteAccount(accessToken)
    } catch (error) {
      isInDoubt ||= callOutcome(error) === 'unanswered'
      if (!isInDoubt || !(await isRefused(accessToken))) throw error
    }
  }
}

const isRefused = (token: string): Promise<boolean> =>
  callApi('/v1/me', { token }).then(
    ({ status }) => status === 401,
    () => false,
  )

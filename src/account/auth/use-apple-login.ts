/*
 * Signs in with Apple on the phone, stores the session and then tells the page. Progress and
 * failures go through the request helper and the message lines shared with the phone form.
 */
import { apiOrigin } from '@/platform/api-origin'
import type { AuthSession } from '@/platform/auth-session'
import { getOrCreateAnonymousId, getOrCreateDeviceId } from '@/platform/client-ids'
import { signInWithApple } from './apple-sign-in'
import { appleLoginErrorText, errorCode, errorMessage } from './auth-error-texts'
import { finishLogIn } from './finish-log-in'
import { useLogInRequest, type LogInLines } from './use-log-in-request'

/** The phone may put its code where others put their message. */
const codeOf = (error: unknown): string => errorCode(error) || errorMessage(error)

/** Runs beside the phone form and speaks through the same lines. */
export function useAppleLogin(lines: LogInLines, onLoggedIn: (session: AuthSession) => void) {
  const { busy, run } = useLogInRequest(lines)

  async function signIn(): Promise<void> {
    // A second tap during a running sign-in does nothing, not even clear the messages.
    if (busy.value) return
    lines.clearMessages()
    await run({
      about: { surface: 'native', method: 'apple' },
      codeOf,
      // Rebuilt because the table looks only at `code`: an error with just the message
      // "apple_auth_cancelled" still finds its sentence.
      errorText: (error) => appleLoginErrorText({ code: codeOf(error), message: errorMessage(error) }),
      work: async () => {
        const answer = await signInWithApple({
          deviceId: getOrCreateDeviceId(),
          apiBaseUrl: apiOrigin(),
          anonymousId: getOrCreateAnonymousId(),
        })
        // The session is stored before the callback runs, so the listener can already rely on it.
        onLoggedIn(finishLogIn(answer))
      },
    })
  }

  return { appleBusy: busy, signIn }
}

import { shallowRef } from 'vue'
import { emailLandingFrom, type EmailLandingInfo } from '@/account/data/email-landing'

const RESET_PATH = /\/reset-password\/*$/

interface Landing {
  resetToken: string | null
  email: EmailLandingInfo | null
}

export function readLanding(address: string): Landing {
  try {
    const { pathname, searchParams } = new URL(address)
    const resetToken = RESET_PATH.test(pathname) ? searchParams.get('token') || null : null
    return { resetToken, email: resetToken ? null : emailLandingFrom(searchParams) }
  } catch {
    return { resetToken: null, email: null }
  }
}

/** The same place without the reset page and its token. */
export function addressAfterReset(address: string): string {
  const url = new URL(address)
  url.searchParams.delete('token')
  url.pathname = url.pathname.replace(RESET_PATH, '/') || '/'
  return `${url.pathname}${url.search}${url.hash}`
}

/** Links in mails open the page at a place of their own, whatever the phase. Read once. */
export function useLanding(onGoLogin: () => void) {
  const { resetToken, email } = readLanding(window.location.href)
  const token = shallowRef(resetToken)

  function leaveReset(): void {
    try {
      window.history.replaceState(null, '', addressAfterReset(window.location.href))
    } catch {
      // The address stays as it is; the token is forgotten all the same.
    }
    token.value = null
    onGoLogin()
  }
  return { resetToken: token, emailLanding: email, leaveReset }
}

import type { LoginResponse } from '@/account/data/auth-api'
import { setAuthSession, type AuthSession } from '@/platform/auth-session'
import { applyMeFromLoginResponse } from '@/platform/me-record'

/** The same end of every way in: the session and the user's record are there before anyone hears of it. */
export function finishLogIn({ accessToken, user }: LoginResponse): AuthSession {
  const session = { accessToken, userId: user.id }
  setAuthSession(session)
  applyMeFromLoginResponse({ user }, user.id)
  return session
}

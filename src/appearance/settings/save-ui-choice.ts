import { patchMeJson } from '@/core/profile/patch-me'
import { apiOrigin } from '@/platform/api-origin'
import { getAuthSession, type AuthSession } from '@/platform/auth-session'
import { applyMeFromLoginResponse } from '@/platform/me-record'

type UiPrefs = Record<string, unknown>

/** Shown already, but not yet confirmed by the server. */
const underway: UiPrefs = {}

export const isStillSignedIn = ({ accessToken }: AuthSession): boolean =>
  getAuthSession()?.accessToken === accessToken

/** Keeps one choice on the server. The answer to one choice never undoes another that is on its way. */
export async function saveUiChoice(session: AuthSession, name: string, value: string): Promise<void> {
  underway[name] = value
  try {
    const answer = await patchMeJson(apiOrigin(), session.accessToken, { uiPrefs: { [name]: value } })
    if (!isStillSignedIn(session)) return
    const { user } = Object(answer) as { user?: { uiPrefs?: UiPrefs } }
    const uiPrefs = { ...user?.uiPrefs, ...underway }
    applyMeFromLoginResponse({ user: { ...user, uiPrefs } }, session.userId)
  } finally {
    delete underway[name]
  }
}

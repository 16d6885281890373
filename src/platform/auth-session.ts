import { setAuthSession } from './auth-session-state'
import { resetDisplayModeOnLogout } from './display/color-scheme'
import { resetInterfaceLanguage } from './display/interface-language'

// The state lies apart, because telemetry reads it and the display modules below report to telemetry.
export {
  authSession,
  getAuthSession,
  hasAuthSession,
  setAuthSession,
  type AuthSession,
} from './auth-session-state'

/** Signs out on this device; the next person starts with the phone's own look and language. */
export function clearAuthSession(): void {
  setAuthSession(null)
  resetDisplayModeOnLogout()
  resetInterfaceLanguage()
}

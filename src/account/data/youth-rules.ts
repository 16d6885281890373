import { meHasYouthMode } from '@/core/compliance/compliance-rules'
import { detectPlatformRuntime } from '@/platform/bridge'
import { mergeMeUser, meUser, startYouthDisableGrace, type MeUser } from '@/platform/me-record'
import { isYouthModeEnabled } from '@/platform/youth-refresh-guard'

/** Only the phone itself is locked; a browser never is. */
export function isYouthLockActive(user: MeUser | null | undefined, nativeShell: boolean): boolean {
  return nativeShell && meHasYouthMode(user)
}

/** Pictures that are still being made wait for the guardian as well. */
export function youthLockPausesMediaTasks(): boolean {
  return isYouthLockActive(meUser.value, detectPlatformRuntime().nativeShell)
}

export const YOUTH_PIN_INVALID_TEXT = '密码须为 4–6 位数字'

export const sanitizeYouthPinInput = (text: string): string => text.replace(/\D/g, '').slice(0, 6)

export const isValidYouthPin = (text: string): boolean => /^\d{4,6}$/.test(text.trim())

export function isYouthAuthFailure(code: string, status?: number): boolean {
  const isRefused = status === 401 || status === 403
  return isRefused || ['not_authenticated', 'unauthorized', 'session_invalid'].includes(code)
}

/** What the server says of its user. An answer without a user says nothing, least of all "off". */
export function serverReportsYouthMode(answer: unknown): boolean {
  const { user } = Object(answer) as { user?: { uiPrefs?: unknown } | null }
  return isYouthModeEnabled(user?.uiPrefs)
}

/** The server has already ended the mode: this phone follows. */
export function dropLocalYouthLock(userId: string): void {
  const me = meUser.value
  if (me?.id !== userId) return
  const { youthMode: _ended, ...uiPrefs } = me.uiPrefs
  mergeMeUser({ uiPrefs }, userId)
  startYouthDisableGrace(userId)
}

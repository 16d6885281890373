import { meHasYouthMode } from '@/core/compliance/compliance-rules'
import type { MeUser } from '@/platform/me-record'

/** Only the phone itself is locked; a browser never is. */
export function isYouthLockActive(user: MeUser | null | undefined, nativeShell: boolean): boolean {
  return nativeShell && meHasYouthMode(user)
}

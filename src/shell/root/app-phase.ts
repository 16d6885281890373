import { computed } from 'vue'
import { isYouthLockActive } from '@/account/data/youth-rules'
import { authSession } from '@/platform/auth-session'
import { detectPlatformRuntime } from '@/platform/bridge'
import { meUser } from '@/platform/me-record'

export type AppPhase = 'unauthed' | 'restoring_me' | 'youth_locked' | 'onboarding' | 'ready'

/** What the phone is doing for its user; follows the session and the me record, never stored. */
export const appPhase = computed<AppPhase>(() => {
  if (!authSession.value) return 'unauthed'
  if (!meUser.value) return 'restoring_me'
  if (isYouthLockActive(meUser.value, detectPlatformRuntime().nativeShell)) return 'youth_locked'
  return meUser.value.activeMaskCharacterId ? 'ready' : 'onboarding'
})

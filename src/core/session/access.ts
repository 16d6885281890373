import { computed } from 'vue'
import { authSession } from '@/platform/auth-session'

/** The signed-in user's id, '' when signed out. */
export const sessionUserId = computed(() => authSession.value?.userId.trim() ?? '')

export function getSessionUserId(): string {
  return sessionUserId.value
}

export function getAccessToken(): string | null {
  return authSession.value?.accessToken ?? null
}

import { computed, watch } from 'vue'
import { authSession } from '@/platform/auth-session'

/** The signed-in user's id, '' when signed out. */
export const sessionUserId = computed(() => authSession.value?.userId.trim() ?? '')

export function getSessionUserId(): string {
  return sessionUserId.value
}

/** For whatever a module remembers of the user: the next one must not find it. */
export function forgetOnUserChange(forget: () => void): void {
  watch(sessionUserId, forget, { flush: 'sync' })
}

export function getAccessToken(): string | null {
  return authSession.value?.accessToken ?? null
}

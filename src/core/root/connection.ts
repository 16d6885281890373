import { computed, readonly, ref } from 'vue'
import type { GatewayState } from '@/core/gateway/gateway-client'
import { getActingCharacterId } from '@/core/session/acting-identity'
import { sessionUserId } from '@/core/session/access'

export const gatewayState = ref<GatewayState>('disconnected')

/** Whose letters are shown: the user and the identity they act as. */
export const letterScope = computed(() => {
  const acting = getActingCharacterId()
  return sessionUserId.value && acting ? `${sessionUserId.value}:${acting}` : ''
})

const recoveryRevision = ref(0)
const resumeRevision = ref(0)

export function raiseRecoveryRevision(): void {
  recoveryRevision.value += 1
}

export function raiseResumeRevision(): void {
  resumeRevision.value += 1
}

/** Screens watch these two to reload what they show. */
export function useConnectionRecovery() {
  return { revision: readonly(recoveryRevision) }
}

export function useAppResume() {
  return { revision: readonly(resumeRevision) }
}
